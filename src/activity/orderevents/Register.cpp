#include "activity/orderevents/Register.h"

#include "activity/orderevents/coupons/Register.h"

void RegisterOrderEvents() { RegisterCoupons(); }

void ListOrderEventsTables(TableFamilies&) {}
