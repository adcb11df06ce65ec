#include "activity/piggybank/Register.h"

void RegisterPiggyBank() {}

void ListPiggyBankTables(TableFamilies&) {}
