#include "app/Features.h"

void RegisterFeatures() {}
