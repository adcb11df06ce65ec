/*
 * Takes the player from the loading screen into the game. Begin grants the first resources if they
 * are still due and starts the login behind a spinner. A result leads to EnterGame whether it is a
 * success or not, as long as the scene is still the login, while a time-out or a cancel leads to
 * ShowWindow. The handle entering_ keeps a second result from starting another entry while one is
 * under way.
 */
#include "start/LoginFlow.h"

#include "app/LoadingController.h"
#include "app/MyMain.h"
#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "app/localisation/LocalizationManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "minigame/chapters/GameModeManager.h"
#include "net/AccountManager.h"
#include "net/NetHooks.h"
#include "sdk/Utils.h"
#include "sdk/save/SafetyCopy.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "start/AdaptGameManager.h"
#include "ui/UIManager.h"
#include "ui/popups/UIPopupNoticeController.h"
#include "ui/popups/WaitingManager.h"

namespace {

constexpr float kLoginSeconds = 10, kSpinnerDelay = 0.5f;

void Grant(int id, int count) {
  ItemChangeReasonArgs reason = ItemChangeReason::CreateProfile;
  reason.data1 = EnumName(static_cast<ResourceId::Id>(id));
  UserData::Instance().AddRes(id, count, reason);
}

void GrantFirstResources() {
  auto& firstRun = StorageManager::Instance().GetStorage<StorageHome>().localFirstRunTimeStamp;
  if (firstRun != 0) return;  // the save has come from the server meanwhile
  // The stamp is part of the save, so a save that brings its own isn't granted the resources a
  // second time.
  firstRun = Clock::UtcMs();
  auto& numbers = GlobalConfigManager::Instance();
  Grant(ResourceId::Coin, numbers.GetNumValue("InitCoin"));
  Grant(ResourceId::RareDecoCoin, numbers.GetNumValue("InitDeco"));
  Grant(ResourceId::Diamond, numbers.GetNumValue("InitDiamond"));
  const int energy = numbers.GetNumValue("InitEnergy");
  // A configured energy below 1 gives 50 instead: 0 becomes 50, 30 stays 30.
  Grant(ResourceId::Energy, energy < 1 ? 50 : energy);
}

// The player hears of a damaged save before he sees what it has cost.
Task<> TellOfDamage() {
  const auto time = SafetyCopy::goneBackTo;
  if (!time) co_return;
  auto& texts = LocalizationManager::Instance();
  // A time of 0 has a text of its own, since there is no date to show.
  const auto text = *time == 0
                        ? texts.GetLocalizedString("UI_save_lost")
                        : texts.GetLocalizedStringWithFormats(
                              "UI_save_gone_back",
                              {Utils::GetTimeStampDateString(static_cast<std::int64_t>(*time), "yyyy-MM-dd HH:mm")});
  auto telling = UIPopupNoticeController::Ask({.DescString = text, .HasCloseButton = false});
  co_await telling;
  // Forgotten only after the answer. If the task is stopped while the notice is open, the player
  // is told at the next entry.
  SafetyCopy::goneBackTo.reset();
}

}  // namespace

void LoginFlow::Begin() {
  RunOnce();
  Login({this, &LoginFlow::ShowWindow});
}

void LoginFlow::ShowWindow() {
  WaitingManager::Instance().CloseWindow();
  // The spinner goes in any case, but a call that comes after the login has been left opens no
  // window.
  if (!SceneFsm::Instance().IsAtLogin()) return;
  LoadingController::HideLoading();
  UIManager::Instance().OpenWindow(UINameConst::UILogin);
}

void LoginFlow::Login(Callback<void()> gaveUp) {
  WaitingManager::Instance().OpenWindow(kLoginSeconds, kSpinnerDelay, gaveUp);
  AccountManager::Instance().Login({this, &LoginFlow::OnLoginResult}, {this, &LoginFlow::ShowWindow});
}

void LoginFlow::OnLoginResult(bool success) {
  if (success) NetHooks::Instance().trackers.adjust("social_login", Json::Object());
  if (SceneFsm::Instance().IsAtLogin() && !entering_.Running()) entering_ = Run(EnterGame());
}

void LoginFlow::RunOnce() { StorageManager::Instance().RunOnce(&GrantFirstResources); }

// A login that has renewed itself during loading may have left the choice between two saves open.
Task<> LoginFlow::EnterGame() {
  WaitingManager::Instance().CloseWindow();
  while (StorageManager::Instance().InConflict()) co_await NextFrame();
  auto telling = TellOfDamage();
  co_await telling;
  // Comes after the conflict is settled, so that the chosen save is the one examined, and before
  // the managers are set up from it.
  if (AdaptGameManager::AdaptGame()) SceneFsm::Instance().ClientInited = false;  // the village is loaded anew
  GameModeManager::Instance().InitGameMode();
  MyMain::Game().InitManager(true);
  SceneFsm::Instance().EnterGame();
  co_await EndOfFrame();  // by then the login is left; a second answer before that enters nothing
}
