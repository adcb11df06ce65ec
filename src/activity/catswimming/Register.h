/*
 * Entry points that register cat swimming and list its tables.
 */
#pragma once

#include "config/tables/TableFamilies.h"

void RegisterCatSwimming();
void ListCatSwimmingTables(TableFamilies& families);
