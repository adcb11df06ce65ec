/*
 * Joins the hand games to the rest of the program. The functions of HandGames look up the level's
 * row and pass the work on to ASMRSys or to the level's screen. RegisterHandGames has to run
 * first: it registers the components and windows, hooks the loading of the tables that the lookups
 * need, and has a running level abandoned when the player goes back to the login.
 */
#include "minigame/handgames/HandGames.h"

#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "app/audio/AudioManager.h"
#include "config/tables/MiniGameConfigManager.h"
#include "engine/scene/Template.h"
#include "framework/DebugRows.h"
#include "minigame/handgames/ASMRSys.h"
#include "minigame/handgames/ResultWindows.h"
#include "minigame/handgames/UIASMRFinish.h"
#include "minigame/handgames/UIASMRLevel.h"
#include "minigame/handgames/timeline/TapComponents.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"

namespace {

const MiniGame::AsmrLevelCfg* GetLevel(int levelId) {
  return MiniGameConfigManager::Instance().AsmrLevelCfgList.Find(levelId);
}

// Outside a chapter nobody else takes the home screen and the village out of the way.
Task<> PlayFromHome(int levelId) {
  auto& scenes = SceneHooks::Instance();
  scenes.home.HideUI(HomeMove::Whole);
  scenes.world.SetActive(false);
  co_await HandGames::Play(levelId);
  scenes.world.SetActive(true);
  scenes.home.ShowUI(HomeMove::Whole);
}

void AddDebugRows() {
  const DebugRows::Category page{"MiniGame"};
  const auto levelId = page.Input<int>("ASMRLevelId", "ASMR关卡ID");  // "ASMR level id"
  const auto play = [levelId] {
    // The command does nothing inside a chapter's plot scene, during another level or for an id
    // without a row.
    const bool isInTheVillage = SceneFsm::Instance().IsInSceneHome() && !SceneHooks::Instance().plot.InPlotScene();
    if (isInTheVillage && !HandGames::IsPlaying() && GetLevel(*levelId))
      ASMRSys::Instance().Run(PlayFromHome(*levelId));
  };
  page.Command("PlayASMRLevel", "进入ASMR关卡", play).closes = true;  // "enter the ASMR level"
}

void ShowSampleOfTheScreen() {
  auto* screen = UIASMRLevel::Open({});
  screen->ShowGroups({2, 12, 1, 3});
  screen->SetGroupProgressUI(0, 100);
  screen->ShowProgressBar(true);
}

}  // namespace

Task<bool> HandGames::Play(int levelId, Options options) {
  const auto* level = GetLevel(levelId);
  if (!level) {
    Log::Error("LevelConfig is Null");
    // The caller goes on as after a win, so a chapter doesn't get stuck at a node whose level has
    // no row.
    co_return true;
  }
  co_return co_await ASMRSys::Instance().Play(level, options);
}

bool HandGames::IsPlaying() { return ASMRSys::Instance().IsPlaying(); }

void HandGames::AskToQuit() {
  // While the level's screen isn't open, as behind the shut curtain, the request is dropped.
  if (auto* screen = UIASMRLevel::Opened()) screen->OnClickClose();
}

std::vector<AssetGroup> HandGames::GetDownloadAssetGroups(int levelId) {
  std::vector<AssetGroup> groups;
  if (const auto* level = GetLevel(levelId))
    for (auto& bundle : ASMRSys::BundlesOf(*level)) groups.push_back({std::string(ASMRSys::kBundleGroup), bundle});
  return groups;
}

void HandGames::PlayCommonSound(std::string_view name) {
  // The shared sounds lie in a folder laid out like a level's and named "Common", so SoundPath
  // serves for them too.
  AudioManager::Instance().PlaySoundByPath(ASMRSys::SoundPath("Common", name));
}

void RegisterHandGames() {
  Components::Register<ASMRCamera>();
  Components::Register<MouseDown>();
  Components::Register<OperateTarget>();
  UIWindows::Register<UIASMRLevel>();
  UIWindows::Register<UIASMRFinish>();
  WindowSamples::Instance().Add(UINameConst::UIASMRLevel, &ShowSampleOfTheScreen);
  SceneHooks::Instance().onLoadTables += [] { MiniGameConfigManager::Instance().InitConfig(); };
  // With no level running this just sets two flags, which the next Play resets before it starts.
  SceneHooks::Instance().onBackLogin += [] { ASMRSys::Instance().Abandon(); };
  RegisterResultWindows();
  AddDebugRows();
}
