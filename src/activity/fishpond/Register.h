/*
 * Declares the hooks that add the pond's model, windows and tables.
 */
#pragma once

#include "config/tables/TableFamilies.h"

void RegisterFishPond();
void ListFishPondTables(TableFamilies& families);
