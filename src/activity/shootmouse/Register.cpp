#include "activity/shootmouse/Register.h"

void RegisterShootMouse() {}

void ListShootMouseTables(TableFamilies&) {}
