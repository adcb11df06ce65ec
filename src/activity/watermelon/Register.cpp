#include "activity/watermelon/Register.h"

void RegisterWatermelon() {}

void ListWatermelonTables(TableFamilies&) {}
