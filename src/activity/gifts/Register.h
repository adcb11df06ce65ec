/*
 * Declares the calls that register the gift offers and their tables.
 */
#pragma once

#include "config/tables/TableFamilies.h"

void RegisterGifts();
void ListGiftsTables(TableFamilies& families);
