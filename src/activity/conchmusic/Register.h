#pragma once

#include "config/tables/TableFamilies.h"

void RegisterConchMusic();
void ListConchMusicTables(TableFamilies& families);
