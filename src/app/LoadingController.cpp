/*
 * Loads the game in a chain of coroutine steps that raise toProgress_, while Update lets the bar
 * follow. MainLoading runs the steps from the first one, or from Config when the player chooses to
 * go on offline. Interrupt stops them and asks the player, whereas OfferUpdate runs beside them
 * and holds them up through goOnLoading_. Downloads set hasNewFiles_, which makes LoadConfig drop
 * what was loaded before it reads the tables. At the end the game's managers are started, and only
 * then is LOADING_FINISH sent.
 */
#include "app/LoadingController.h"

#include "app/DebugSwitches.h"
#include "app/MyMain.h"
#include "app/PrivacyModel.h"
#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "app/audio/AudioManager.h"
#include "app/localisation/LocaleConfigManager.h"
#include "app/localisation/LocalizationManager.h"
#include "assets/AtlasConfigController.h"
#include "assets/FilePathTools.h"
#include "assets/PrepareAtlas.h"
#include "assets/ResourcesManager.h"
#include "assets/versions/IFixManager.h"
#include "assets/versions/VersionManager.h"
#include "config/ChangeableConfig.h"
#include "config/Register.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "config/tables/MergeConfigManager.h"
#include "engine/io/Device.h"
#include "engine/io/Preferences.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/helpers/Global.h"
#include "net/GameBIManager.h"
#include "sdk/device/WrenlyNativeBridge.h"
#include "sdk/save/ContentVersion.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/popups/UIPopupNoticeController.h"

namespace {

constexpr auto* kNodeName = "UILoading";
constexpr auto* kDamaged = "&key.UI_game_files_damaged";
constexpr int kVersionFileAttempts = 3;
constexpr double kWaitForAppVersion = 3;  // seconds

auto& Versions() { return VersionManager::Instance(); }
bool HasNetwork() { return Device::Get().reachability != Reachability::None; }

// Waits for what an operation tells its callback, at once or later.
template <class T> Task<T> AnswerOf(Callback<void(Callback<void(T)>)> ask) {
  // The callback shares the answer, so one that comes after this task was stopped still has a
  // place to write to. An answer given at once costs no frame.
  const auto answer = std::make_shared<std::optional<T>>();
  ask([answer](T value) { *answer = value; });
  while (!*answer) co_await NextFrame();
  co_return **answer;
}

// The result depends on the version information and tables of the moment, so callers ask again
// after either has changed. A group that the remote version doesn't list is skipped.
FileSums NeededFiles() {
  FileSums files;
  if (DebugSwitches::Instance().isFBVersion) return files;
  for (auto* group : {"UI", "Data", "LocalSpriteAtlas", "MiniGame"})
    if (Versions().GetRemoteVersion()->GetVersionItemInfo(group))
      CommonUtils::Merge(files, Versions().GetUpdateFilesDict(group));
  for (auto& more : SceneHooks::Instance().loading.neededFiles.Answers()) CommonUtils::Merge(files, more);
  return files;
}

void Read(TableFamily& tables) {
  Guarded("tables", [&] { tables.InitConfig(); });
  tables.isLatest = Versions().IsLatest(ToLower(FilePathTools::GetDirectoryName(tables.Path())) + ".ab");
}

// Of the downloads whose sizes are known. One that has ended still counts, so that the part never jumps back.
float PartDone(const std::vector<DownloadManager::Download>& downloads) {
  double all = 0, here = 0, known = 0;
  for (auto& file : downloads) {
    if (file->downloadSize == 0) continue;
    ++known;
    all += file->downloadSize;
    // The cap keeps a file that has received more than its size from making up for others.
    here += std::min(file->downloadedSize, file->downloadSize);
  }
  // The share of known bytes is scaled by the share of files whose size is known. With four
  // downloads, two of them known at 100 and 300 bytes and 100 received of each, it is 200 / 400 *
  // 2 / 4 = 0.25. Without a known size, or without downloads, it is 0, which also avoids dividing
  // by zero.
  return known == 0 ? 0 : static_cast<float>(here / all * known / static_cast<double>(downloads.size()));
}

}  // namespace

