/*
 * Runs one hand game at a time as a single coroutine. Play stores the row, which marks the game as
 * running, waits for the curtain, loads the level and then looks once a frame whether the level is
 * gone or over_ is set. The level and the player steer it through that flag and won_, which
 * becomes the result. ExitGame takes everything down again, whichever way the coroutine ends.
 */
#include "minigame/handgames/ASMRSys.h"

#include "app/SceneFsm.h"
#include "app/audio/AudioManager.h"
#include "assets/ResourcesManager.h"
#include "assets/versions/VersionManager.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Input.h"
#include "framework/events/EventBus.h"
#include "minigame/handgames/UIASMRFinish.h"
#include "minigame/handgames/UIASMRLevel.h"
#include "minigame/handgames/steps/AsmrLevel.h"
#include "minigame/handgames/timeline/TimeLineLevel.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StoragePlot.h"

namespace {

constexpr int kHomeMusic = 1;
constexpr std::string_view kLevelMusic = "ASMR_bgm";
constexpr char kTemplates[] = "prefabs/";  // before the names of their bundles
constexpr double kSecondsToShut = 0.5;     // of the curtain
// Every camera draws the whole world, so a level stands where nothing else does.
constexpr Vec2 kPlaceInTheWorld{-500, 500};

// "MiniGame/ASMR/Levels/Storm/Prefabs/Storm" becomes "minigame/asmr/levels/storm/prefabs.ab": a
// bundle is the asset's folder in lower case.
std::string BundleOf(std::string_view asset) { return ToLower(asset.substr(0, asset.rfind('/'))) + ".ab"; }

// Adds a bundle of the mini games, if there is such a one, and those that its templates name.
void AddWithItsParts(const std::string& bundle, std::vector<std::string>& bundles) {
  const auto group = VersionManager::Instance().GetGroupVersion(ASMRSys::kBundleGroup);
  const auto* info = group ? group->Find(bundle) : nullptr;
  if (!info || std::ranges::count(bundles, bundle) > 0) return;
  // Listed before its parts are visited, so that the check for duplicates also stops templates
  // that name each other in a circle.
  bundles.push_back(bundle);
  if (!bundle.starts_with(kTemplates)) return;
  for (auto& part : info->DependenciesBundleNames) AddWithItsParts(part, bundles);
}

void ReleasePictures(const ASMRSys::Row& row) {
  for (auto& bundle : ASMRSys::BundlesOf(row)) ResourcesManager::Instance().ReleaseBundle(bundle);
}

}  // namespace

std::string ASMRSys::TemplatePath(const Row& row) {
  return Format("{0}{1}/Prefabs/{1}", {LevelPrefabsPath, row.ResName});
}

std::string ASMRSys::SoundPath(std::string_view resName, std::string_view sound) {
  return Format("Audios/{0}{1}/Audio/{2}", {LevelPrefabsPath, resName, sound});
}

std::vector<std::string> ASMRSys::BundlesOf(const Row& row) {
  std::vector<std::string> bundles;
  AddWithItsParts(kTemplates + BundleOf(TemplatePath(row)), bundles);
  AddWithItsParts(kTemplates + BundleOf(UiPrefabsPath), bundles);
  AddWithItsParts(BundleOf(SoundPath(row.ResName, "")), bundles);
  AddWithItsParts(BundleOf(row.VideoName), bundles);
  return bundles;
}

Task<bool> ASMRSys::Play(const Row* row, HandGames::Options options) {
  if (IsPlaying()) co_return false;
  row_ = row;
  options_ = options;
  won_ = false;
  over_ = false;
  // The destructor also runs when the task is stopped and the coroutine is destroyed in the middle
  // of a wait, so no way out skips ExitGame.
  struct Visit {
    Ref<ASMRSys> system;
    ~Visit() {
      if (system) Guarded("hand game", [this] { system->ExitGame(); });
    }
  } const visit{this};

  UIASMRFinish::Open();
  AudioManager::Instance().PlayMusic(kLevelMusic, true);
  {
    const InputBlock untilShut;
    co_await Seconds(kSecondsToShut);
  }
  // Abandon during the wait sets over_, and then no level is loaded at all.
  if (!over_) Guarded("hand game", [this] { LoadLevel(); });
  while (level_ && !over_) co_await NextFrame();
  if (level_) {
    const auto disappearing = UIASMRLevel::PlayDisappear();
    co_await disappearing;
  }
  co_return won_;
}

