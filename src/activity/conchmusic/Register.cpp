#include "activity/conchmusic/Register.h"

void RegisterConchMusic() {}

void ListConchMusicTables(TableFamilies&) {}