// --- The screen ---

Ref<LoadingController> LoadingController::Current() {
  const auto node = UIRoot::Instance().Root()->Find(kNodeName);
  return node ? node->Get<LoadingController>() : nullptr;
}

LoadingController& LoadingController::ShowLoading() {
  if (const auto shown = Current()) return *shown;
  const auto layout = LoadBuiltIn<NodeTemplate>("Prefabs/Loading/UILoading");
  auto* node = layout ? layout->Create(UIRoot::Instance().Root()) : Node::Create(kNodeName, UIRoot::Instance().Root());
  // A node made from the layout may bear another name, and Current finds the screen by this one.
  node->SetName(kNodeName);
  return *node->Add<LoadingController>();
}

void LoadingController::HideLoading() {
  if (const auto shown = Current()) shown->GetNode()->Destroy();
}

void LoadingController::PrivateAwake() {
  AudioManager::Instance().StopAllMusic();
  // Decided before any step runs, so that AppVersionCheck can end at once without a network.
  if (!HasNetwork() && !Versions().OfflineMode()) Versions().StartOfflineMode();
  auto& events = EventDispatcher::Instance();
  events.AddEventListener(EventEnum::DOWNLOAD_ERROR, {this, &LoadingController::TipNetworkError});
  events.AddEventListener(EventEnum::GDPR_ACCEPTED, {this, &LoadingController::OnPrivacyAccepted});
  // A refusal only brings the question back; the steps wait for an acceptance.
  events.AddEventListener(EventEnum::GDPR_REFUSED, {this, [] { PrivacyModel::TryToShowPrivacy(); }});
}

void LoadingController::Update() {
  const float way = toProgress_ - displayProgress_;
  // The target can fall, as when AskToRetry sets it back to 80. The bar then stands still until
  // the work has caught up with it.
  if (way <= 0) return;
  float least = way < 0.5f ? 0.02f : 0.1f;
  if (loadResEnd_) least = 1;
  // Each frame covers a tenth of the way left: from 5 towards 20 the first move is 1.5. The least
  // move closes the gap instead of creeping forever, and the cap lands exactly on the target,
  // which MainLoading waits for.
  displayProgress_ = std::min(displayProgress_ + std::max(way / 10, least), toProgress_);
  ShowProgress();
}

void LoadingController::ShowProgress() {
  if (!slider || !progressInfo) return;
  slider->SetValue(displayProgress_ / 100);
  const auto loading = LocalizationManager::Instance().GetLocalizedString("UI_loading_loading");
  progressInfo->SetText(Format("{0}{1:F1}%", {loading, displayProgress_}));
}

// --- The steps ---

void LoadingController::StartLoading() {
  StopTasks();
  displayProgress_ = toProgress_ = 0;
  goOnLoading_ = true;
  loadResEnd_ = false;
  ShowProgress();
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventFtueLaunchApp);
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventLoading);
  PrivacyModel::TryToShowPrivacy();
  // Three cases: the policy needs no answer and the steps start; its window is open and
  // OnPrivacyAccepted will start them; or the window couldn't be opened, so nobody could agree,
  // and the player is told that files are damaged.
  if (!PrivacyModel::ShouldShowPrivacy())
    steps_ = Run(MainLoading(FirstRun));
  else if (!UIManager::Instance().GetOpenedWindowByPath(PrivacyModel::kWindow))
    Interrupt(kDamaged, false);
}

void LoadingController::OnPrivacyAccepted() {
  // When no agreement is due the event is ignored, so a repeated one doesn't start a second run.
  if (!PrivacyModel::ShouldShowPrivacy()) return;
  PrivacyModel::SetPrivacyAgreed(true);
  steps_ = Run(MainLoading(FirstRun));
}

