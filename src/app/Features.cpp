#include "app/Features.h"

#include "activity/Register.h"
#include "assets/Register.h"
#include "config/Register.h"
#include "decoration/Register.h"
#include "decoration/map/Register.h"
#include "economy/Register.h"
#include "home/Register.h"
#include "merge/Register.h"
#include "net/Register.h"
#include "orders/Register.h"
#include "start/Register.h"
#include "story/Register.h"
#include "ui/Register.h"

void RegisterFeatures() {
  RegisterAssets();
  RegisterNet();
  RegisterConfig();
  RegisterUI();
  RegisterEconomy();
  RegisterMerge();
  RegisterOrders();
  RegisterDecoration();
  RegisterMap();
  RegisterHome();
  RegisterStart();
  RegisterActivities();
  RegisterStory();
}
