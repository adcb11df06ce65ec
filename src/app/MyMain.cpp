/*
 * Starts and ends the game. StartGame makes a node that outlives scene changes; its MyMain adds
 * the scene machine, owns the MyGame and passes pause and release on to it. MyGame::Init sets up
 * the subsystems first, then the features, then the services offered to lower layers. InitManager
 * comes later, when LoadingController has read the tables.
 */
#include "app/MyMain.h"

#include "app/Features.h"
#include "app/GamePauseManager.h"
#include "app/LastTimeCountModel.h"
#include "app/PrivacyModel.h"
#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "app/SettingManager.h"
#include "app/SubSystems.h"
#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "app/localisation/LocalizationManager.h"
#include "app/localisation/LocalizeText.h"
#include "assets/AssetConfigController.h"
#include "config/Register.h"
#include "config/tables/GlobalConfigManager.h"
#include "engine/scene/Input.h"
#include "engine/scene/Template.h"
#include "framework/AppServices.h"
#include "framework/Register.h"
#include "framework/async/Async.h"
#include "framework/pool/GamePool.h"
#include "framework/scene/GameplayInfoManager.h"
#include "framework/scene/RenderTextures.h"
#include "framework/text/StringUtils.h"
#include "framework/time/CoroutineManager.h"
#include "net/APIManager.h"
#include "platform/Haptics.h"
#include "platform/NativeBridge.h"
#include "sdk/ConfigurationController.h"
#include "sdk/EventSpawner.h"
#include "sdk/background/DelayActionManager.h"
#include "sdk/device/WrenlyNativeBridge.h"

namespace {

// Here no phone tells the version of the app: it is that of the settings that name the release.
void TellVersion() {
  const auto& release = AssetConfigController::Instance();
  // Turns "v1_2_3" into "1.2.3". The comparison counts as 0 or 1, so a name without the "v" loses
  // nothing.
  auto name = release.RootVersion.substr(release.RootVersion.starts_with('v'));
  std::ranges::replace(name, '_', '.');
  auto& answers = NativeBridge::Get().answers;
  answers["getVersionName"] = name;
  // A code that isn't a whole number becomes 1.
  answers["getVersionCode"] = StringUtils::ReadWhole<int>(release.VersionCode).value_or(1);
}

}  // namespace

void StartGame() {
  if (ConfigurationController::Instance().version == VersionStatus::RELEASE) Log::SetConsole(Log::Silence);
  RegisterEngineComponents();
  // Comes before the node, so that whatever MyMain starts can already ask for the version.
  TellVersion();
  auto* main = Node::Create("Main");
  main->KeepAcrossScenes();
  main->Add<MyMain>();
}

void EndGame() {
  // The engine goes first, because what its nodes do at their end may still need the singletons.
  Engine::Shutdown();
  ResetSingletons();
}

// --- MyMain ---

void MyMain::Awake() {
  // Both are added before MyGame::Init runs, so the code it starts can find them.
  GetNode()->Add<SceneFsm>();
  GetNode()->Add<GameBIManager>();
  game_ = std::make_unique<MyGame>();
  game_->Init();
}

void MyMain::Start() {
  game_->Start();
  SceneFsm::Instance().StartGame();
}

// The save looks after itself. The phone's own player goes on without the game, unless it is told.
void MyMain::OnPause(bool paused) {
  paused ? WrenlyNativeBridge::PauseAllSound() : WrenlyNativeBridge::ResumeAllSound();
  game_->OnApplicationPause(paused);
  // After a long sleep the clocks stand still until the server has told the time.
  if (!paused && APIManager::Instance().HasServer()) APIManager::Instance().HeartBeat();
}

// The game may end while it is paused, without the return that would have let the phone's player
// go on.
void MyMain::OnQuit() { WrenlyNativeBridge::ResumeAllSound(); }

void MyMain::OnDestroy() {
  game_->Release();
  game_ = nullptr;
}

// --- MyGame ---

namespace {
// The framework lies below these managers and can't include them, so it reaches them through
// functions that are set here.
void OfferServices() {
  AppServices::Instance().getLocalizedString = [](std::string_view key) {
    return LocalizationManager::Instance().GetLocalizedString(key);
  };
  AppServices::Instance().playSound = [](std::string_view sound, float volume) {
    AudioManager::Instance().PlaySound(sound, false, volume);
  };
  AppServices::Instance().getGlobalConfig = [](std::string_view key) {
    return GlobalConfigManager::Instance().GetGlobal_Config_Number_Value(std::string(key));
  };
  AppServices::Instance().onShare +=
      {GamePauseManager::Find(), [] { GamePauseManager::Instance().RegisterPauseReason(GamePauseManager::Share); }};
}
}  // namespace

void MyGame::Init() {
  RegisterEngineComponents();
  RegisterFramework();
  StartNativeBridge();
  QueueManager::InitAsyncObject();
  DelayActionManager::Instance();
  EventSpawner::Instance();
  // Nodes that ask for a "Text" get the localizing one.
  Components::Register("Text", TypeOf<LocalizeTextMeshProUGUI>());
  Components::Register<LocalizeSpecialTitie>();
  InitSubSystems();
  // The API starts out silent for a player who still has to answer the privacy policy.
  APIManager::Instance().isSilent = PrivacyModel::ShouldShowPrivacy();
  RegisterFeatures();
  OfferServices();
  Input::SetMultiTouch(false);
  SettingManager::Instance().Init();
  LocalizationManager::Instance().MatchLanguage();
  HapticsManager::Init();
}

void MyGame::InitManager(bool isLogin) {
  // The configuration is refreshed first, so that the listeners of onReady work with current
  // values.
  Guarded("configuration", [&] { RefreshConfig(isLogin); });
  SceneHooks::Instance().onReady(isLogin);
  GamePool::PoolCreator::InitPool();
}

// In the order in which they need each other.
void MyGame::InitSubSystems() {
  if (systems_.AddGroup("Gameplay")) {
    systems_.AddSubSystem<CoroutineManager>();
    systems_.AddSubSystem<GamePauseManager>();
    systems_.AddSubSystem<StorageSubSystem>();
    systems_.AddSubSystem<NetworkSubSystem>();
    systems_.AddSubSystem<DownloadRecorder>();
    systems_.AddSubSystem<AppleAccountSubSystem>();
    systems_.AddSubSystem<GameplayInfoManager>();
    systems_.AddSubSystem<UserData>();
    systems_.AddSubSystem<UISubSystem>();
    systems_.AddSubSystem<PreloadSubSystem>();
    // Its check reads and writes the save, which StorageSubSystem has set up by then.
    systems_.AddSubSystem<LastTimeCountModel>();
  }
  if (systems_.AddGroup("Framework")) {
    systems_.AddSubSystem<SDKManagerPack>();
    systems_.AddSubSystem<RenderTextureFactory>();
    systems_.AddSubSystem<Texture2DFactory>();
  }
}
