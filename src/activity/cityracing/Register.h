/*
 * Declares the two functions through which the city race is plugged in.
 */
#pragma once

#include "config/tables/TableFamilies.h"

void RegisterCityRacing();
void ListCityRacingTables(TableFamilies& families);