UIASMRLevel* ASMRSys::ShowUI() const { return UIASMRLevel::Open(options_); }

int ASMRSys::PlayLevelSound(std::string_view name, bool loop, float timeScale) const {
  constexpr float kFullVolume = 1;
  return AudioManager::Instance().PlaySoundByPath(SoundPath(row_->ResName, name), loop, kFullVolume, timeScale).id;
}

// The save keeps the best result: a replay that reaches 40 after an earlier 70 leaves 70.
void ASMRSys::RaiseMaxComplete(int percent) {
  if (percent > entry_->maxComplete) entry_->maxComplete = percent;
}

// Records the win at once but leaves over_ alone, so the level can show its ending until
// ProcessLevelFinish lets Play go on.
void ASMRSys::FinishedLevel() {
  won_ = true;
  entry_->isFinished = true;
  RaiseMaxComplete(100);
  if (auto* screen = UIASMRLevel::Opened()) screen->SetFinishLevel();
}

void ASMRSys::SetFinish() {
  if (level_ && !won_) level_->SetFinish();
}

void ASMRSys::Abandon() {
  over_ = true;
  // Play then gives false even for a level that was just won, though the save keeps its mark.
  won_ = false;
  if (level_) level_->GetNode()->Destroy();
}

void ASMRSys::LoadLevel() {
  entry_ = StorageManager::Instance().GetStorage<StoragePlot>().aSMRLevelStorage.GetOrAdd(row_->LevelId);
  entry_->id = row_->LevelId;
  entry_->enterCount = entry_->enterCount + 1;
  EventBus::Send(EventEnterMiniGameLevel{});
  // Cameras that draw into a target of their own stay on. The others are remembered, so that
  // ExitGame switches on just those that rested here and still exist.
  for (auto* camera : Camera::Active()) {
    if (camera->target) continue;
    camera->SetEnabled(false);
    restingCameras_.emplace_back(camera);
  }
  Input::SetMultiTouch(true);

  auto* stage = Node::Create("HandGame");
  stage->SetPosition(kPlaceInTheWorld);
  if (row_->NewLevel)
    level_ = stage->Add<AsmrLevel>();
  else
    level_ = stage->Add<TimeLineLevel>();
  try {
    level_->Init(*row_);
  } catch (const std::exception& error) {
    Log::Error("The hand game {0} can't be played: {1}", row_->ResName, error.what());
    // Play finds the flag set and leaves in the usual way, so a level that can't start is cleaned
    // up like one that was quit.
    over_ = true;
  }
}

void ASMRSys::ExitGame() {
  if (level_) level_->GetNode()->Destroy();
  UIASMRLevel::CloseUI();
  UIASMRFinish::Close();
  // The exchange empties row_ while the row still serves to name the bundles; from here on
  // IsPlaying is false.
  ReleasePictures(*std::exchange(row_, nullptr));
  for (auto& camera : std::exchange(restingCameras_, {}))
    if (camera) camera->SetEnabled(true);
  if (SceneFsm::Instance().ClientLogin) AudioManager::Instance().PlayMusic(kHomeMusic, true);
  // LoadLevel sets entry_ just before it sends the enter event, so a visit that ends behind the
  // curtain sends neither event.
  const bool wasLoaded = entry_ != nullptr;
  entry_ = nullptr;
  if (wasLoaded) EventBus::Send(EventExitMiniGameLevel{});
}
