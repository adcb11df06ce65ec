/*
 * Joins the chapters to the rest of the app by filling the hooks of the scenes, home, the village,
 * the windows and the debug panel. The functions here mostly translate: they ask PlotSys and
 * GameModeManager and answer in the form a hook wants, with false or nothing when there are no
 * chapters. The scene hooks also drive the life of a chapter, from Init when a save is ready to
 * Unload at the return to login. Debug commands that rewrite chapter records go through
 * ChangeSave, so that no scene is loaded while they do.
 */
#include "minigame/chapters/Register.h"

#include "app/BackHomeControl.h"
#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "config/tables/MiniGameConfigManager.h"
#include "decoration/DecoManager.h"
#include "decoration/DecorationHooks.h"
#include "decoration/views/UIPopupTaskController.h"
#include "engine/io/Preferences.h"
#include "framework/DebugRows.h"
#include "home/HomeHooks.h"
#include "minigame/chapters/ChapterFiles.h"
#include "minigame/chapters/FirstChapter.h"
#include "minigame/chapters/GameModeManager.h"
#include "minigame/chapters/UIChapterCell.h"
#include "minigame/chapters/UIChapterFinish.h"
#include "minigame/chapters/UIUIMiniGameLoadingController.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageGlobal.h"
#include "sdk/storage/StorageMiniGameVersion.h"
#include "story/NpcManager.h"
#include "ui/UIManager.h"
#include "ui/WindowSamples.h"

