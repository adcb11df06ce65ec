/*
 * Declares the functions that register the watermelon event and list its tables.
 */
#pragma once

#include "config/tables/TableFamilies.h"

void RegisterWatermelon();
void ListWatermelonTables(TableFamilies& families);
