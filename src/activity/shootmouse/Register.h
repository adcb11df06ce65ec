/*
 * Declares the calls that register the butterfly workshop and its tables.
 */
#pragma once

#include "config/tables/TableFamilies.h"

void RegisterShootMouse();
void ListShootMouseTables(TableFamilies& families);