Task<> LoadingController::MainLoading(Step first) {
  using Self = LoadingController;
  // One index serves this array, the Step enum and kEnds, so all three have to keep the same
  // order.
  static constexpr Task<> (Self::*kSteps[StepCount])() = {&Self::FirstRunAppCheck, &Self::AppVersionCheck,
                                                          &Self::CheckNextSceneResourceVersion, &Self::LoadConfig,
                                                          &Self::PreloadResources};
  for (int step = first; step < StepCount; ++step) {
    const auto method = kSteps[step];  // GCC 12's bounds sanitizer breaks a call straight through the array
    auto work = GuardedTask((this->*method)());
    co_await work;
    toProgress_ = kEnds[step];
    // At least one frame passes after each step. While a question about an update holds the
    // loading, the next step doesn't begin.
    do co_await NextFrame();
    while (!goOnLoading_);
  }
  toProgress_ = 100;
  while (displayProgress_ < toProgress_ || !goOnLoading_) co_await NextFrame();
  StopTasks();
  // The order matters: the managers are ready before listeners hear of LOADING_FINISH. Nothing
  // waits from here on, so it all happens in the same frame.
  SceneFsm::Instance().ClientInited = true;
  Guarded("loading", [] { MyMain::Game().InitManager(false); });
  EventDispatcher::Instance().DispatchEvent(EventEnum::LOADING_FINISH);
}

Task<> LoadingController::FirstRunAppCheck() {
  co_await Seconds(0.2);
  if (Versions().IsNeedPatchVersionAfterOverLayInstall())
    co_await Versions().PatchVersionAfterOverLayInstall();
  else
    co_await Versions().CheckInInitialPacketExport(false);
}

// A player's very first start doesn't wait for the answer.
Task<> LoadingController::AppVersionCheck() {
  if (Versions().OfflineMode()) co_return;
  // A reference into the save, so the assignment below is stored. In spite of the field's name,
  // true means that the game has been loaded before.
  auto& hasLoadedBefore = StorageManager::Instance().GetStorage<StorageHome>().isFirstLoading;
  if (hasLoadedBefore) Preferences::SetReal("CheckAppVersionWaitTime", kWaitForAppVersion);
  hasLoadedBefore = true;
  auto asking = AnswerOf<AppUpdateResult>(
      [](Callback<void(AppUpdateResult)> answer) { Versions().CheckAppVersion(answer, kWaitForAppVersion); });
  const auto result = co_await asking;
  // Not awaited: the question runs beside the steps and holds them through goOnLoading_, which
  // MainLoading checks before it goes on.
  if (result != AppUpdateResult::Newest) Run(OfferUpdate(result == AppUpdateResult::Force));
}

Task<> LoadingController::CheckNextSceneResourceVersion() {
  const bool isOffline = !HasNetwork() || Versions().OfflineMode();
  if (isOffline && !Versions().OfflineMode()) Versions().StartOfflineMode();
  bool isLoaded = false;
  // Up to three attempts, ending with the first that works.
  for (int attempt = 0; attempt < kVersionFileAttempts && !isLoaded; ++attempt) {
    auto asking = AnswerOf<bool>([](Callback<void(bool)> answer) { Versions().LoadVersionFile(answer); });
    isLoaded = co_await asking;
  }
  if (!isLoaded) co_return TipNetworkError();
  // Offline, or without valid version information, the list stays empty. Download then has nothing
  // to wait for, and the step ends after it.
  auto update = Versions().IsVersionInfoValid() && !isOffline ? NeededFiles() : FileSums();
  if (!DownloadManager::FiterUpdateFiles(update).empty()) {
    // Each download lies where the last one lay, and half an update doesn't fit together. Until all of it is here, the
    // game is the one that was installed.
    Versions().UseShipped();
    hasNewFiles_ = true;
    update = NeededFiles();
  }
  // Has to be read before the list is moved away on the next line.
  const bool hasNewTables = !update.empty();
  auto downloading = Download(std::move(update));
  co_await downloading;
  if (!hasNewTables) co_return;
  // The new tables may name files that aren't here. Should the game die before they are, the next start doesn't count
  // on any of this.
  Versions().SaveInitialVersionFileToDownloadPath();
  // Drops what was loaded from the old bundles, so that the features name their files by the new
  // tables.
  ResourcesManager::Instance().Clear();
  auto more = Download(NeededFiles());
  co_await more;
  Versions().SaveVersionFile();
}

