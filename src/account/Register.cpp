#include "account/Register.h"

void RegisterAccount() {}
