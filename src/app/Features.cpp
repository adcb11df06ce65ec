#include "app/Features.h"

#include "assets/Register.h"
#include "home/Register.h"
#include "merge/Register.h"
#include "ui/Register.h"

void RegisterFeatures() {
  RegisterAssets();
  RegisterUI();
  RegisterHome();
  RegisterMerge();
}
