#include "debug/Register.h"

void RegisterDebug() {}
