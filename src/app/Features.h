#pragma once

// Every feature adds itself to the parts of the game below it: the wallet, the scenes, the window table, the boards.
void RegisterFeatures();
