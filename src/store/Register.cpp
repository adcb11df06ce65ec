#include "store/Register.h"

#include "store/PayLevelModel.h"

void RegisterStore() { AddPayLevelDebugRows(); }
