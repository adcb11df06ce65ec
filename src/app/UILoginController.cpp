/*
 * RunOnce hands the grant of first resources to StorageManager, which calls it if it is due.
 * EnterGame acts only in one of the two login scenes, and initialises the managers before it moves
 * the scene on.
 */
#include "app/UILoginController.h"

#include "app/MyMain.h"
#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "config/tables/GlobalConfigManager.h"
#include "sdk/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {

void Grant(int id, int count) {
  ItemChangeReasonArgs reason = ItemChangeReason::CreateProfile;
  reason.data1 = EnumName(static_cast<ResourceId::Id>(id));
  UserData::Instance().AddRes(id, count, reason);
}

void GrantFirstResources() {
  auto& numbers = GlobalConfigManager::Instance();
  StorageManager::Instance().GetStorage<StorageHome>().localFirstRunTimeStamp = Clock::UtcMs();
  Grant(ResourceId::Coin, numbers.GetNumValue("InitCoin"));
  Grant(ResourceId::RareDecoCoin, numbers.GetNumValue("InitDeco"));
  Grant(ResourceId::Diamond, numbers.GetNumValue("InitDiamond"));
  const int energy = numbers.GetNumValue("InitEnergy");
  // Only energy has a fallback: 0 or less in the table gives 50, while 1 is kept as it is.
  Grant(ResourceId::Energy, energy < 1 ? 50 : energy);
}

}  // namespace

void UILoginController::RunOnce() { StorageManager::Instance().RunOnce(&GrantFirstResources); }

void UILoginController::EnterGame() {
  const auto scene = SceneFsm::Instance().GetCurrSceneType();
  if (scene != StatusType::Login && scene != StatusType::BackLogin) return;  // a late answer to an earlier login
  MyMain::Game().InitManager(true);
  SceneFsm::Instance().EnterGame();
}
