/*
 * Puts the plot's chapters into a given state and plays them with a finger. Settle writes the
 * stored records directly, as if the first nodes had been done; Act makes one attempt at a deed
 * per call. It looks at what is in front: a hand game, then a closing window, then the next node,
 * and otherwise a question or the way back.
 */
#include "testing/ChapterPlayer.h"

#include "engine/core/Random.h"
#include "engine/scene/Engine.h"
#include "minigame/chapters/GameModeManager.h"
#include "minigame/chapters/PlotScene.h"
#include "minigame/handgames/HandGames.h"
#include "testing/HandGamePlayer.h"
#include "ui/UIManager.h"

namespace {

// The first of them that a finger can reach.
void PressOneOf(const std::vector<std::string>& paths) {
  // The order of the paths is their priority; when none can be reached, nothing is pressed.
  const auto controls = Engine::Find("UINode");
  for (auto& path : paths)
    if (const auto node = controls->Find(path); node && Pointer::Reaches(node.get())) return Pointer::Press(node);
}

}  // namespace

void ChapterPlayer::Settle(int finishedNodes) {
  auto& plot = PlotSys::Instance();
  GameModeManager::Instance().SetGameMode(GameMode::MiniAndMerge);
  plot.Init();
  for (int index = 0; index < plot.GetChapterCount() && finishedNodes > 0; ++index) {
    auto& chapter = *plot.GetChapterInfoFromIndex(index);
    auto& record = *plot.GetPlotChapterStorage(chapter.ChapterId);
    // With chapters of 5 and 4 nodes, a finishedNodes of 7 fills the first and leaves 2 for the
    // second.
    const int finished = std::min(finishedNodes, static_cast<int>(chapter.DecoNodeIds.size()));
    const std::vector<int> nodes(chapter.DecoNodeIds.begin(), chapter.DecoNodeIds.begin() + finished);
    // The three lists get the same nodes, so that none is paid for but unfinished or unrewarded.
    for (auto* list : {&record.paidNodes, &record.finishNodes, &record.rewardNodes}) *list = nodes;
    record.finishPlot.Add(chapter.PlotGroupId1);
    record.hasShowHelp = true;
    record.isFinished = nodes.size() == chapter.DecoNodeIds.size();
    record.rewardClaimed = record.isFinished();
    finishedNodes -= finished;
  }
}

bool ChapterPlayer::Act() {
  auto& plot = PlotSys::Instance();
  // False tells the caller that no plot scene is open and nothing was done.
  if (!plot.InPlotScene()) return false;
  const auto shows = [](std::string_view window) { return UIManager::Instance().GetOpenedWindowByPath(window); };
  if (HandGames::IsPlaying()) {
    HandGamePlayer::Act();
  } else if (shows(UINameConst::UIChapterFinish) || shows(UINameConst::UIPopupReward)) {
    Pointer::Press(Vec2{20, 20});
  } else if (auto* next = plot.Scene()->Context().NodeInPlay(); next && plot.CanGoOn() && !plot.IsInNode()) {
    const auto ticket = Format("IndicatorNode/Node{0}", {next->Id});
    PressOneOf({"UIASMRPlot/Mask", "SafeArea/HelpButton", ticket + "/NodeMap/Root", ticket + "/UpGroup"});
  } else {
    // The answer is a guess. If that option is out of reach, trying again comes next, and going
    // back is the last resort.
    const auto option = Format("SafeArea/Selection/Question/SelectGroup/Option{0}", {Random::Range(1, 4)});
    PressOneOf({"UIASMRPlot/Mask", "SafeArea/HelpButton", option, "SafeArea/Selection/TryAgainGroup/TryAgainButton",
                "SafeArea/BackButton"});
  }
  return true;
}