Task<> LoadingController::Download(FileSums files) {
  const DownloadManager::OnComplete onComplete{this, &LoadingController::OnDownloaded};
  const auto missing = DownloadManager::FiterUpdateFiles(files);
  std::vector<DownloadManager::Download> downloads;
  for (auto& [name, md5] : missing)
    downloads.push_back(DownloadManager::Instance().DownloadInSeconds(name, md5, onComplete));
  if (downloads.empty()) EventDispatcher::Instance().DispatchEvent(EventEnum::SPEED_UP_LOADING_ANIMATION);
  // Added to the flag rather than assigned: this runs twice in one step, and an empty second list
  // mustn't hide what the first one brought.
  hasNewFiles_ |= !files.empty();
  // Only success ends the wait. After a failure OnDownloaded has the steps interrupted, which
  // stops this loop too. With nothing to download it ends at once.
  while (!std::ranges::all_of(downloads, [](auto& file) { return file->result == DownloadResult::Success; })) {
    // The downloads fill the bar from 20 to 80, so half of them done gives 50.
    toProgress_ = std::lerp(kEnds[AppVersion], kEnds[Resources], PartDone(downloads));
    co_await NextFrame();
  }
  std::vector<std::string> names;
  // All the files asked for, including those that were already here and needed no download.
  for (auto& [name, md5] : files) names.push_back(name);
  if (!names.empty()) Versions().RefreshRemoteToLocal(names);
}

void LoadingController::OnDownloaded(DownloadInfo& file) {
  // Interrupt aborts the downloads itself before its question is running. Were these aborts taken
  // for network errors, they would call it again.
  if (file.result != DownloadResult::Success && file.result != DownloadResult::ForceAbort) TipNetworkError();
}

Task<> LoadingController::LoadConfig() {
  // Besides hurrying the bar, this silences TipNetworkError: from here on a failed download no
  // longer stops the loading.
  loadResEnd_ = true;
  // Has to happen before the first table is read, or the tables could come from what was loaded
  // before the download.
  if (hasNewFiles_) {
    hasNewFiles_ = false;
    ResourcesManager::Instance().Clear();
    LocaleConfigManager::Instance().InitConfigs();
  }
  AtlasConfigController::TakeThoseOfTheContent();
  ContentVersion::Instance().Use(Versions().GetResRootVersion());
  Read(GlobalConfigManager::Instance());
  Read(MergeConfigManager::Instance());
  // With half of these a new player would begin with too little, and an old one would find an empty board.
  if (GlobalConfigManager::Instance().GlobalConfigNumberList.empty() || !MergeConfigManager::Instance().IsWhole())
    co_return Interrupt(kDamaged, false);
  // Runs beside the rest of this step; PreloadResources waits for its end.
  unpacking_ = Run(PrepareAtlases());
  Read(AdConfigExtendConfigManager::Instance());
  SceneHooks::Instance().onLoadTables();
  // The step moves the bar in small parts, to 82 here and 84 below, before MainLoading sets its
  // end of 85.
  toProgress_ = kEnds[Resources] + 2;
  co_await NextFrame();

  Guarded("configuration", &StartConfig);
  SceneHooks::Instance().loading.onServices();
  toProgress_ = kEnds[Resources] + 4;
  co_await Seconds(0.4);  // for the server's first answers
  IFixManager::Init();
  WrenlyNativeBridge::InitSound("Export/Audios/Sound");
  ChangeableConfig::Instance().FetchDataAsync(false);
}

