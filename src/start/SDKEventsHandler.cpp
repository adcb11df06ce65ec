/*
 * Subscribes to the events of the services and turns them into notices, a choice between saves or
 * a return to the login. Answers that take time run as tasks behind handles. While leaving_,
 * diskFull_ or damage_ is running, a repeated event starts no second task, whereas a new conflict
 * stops choosing_ and begins again with the newer profile.
 */
#include "start/SDKEventsHandler.h"

#include "app/LoadingController.h"
#include "app/SceneFsm.h"
#include "app/SubSystems.h"
#include "app/localisation/LocalizationManager.h"
#include "engine/io/Files.h"
#include "engine/scene/Input.h"
#include "framework/helpers/CommonUtils.h"
#include "minigame/handgames/HandGames.h"
#include "sdk/save/StorageManager.h"
#include "ui/UIManager.h"
#include "ui/guide/StoryHooks.h"
#include "ui/popups/UIPopupNoticeController.h"
#include "ui/popups/WaitingManager.h"

namespace {

const std::string kStorageFull = "&key.UI_storagefull_notice_text";

// In a window of its own, beside the common notice.
void ShowLocalNotice(const std::string& text) {
  if (auto* notice = UIManager::Instance().OpenWindow<UIPopupNoticeController>(UINameConst::UILocalNotice))
    notice->SetData({.DescString = text, .HasCloseButton = false});
}

}  // namespace

void SDKEventsHandler::Awake() {
  EventBus::Register<ProfileConflictEvent>({this, &SDKEventsHandler::OnConflict});
  EventBus::Register<ProfileReplacedEvent>({this, &SDKEventsHandler::OnReplaced});
  EventBus::Register<BundleLostEvent>({this, &SDKEventsHandler::OnBundleLost});
  EventBus::Register<AccountLoginOtherDeviceEvent>(
      {this, [this] { LeadToLogin("&key.UI_errmsg_duplicate_login_native"); }});
  EventBus::Register<DiskFullEvent>({this, &SDKEventsHandler::OnDiskFull});
  EventBus::Register<DownloadFileEvent>({this, &SDKEventsHandler::OnDownload});
  EventBus::Register<ConfirmWindowEvent>(
      {this, [](const ConfirmWindowEvent& event) { ShowLocalNotice(event.DescString); }});
  EventBus::Register<AssetCheckClearEvent>({this, [] { SDKManagerPack::Instance().Release(); }});
  EventBus::Register<ConfigHubUpdatedEvent>(
      {this, [] { EventDispatcher::Instance().DispatchEvent(EventEnum::OnConfigHubUpdated); }});
  Engine::onBackKey += {this, &SDKEventsHandler::BackButtonQuickApp};
}

// The save can't be written.
void SDKEventsHandler::OnDiskFull() {
  // Further failures to write are ignored while the notice is open. After the answer the next one
  // opens it again.
  if (diskFull_.Running()) return;
  const auto& folder = Files::DataFolder();
  // A folder that may not be written to gets a text that names it, since making room on the disk
  // wouldn't help there.
  const auto reason = Files::MayWriteTo(folder) ? kStorageFull
                                                : LocalizationManager::Instance().GetLocalizedStringWithFormats(
                                                      "UI_cannot_save_notice_text", {folder});
  diskFull_ = Run(UIPopupNoticeController::Ask({.DescString = reason}));
}

void SDKEventsHandler::OnDownload(const DownloadFileEvent& event) {
  if (event.stage == "DiskFullException") ShowLocalNotice(kStorageFull);
}

void SDKEventsHandler::OnConflict(const ProfileConflictEvent& event) {
  WaitingManager::Instance().CloseWindow();
  choosing_.Stop();
  choosing_ = Run(OfferChoice(event.ServerProfile));
}

// Nobody gets past the login with the choice open, so its window comes back when a return there has swept it away.
Task<> SDKEventsHandler::OfferChoice(ServerProfile profile) {
  constexpr auto kChoice = UINameConst::UIPopupChooseProgress, kConfirmation = UINameConst::UIPopupConfirmProgress;
  auto& windows = UIManager::Instance();
  // A window left from an earlier conflict holds the older profile, and would keep the loop below
  // from opening one with the new profile.
  for (auto window : {kChoice, kConfirmation}) windows.CloseWindow(window, true);
  while (StorageManager::Instance().InConflict()) {
    // Either window counts as the open choice. Without the confirmation in this test, a second
    // choice would open while the player is confirming the first.
    if (!windows.GetOpenedWindowByPath(kChoice) && !windows.GetOpenedWindowByPath(kConfirmation))
      windows.OpenWindow(kChoice, {profile});
    co_await NextFrame();
  }
  for (auto window : {kChoice, kConfirmation}) windows.CloseWindow(window, true);  // the server may have decided
}

