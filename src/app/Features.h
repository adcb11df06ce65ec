#pragma once

#include "config/tables/TableFamilies.h"

// Every feature adds itself to the parts of the game below it: the wallet, the scenes, the window table, the boards.
void RegisterFeatures();
// Every document of tables that the game knows.
TableFamilies AllTableFamilies();
