#include "app/UILoginController.h"

#include "app/MyMain.h"
#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "config/tables/GlobalConfigManager.h"
#include "engine/Preferences.h"
#include "sdk/StorageManager.h"
#include "sdk/storage/StorageHome.h"

void UILoginController::RunOnce() {
  if (Preferences::Has("RunOnce")) return;
  StorageManager::Instance().GetStorage<StorageHome>().localFirstRunTimeStamp = Clock::UtcMs();
  auto grant = [](int id, int count) {
    ItemChangeReasonArgs reason = ItemChangeReason::CreateProfile;
    reason.data1 = EnumName(static_cast<ResourceId::Id>(id));
    UserData::Instance().AddRes(id, count, reason);
  };
  auto& numbers = GlobalConfigManager::Instance();
  grant(ResourceId::Coin, numbers.GetNumValue("InitCoin"));
  grant(ResourceId::RareDecoCoin, numbers.GetNumValue("InitDeco"));
  grant(ResourceId::Diamond, numbers.GetNumValue("InitDiamond"));
  const int energy = numbers.GetNumValue("InitEnergy");
  grant(ResourceId::Energy, energy < 1 ? 50 : energy);
  Preferences::SetText("RunOnce", "True");
  StorageManager::Instance().SaveToLocal();
}

void UILoginController::EnterGame() {
  MyMain::Game().InitManager(true);
  SceneFsm::Instance().EnterGame();
}
