#include "activity/orderevents/Register.h"

void RegisterOrderEvents() {}

void ListOrderEventsTables(TableFamilies&) {}
