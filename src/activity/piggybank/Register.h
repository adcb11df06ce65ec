/*
 * Declares the calls that register the piggy bank and its tables.
 */
#pragma once

#include "config/tables/TableFamilies.h"

void RegisterPiggyBank();
void ListPiggyBankTables(TableFamilies& families);
