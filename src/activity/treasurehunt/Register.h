/*
 * Offers the two calls that add the treasure hunt and its tables.
 */
#pragma once

#include "config/tables/TableFamilies.h"

void RegisterTreasureHunt();
void ListTreasureHuntTables(TableFamilies& families);
