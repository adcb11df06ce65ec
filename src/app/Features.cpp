/*
 * Calls the registration function of each feature in one fixed order, from the assets up to the
 * mini-games, and gathers the table families into one list. Neither function keeps any state.
 * MyGame::Init calls RegisterFeatures after it has set up the subsystems.
 */
#include "app/Features.h"

#include "account/Register.h"
#include "activity/Register.h"
#include "ads/Register.h"
#include "app/Edition.h"
#include "assets/Register.h"
#include "config/Register.h"
#include "config/ad/AdConfigManager.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "config/tables/FaqConfigManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "config/tables/MergeConfigManager.h"
#include "config/tables/MiniGameConfigManager.h"
#include "daily/Register.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/Register.h"
#include "decoration/map/Register.h"
#include "economy/Register.h"
#include "home/Register.h"
#include "merge/Register.h"
#include "minigame/Register.h"
#include "net/Register.h"
#include "orders/OrderConfigManager.h"
#include "orders/Register.h"
#include "start/Register.h"
#include "store/Register.h"
#include "story/Register.h"
#include "ui/Register.h"

void RegisterFeatures() {
  RegisterAssets();
  RegisterNet();
  RegisterConfig();
  RegisterUI();
  RegisterEconomy();
  Edition::RegisterStandIns();
  RegisterAds();
  RegisterAccount();
  RegisterMerge();
  RegisterOrders();
  RegisterDecoration();
  RegisterMap();
  RegisterHome();
  RegisterStore();
  RegisterDaily();
  RegisterStart();
  RegisterActivities();
  RegisterStory();
  RegisterMiniGames();
  Edition::RegisterTools();
}

// The pointers lead to singletons, so whoever gets the list owns and deletes nothing.
TableFamilies AllTableFamilies() {
  TableFamilies families;
  families.push_back(&AdConfigManager::Instance());
  families.push_back(&AdConfigExtendConfigManager::Instance());
  families.push_back(&FaqConfigManager::Instance());
  families.push_back(&GlobalConfigManager::Instance());
  families.push_back(&MergeConfigManager::Instance());
  families.push_back(&MiniGameConfigManager::Instance());
  families.push_back(&DecorationConfigManager::Instance());
  families.push_back(&OrderConfigManager::Instance());
  // Activities append their own families through the reference, so a new activity's table is named
  // there and not here.
  ListActivityTables(families);
  return families;
}
