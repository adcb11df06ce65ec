#include "store/Register.h"

void RegisterStore() {}