Task<> LoadingController::PrepareAtlases() {
  std::vector<Task<>> unpacking;
  for (auto& atlas : SceneHooks::Instance().loading.atlases) {
    ResourcesManager::Instance().SpareAtlas(atlas);
    unpacking.push_back(PrepareAtlas(atlas));
  }
  co_await All(std::move(unpacking));
}

Task<> LoadingController::PreloadResources() {
  // Nothing is preloaded until the atlases begun in LoadConfig are ready.
  co_await unpacking_;
  auto work = SceneHooks::Instance().loading.preload.Answers();
  for (std::size_t i = 0; i < work.size(); ++i) {
    auto task = std::move(work[i]);
    co_await task;
    // The tasks run one after another and share the way from 85 to 99: four of them give 88.5, 92,
    // 95.5 and 99. Without tasks the loop never runs, so nothing is divided by zero.
    toProgress_ = std::lerp(kEnds[Config], kEnds[Preload], static_cast<float>(i + 1) / static_cast<float>(work.size()));
  }
}

// --- Questions ---

// The question comes back after each visit to the store. Only an update that isn't forced can be turned down,
// and without a store page it is merely told.
Task<> LoadingController::OfferUpdate(bool isForced) {
  // This can run before LoadConfig has read the table.
  GlobalConfigManager::Instance().InitConfig();  // for the store's address
  for (;;) {
    goOnLoading_ = false;
    auto asking =
        UIPopupNoticeController::Ask({.DescString = "&key.UI_update_app_desc_text", .HasCloseButton = !isForced});
    const bool wantsIt = co_await asking;
    // An optional update lets the steps go on while the player visits the store. A forced one
    // keeps them waiting, whatever the answer.
    goOnLoading_ = !isForced;
    if (!wantsIt || (!isForced && !Global::HasStorePage())) break;
    Global::OpenAppStore();
    co_await Seconds(1);
  }
}

void LoadingController::TipNetworkError() {
  // Errors count only while the steps run and LoadConfig hasn't begun.
  if (steps_.Running() && !loadResEnd_) Interrupt("&key.UI_download_resources_error", true);
}

// Ends the steps, also the one that calls.
void LoadingController::Interrupt(std::string reason, bool mayGoOn) {
  // The first question stands; further errors while it is open add nothing.
  if (question_.Running()) return;
  DownloadManager::Instance().AbortAllDownloadTask();
  steps_.Stop();
  // The question has its own handle, so stopping the steps doesn't stop it.
  question_ = Run(AskToRetry(std::move(reason), mayGoOn));
}

Task<> LoadingController::AskToRetry(std::string reason, bool mayGoOn) {
  auto asking = UIPopupNoticeController::Ask({.DescString = reason,
                                              .OKButtonText = "&key.UI_button_retry_text",
                                              .HasCancelButton = mayGoOn,
                                              .CancelButtonText = "&key.UI_button_play_offline",
                                              .HasCloseButton = false,
                                              .NoTweenClose = true});
  const bool wantsRetry = co_await asking;
  // Set for both answers, since the downloads may have been broken off halfway. LoadConfig then
  // clears what was loaded and reads it anew.
  hasNewFiles_ = true;
  // Where mayGoOn is false, as for damaged tables, the notice has no button for playing offline,
  // because the same tables would fail again.
  if (wantsRetry) co_return StartLoading();
  // The new tables may have come without the files that they name.
  if (Versions().IsVersionInfoValid() && !NeededFiles().empty()) Versions().UseShipped();
  Versions().EndProtect();
  Versions().StartOfflineMode();
  Versions().LoadVersionFile(nullptr);  // and so forgets what the server has offered
  toProgress_ = kEnds[Resources];
  // Starts at Config and so skips the steps that ask the server or download.
  steps_ = Run(MainLoading(Config));
}
