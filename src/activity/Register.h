/*
 * Declares the calls that start the live events and list their tables.
 */
#pragma once

#include "config/tables/TableFamilies.h"

void RegisterActivities();
void ListActivityTables(TableFamilies& families);
