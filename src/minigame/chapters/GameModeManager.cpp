/*
 * Keeps two choices in the save, the mode of the player and the world on show, and brings the
 * screen in line with the second. SetCurrentGameMode only stores its value; nothing changes on
 * screen until RefreshGameStatus runs Switch, at once or behind the loading cover, so the mode has
 * to be set first.
 */
#include "minigame/chapters/GameModeManager.h"

#include "app/UserData.h"
#include "config/tables/GlobalConfigManager.h"
#include "decoration/DecoManager.h"
#include "framework/events/EventDispatcher.h"
#include "minigame/chapters/PlotSys.h"
#include "minigame/chapters/UIUIMiniGameLoadingController.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageGlobal.h"

namespace {

StorageGlobal& Flags() { return StorageManager::Instance().GetStorage<StorageGlobal>(); }

}  // namespace

void GameModeManager::InitGameMode() {
  // A mode other than None was chosen at an earlier login; stopping here keeps the coins from
  // being given again.
  if (GetGameMode() != GameMode::None) return;
  const bool hasBeenHome = Flags().isFirstLogin;  // despite its name
  SetGameMode(hasBeenHome ? GameMode::DecoAndMerge : GameMode::MiniAndMerge);
  Flags().currentGameMode = static_cast<int>(CurrentGameMode::Deco);
  // Reads the mode stored just above, so a save that got DecoAndMerge receives no coins.
  if (!HasChapters()) return;
  const int coins = GlobalConfigManager::Instance().GetNumValue("InitChapterCoin");
  UserData::Instance().AddRes(ResourceId::Coin, coins, ItemChangeReason::CreateProfile);
}

GameMode GameModeManager::GetGameMode() const { return static_cast<GameMode>(Flags().gameMode()); }
void GameModeManager::SetGameMode(GameMode mode) { Flags().gameMode = static_cast<int>(mode); }

CurrentGameMode GameModeManager::GetCurrenGameMode() const {
  return static_cast<CurrentGameMode>(Flags().currentGameMode());
}

void GameModeManager::SetCurrentGameMode(CurrentGameMode mode) {
  if (HasChapters()) Flags().currentGameMode = static_cast<int>(mode);
}

Task<> GameModeManager::RefreshGameStatus(bool isLoading, Callback<void()> switched) {
  const Callback<void()> change = [this, switched] { Switch(switched); };
  if (isLoading)
    co_await UIUIMiniGameLoadingController::Cover(change);
  else
    change();
}

void GameModeManager::ShowDeco() {
  PlotSys::Instance().LeavePlotScene();
  PlotSys::Instance().HideByPosition();
  DecoManager::Instance().SetParked(false);
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::SHOW_BUILD_BUBBLE, {false});
}

void GameModeManager::ShowMiniGame() {
  // The village is parked only if a stage could be shown; otherwise it stays on screen.
  if (PlotSys::Instance().ShowByPosition()) DecoManager::Instance().SetParked(true);
}

void GameModeManager::Switch(const Callback<void()>& switched) {
  // Any other value, None included, shows the village.
  if (GetCurrenGameMode() == CurrentGameMode::MiniGame)
    ShowMiniGame();
  else
    ShowDeco();
  switched();
}
