#include "app/Features.h"

#include "home/Register.h"
#include "merge/Register.h"

void RegisterFeatures() {
  RegisterMerge();
  RegisterHome();
}
