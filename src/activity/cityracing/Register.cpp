#include "activity/cityracing/Register.h"

void RegisterCityRacing() {}

void ListCityRacingTables(TableFamilies&) {}
