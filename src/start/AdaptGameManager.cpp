/*
 * Turns a save with an earlier login into a fresh start, at most once per save. AdaptGame decides
 * from the saved flags, then resets the records in place, has MergeManager adapt the board and
 * raises onRebuild.
 */
#include "start/AdaptGameManager.h"

#include "app/UserData.h"
#include "config/tables/GlobalConfigManager.h"
#include "merge/MergeManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageDecoration.h"
#include "sdk/storage/StorageGlobal.h"
#include "sdk/storage/StorageHome.h"
#include "sdk/storage/StorageOrder.h"

namespace {

template <class T> T& Saved() { return StorageManager::Instance().GetStorage<T>(); }

// Past the wallet: nothing is earned or spent here.
void AdaptResources() {
  auto& home = Saved<StorageHome>();
  auto balance = [&](int id) -> StorageCurrency& { return *home.currency.GetOrAdd(UserData::GetCurrencyKey(id)); };
  auto first = [](const char* key) { return GlobalConfigManager::Instance().GetNumValue(key); };
  balance(ResourceId::Coin).SetValue(first("InitCoin"));
  balance(ResourceId::Exp).SetValue(0);
  balance(ResourceId::Energy).SetValue(first("InitEnergy"));
  // Diamonds are never lowered: if InitDiamond were 50, a balance of 20 would become 50 and 300
  // would stay 300.
  balance(ResourceId::Diamond).SetValue(std::max(balance(ResourceId::Diamond).GetValue(), first("InitDiamond")));
  home.energy = first("InitEnergy");
  home.exp = 0;
  home.level = 1;
}

}  // namespace

bool AdaptGameManager::AdaptGame() {
  auto& flags = Saved<StorageGlobal>();
  // Having been home unexamined proves nothing: so has a save that came from the server just after the login.
  const bool isOld = !flags.isAdaptGame && flags.lastLoginVersion >= 1;
  // Set before the early return, so a new save is marked too and is not reset once its
  // lastLoginVersion reaches 1.
  flags.isAdaptGame = true;
  if (!isOld) return false;

  flags.isFirstLogin = false;
  ClearStorage(Saved<StorageOrder>());
  AdaptResources();
  Saved<StorageDecoration>().worldMap.Clear();
  ClearStorage(Saved<StorageDecoration>().days);
  ClearStorage(Saved<StorageHome>().dialogData);
  Saved<StorageHome>().guideFinished.Clear();
  MergeManager::Instance().AdaptBoard();
  // Comes last, so that whatever it calls finds the records already reset.
  StorageManager::Instance().onRebuild();
  return true;
}
