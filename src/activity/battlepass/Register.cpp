#include "activity/battlepass/Register.h"

void RegisterBattlePass() {}

void ListBattlePassTables(TableFamilies&) {}