// All that was loaded belongs to the save before.
void SDKEventsHandler::OnReplaced(const ProfileReplacedEvent& event) {
  auto& scenes = SceneFsm::Instance();
  LocalizationManager::Instance().MatchLanguage();
  // The order of the cases matters. At the login it is enough to mark the client as not set up. A
  // loading that hasn't got that far starts over. Later than that the player goes back to the
  // login, without a word if the save was cleared, and otherwise after a notice.
  if (scenes.IsAtLogin())
    scenes.ClientInited = false;
  else if (const auto loading = LoadingController::Current(); loading && !scenes.ClientInited)
    loading->StartLoading();
  else if (event.clear)
    scenes.BackToLogin();
  else
    LeadToLogin("&key.UI_profile_force_use_server_profile_desc");
}

void SDKEventsHandler::LeadToLogin(std::string reason) {
  // A reason that comes while another is being told is dropped, since the first leads to the login
  // as well.
  if (!leaving_.Running()) leaving_ = Run(TellAndLeave(std::move(reason)));
}

// The notice has no close button and locks the back key, so the return to the login waits for the
// player's OK.
Task<> SDKEventsHandler::TellAndLeave(std::string reason) {
  auto telling = UIPopupNoticeController::Ask(
      {.DescString = reason, .HasCloseButton = false, .IsLockSystemBack = true, .IsHighSortingOrder = true});
  co_await telling;
  SceneFsm::Instance().BackToLogin();
}

void SDKEventsHandler::OnBundleLost(const BundleLostEvent& event) {
  // The insertion fails for a name already in the set, so a bundle that is missed again and again
  // starts one task at the most. A new name that comes while the task runs just joins the set.
  if (lostBundles_.insert(event.name).second && !damage_.Running()) damage_ = Run(TellOfDamage());
}

// The game goes on with what is left. Loading speaks for itself where it can't.
Task<> SDKEventsHandler::TellOfDamage() {
  // At least one frame passes, so bundles lost together share one notice. Then the task waits
  // until the login is reached, touches are on and no story is showing.
  do co_await NextFrame();
  while (!SceneFsm::Instance().ClientLogin || InputBlock::Any() || IsStoryShowing());
  // One bundle that is still missing is enough for the notice.
  if (std::ranges::all_of(lostBundles_, [](auto& name) { return VersionManager::Instance().HasBundleFile(name); }))
    co_return;  // fetched again meanwhile
  auto telling = UIPopupNoticeController::Ask({.DescString = "&key.UI_game_files_damaged", .HasCloseButton = false});
  co_await telling;
}

// At home and at the login window, unless something else waits for an answer.
void SDKEventsHandler::BackButtonQuickApp() {
  auto& windows = UIManager::Instance();
  // A hand game takes the key for itself and asks about leaving the hand game, not the whole game.
  if (HandGames::IsPlaying()) {
    if (!windows.GetOpenedWindowByPath(UINameConst::UINotice)) HandGames::AskToQuit();
    return;
  }
  const bool isAtRest = SceneFsm::Instance().IsInSceneHome() || windows.GetOpenedWindowByPath(UINameConst::UILogin);
  const bool isLed = IsStoryShowing() || windows.GetOpenedWindowByPath(UINameConst::UIGuidePortrait);
  // The question below opens as a UINotice too, so a second press of the key doesn't put another
  // on top of it.
  if (!isAtRest || isLed || InputBlock::Any() || StorageManager::Instance().InConflict() ||
      windows.GetOpenedWindowByPath(UINameConst::UINotice))
    return;
  CommonUtils::OpenCommonConfirmWindow({.DescString = "&key.UI_quit_game_tips_text",
                                        .OKCallback = &Engine::Quit,
                                        .HasCancelButton = true,
                                        .CancelButtonText = "&key.UI_button_cancel"});
}
