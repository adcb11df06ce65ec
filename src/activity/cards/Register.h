/*
 * Declares the two calls that connect the album with the game.
 */
#pragma once

#include "config/tables/TableFamilies.h"

void RegisterCardCollection();
void ListCardCollectionTables(TableFamilies& families);
