#include "activity/cards/Register.h"

void RegisterCardCollection() {}

void ListCardCollectionTables(TableFamilies&) {}
