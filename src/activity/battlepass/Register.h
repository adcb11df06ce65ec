/*
 * Declares the two entry points that bring in all pass editions.
 */
#pragma once

#include "config/tables/TableFamilies.h"

void RegisterBattlePass();
void ListBattlePassTables(TableFamilies& families);
