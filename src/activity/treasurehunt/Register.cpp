#include "activity/treasurehunt/Register.h"

void RegisterTreasureHunt() {}

void ListTreasureHuntTables(TableFamilies&) {}
