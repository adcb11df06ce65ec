/*
 * Declares how the order events register and list their tables.
 */
#pragma once

#include "config/tables/TableFamilies.h"

void RegisterOrderEvents();
void ListOrderEventsTables(TableFamilies& families);
