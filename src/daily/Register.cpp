#include "daily/Register.h"

void RegisterDaily() {}
