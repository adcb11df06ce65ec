/*
 * Declares the calls that hook in the coin competition and its tables.
 */
#pragma once

#include "config/tables/TableFamilies.h"

void RegisterCoinCompetition();
void ListCoinCompetitionTables(TableFamilies& families);
