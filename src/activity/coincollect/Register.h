/*
 * Declares the calls that hook in the coin rush and its tables.
 */
#pragma once

#include "config/tables/TableFamilies.h"

void RegisterCoinCollect();
void ListCoinCollectTables(TableFamilies& families);
