#pragma once
// The debug rows of the game's core. Every feature adds its own in its Register function.

void AddGeneralRows();  // wallet, windows, stories, the game's speed
void AddBoardRows();    // items, bubbles, orders
void AddVillageRows();
void AddTableChecks();  // they write what they find into the error log, and change nothing