namespace {

auto& Plot() { return PlotSys::Instance(); }
auto& Modes() { return GameModeManager::Instance(); }

// --- Scenes ---

// A save whose mode isn't chosen yet may get the chapters at login.
FileSums NeededFiles() {
  if (Modes().GetGameMode() == GameMode::DecoAndMerge) return {};
  // The active chapter is looked up in the tables, so they have to be there first.
  MiniGameConfigManager::Instance().InitConfig();
  auto* chapter = Plot().GetActiveChapter();
  return chapter ? ChapterFiles::Missing(*chapter) : FileSums();
}

// Whatever sends the player to the board, the chapter is left. A node that is under way is broken off.
void MakeWayForBoard() {
  // A chapter that is already being left passes this test too, but LeavePlotScene then starts
  // nothing new, so repeated transitions do no harm.
  if (SceneFsm::Instance().GetHeadingSceneType() != StatusType::Game || !Plot().InPlotScene()) return;
  if (Plot().IsInNode())
    Plot().Unload();
  else
    Plot().LeavePlotScene();
}

// Hooks joined with `+=` take further listeners, while those of `plot` hold a single answer each.
void JoinScenes() {
  auto& scenes = SceneHooks::Instance();
  scenes.loading.neededFiles += &NeededFiles;
  scenes.onReady += [] { Plot().Init(); };
  scenes.onTransition += &MakeWayForBoard;
  scenes.onBackLogin += [] { Plot().Unload(); };
  scenes.plot.InPlotScene = [] { return Plot().InPlotScene(); };
  scenes.plot.LeavePlotScene = [] { Plot().LeavePlotScene(); };
  scenes.plot.PlayStarCg = [] { return Plot().PlayStarCg(); };
  scenes.plot.PlayArrival = [] { return FirstChapter::Instance().PlayArrival(); };
  scenes.plot.GuideFirstChapter = [] { return FirstChapter::Instance().ResumeIntroduction(); };
}

// --- Home and the village ---

bool CanGoOn() { return Modes().HasChapters() && Plot().CanGoOn(); }

// A chapter with 3 finished nodes of 8 listed gives done 3 and total 8. One that hasn't been
// entered gives done 0, and after the last chapter there is nothing to return.
std::optional<HomeHooks::Chapter> PlayableChapter() {
  auto* chapter = Plot().GetPlayableChapter();
  if (!chapter) return std::nullopt;
  return HomeHooks::Chapter{.id = chapter->ChapterId,
                            .done = Plot().GetChapterFinishNodeCount(chapter->ChapterId),
                            .total = static_cast<int>(chapter->DecoNodeIds.size()),
                            .canBuyOrGet = CanGoOn()};
}

// True means that the way to the repair is taken care of here: the list closes, then the chapter
// is left, and only then is the node selected in the village. False leaves the selecting to the
// caller.
bool LeaveForRepair(DecoNode& listed) {
  if (!Plot().InPlotScene()) return false;
  const Callback<void()> select(&listed, [&listed] { DecoManager::Instance().SelectNode(listed); });
  UIPopupTaskController::CloseView([select] { Plot().LeavePlotScene(select); });
  return true;
}

// The villagers are made before the login, at which a save that has never been home gets the chapters.
bool IsFirstChapterAhead() {
  // The flag is read as set once the save has been home, whatever its name suggests.
  const bool hasBeenHome = StorageManager::Instance().GetStorage<StorageGlobal>().isFirstLogin;
  // While the mode is still open, a new save is expected to get the chapters and an old one isn't.
  const bool hasChapters = Modes().GetGameMode() == GameMode::None ? !hasBeenHome : Modes().HasChapters();
  if (!hasChapters || !Plot().IsFirstChapter()) return false;
  const auto record = Plot().GetChapterStorageInfo(Plot().GetActiveChapter()->ChapterId);
  // No record means that the chapter hasn't been entered, so it is still ahead.
  return !record || !record->isFinished;
}

void JoinHome() {
  NpcManager::Instance().hasOldChief = &IsFirstChapterAhead;
  HomeHooks::Instance().playableChapter = &PlayableChapter;
  auto& village = DecorationHooks::Instance().chapters;
  village.CanGoOn = &CanGoOn;
  village.EnterAfterNode = [](DecoNode& built) { return FirstChapter::Instance().EnterAfterRepair(&built); };
  village.AddPage = &ChapterPage::AddTo;
  village.LeaveFor = &LeaveForRepair;
}

void RegisterWindows() {
  UIWindows::Register<UIUIMiniGameLoadingController>();
  UIWindows::Register<UIChapterFinish>();
  auto& samples = WindowSamples::Instance();
  samples.Add(UINameConst::UIChapterFinish, [] { UIChapterFinish::Open(1); });
  for (const auto mode : {GameMode::DecoAndMerge, GameMode::MiniAndMerge})
    samples.Add(UINameConst::UIPopupTask, [mode] {
      // The mode is changed only while the window opens, so that the sample shows the page of
      // either mode, and the player's own mode is put back straight after.
      const auto before = Modes().GetGameMode();
      Modes().SetGameMode(mode);
      UIManager::Instance().OpenWindow(UINameConst::UIPopupTask, {true});
      Modes().SetGameMode(before);
    });
}

// --- The debug panel ---

// What of the active chapter is bought, played and told.
enum Progress { Nothing, Everything };

// Nothing leaves the lists empty and so wipes the chapter, and Everything fills them from its row.
void SetProgress(Progress progress) {
  auto* chapter = Plot().GetActiveChapter();
  if (!chapter) return;
  auto& record = *Plot().GetPlotChapterStorage(chapter->ChapterId);
  const bool isComplete = progress == Everything;
  std::vector<int> nodes, plots;
  if (isComplete) {
    nodes = chapter->DecoNodeIds;
    plots = {chapter->PlotGroupId1, chapter->PlotGroupId2};
    // A group of 0 or less is no story: groups 12 and 0 leave only 12.
    std::erase_if(plots, [](int group) { return group <= 0; });
  }
  for (auto* list : {&record.finishNodes, &record.paidNodes, &record.rewardNodes}) *list = nodes;
  record.finishPlot = plots;
  // False in both cases. A chapter finished this way still owes its reward, which is paid when a
  // chapter is next opened or entered.
  record.rewardClaimed = false;
  record.isFinished = isComplete;
  record.finishAnimationPlayed = isComplete;
}

// The loaded scene shows the save as it was.
void ChangeSave(const Callback<void()>& change) {
  Plot().LeavePlotScene([change] {
    // Leaving keeps the scene loaded, and with it the old record, so it has to go before the
    // change. When no chapter is entered, all this happens at once.
    Plot().Unload();
    change();
  });
}

void UnlockToChapter(int target) {
  // A target beyond the number of chapters is ignored.
  if (Plot().GetChapterCount() < target) return;
  auto& progress = StorageManager::Instance().GetStorage<StorageMiniGameVersion>();
  for (auto& [id, chapter] : progress.chapters) {
    chapter->levelsDic.Clear();
    // With target 3, the chapters with ids 1 to 3 become claimed and told, and 4 becomes neither.
    // The levels are cleared in all of them.
    chapter->claimed = target >= chapter->id;
    chapter->storyPlayed = target >= chapter->id;
  }
  progress.currentChapter = target;
}

void AddDebugRows() {
  const DebugRows::Category page{"MiniGame"};
  constexpr auto kOpen = "OpenMiniGame";
  page.Value<bool>(  // are the mini games on?
      "IsOpenMiniGame", "是否开启小游戏", [=] { return Preferences::GetText(kOpen, "true") == "true"; },
      [=](bool isOpen) { Preferences::SetText(kOpen, isOpen ? "true" : "false"); });
  const auto setMode = [](GameMode mode) {
    ChangeSave([mode] {
      Modes().SetGameMode(mode);
      // After the mode is set, because Init asks whether the save has chapters.
      Plot().Init();
    });
  };
  page.Value<GameMode>(
      "GetGameMode", "游戏模式", [] { return Modes().GetGameMode(); }, setMode);  // game mode
  page.Value<CurrentGameMode>(                                                    // current game mode
      "GetCurrentGameMode", "当前游戏模式", [] { return Modes().GetCurrenGameMode(); },
      [](CurrentGameMode mode) { Modes().SetCurrentGameMode(mode); });
  // Finish the current chapter; clear it; clear them all.
  page.Command("FinishCurrentASMRLevel", "完成当前关卡", [] { ChangeSave([] { SetProgress(Everything); }); });
  page.Command("ClearCurrentASMRLevel", "清除当前关卡", [] { ChangeSave([] { SetProgress(Nothing); }); });
  page.Command("MiniGame_Clear", "清档", [] { ChangeSave([] { Plot().GmClear(); }); });
  // Unlock up to the chapter with this id.
  const auto target = std::make_shared<int>(1);
  // Shares `target` with the row below, where the id is typed in. It is 1 until then.
  page.Command("MiniGame_UnlockToChapter", "解锁到指定章节ID", [target] { UnlockToChapter(*target); });
  page.Value<int>(
          "LevelIdMiniGame", "指定解锁到关卡ID", [target] { return *target; }, [target](int id) { *target = id; })
      .priority = 1;
}

}  // namespace

// Meant to run once, as a second call would add the `+=` handlers again.
void RegisterChapters() {
  JoinScenes();
  JoinHome();
  RegisterWindows();
  AddDebugRows();
}
