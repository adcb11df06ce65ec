#include "activity/fishpond/Register.h"

void RegisterFishPond() {}

void ListFishPondTables(TableFamilies&) {}
