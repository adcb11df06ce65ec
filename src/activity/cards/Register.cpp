#include "activity/cards/Register.h"

#include "activity/ActivityManager.h"
#include "activity/cards/CardBookActivityModel.h"
#include "activity/cards/CardBookModel.h"
#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "economy/flights/FlyTargets.h"

namespace {

void ConnectWallet() {
  using namespace ResourceId;
  auto add = [](int id, int count, const ItemChangeReasonArgs& reason, bool) {
    CardBookModel::Instance().AddRes(id, count, reason);
  };
  UserData::Instance().RegisterOwner(CardPackageFreeLevel1, WildCard5, {.get = {}, .add = add, .consume = {}});
  auto& targets = FlyTargets::Instance();
  targets.Add(CardPackageFreeLevel1, CardPackagePayLevel5,
              [] { return Entries().GetDynamicEntry(CardBookActivityModel::kPackageEntry); });
  targets.Add(WildCard3, WildCard5, [] { return Entries().GetDynamicEntry(CardBookActivityModel::kCollectionEntry); });
}

}  // namespace

void RegisterCardCollection() {
  SceneHooks::Instance().onLoadTables += [] { CardBookConfigManager::Instance().InitConfig(); };
  ActivityManager::Instance().Register(CardBookActivityModel::Instance());
  ConnectWallet();
}

void ListCardCollectionTables(TableFamilies& families) {
  families.push_back(&CardBookConfigManager::Instance());
  families.push_back(&CardBookActivityConfigManager::Instance());
}
