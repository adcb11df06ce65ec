#pragma once

void RegisterConfig();  // tells the login and the analytics of the player's groups
void StartConfig();     // while the game loads: takes into force what the device has kept, and asks the server for news
void RefreshConfig(bool isLogin);  // the save is there, or another one after a login
