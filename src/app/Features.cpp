#include "app/Features.h"

#include "home/Register.h"
#include "merge/Register.h"
#include "ui/Register.h"

void RegisterFeatures() {
  RegisterUI();
  RegisterHome();
  RegisterMerge();
}
