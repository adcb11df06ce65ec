#include "app/Features.h"

#include "home/Register.h"

void RegisterFeatures() {
  RegisterHome();
}
