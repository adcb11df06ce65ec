#include "activity/catswimming/Register.h"

void RegisterCatSwimming() {}

void ListCatSwimmingTables(TableFamilies&) {}
