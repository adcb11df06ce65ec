/*
 * Runs an arrival at home as coroutines that await one another. BackHome first takes the pending
 * operation out of BackHomeControl; a real one is carried out and ends the arrival, otherwise
 * guidance is tried and then the popups. CheckMainGuide asks its sources in a fixed order and
 * stops at the first that starts something, so two pieces of guidance don't begin in one call. The
 * scene may change while a coroutine waits, which is why being at home is tested anew before the
 * guide and before the popups.
 */
#include "start/BackHomeLogic.h"

#include "app/BackHomeControl.h"
#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "decoration/DecoManager.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/level/ExperenceModel.h"
#include "engine/scene/Input.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"
#include "ui/popups/AutoPopUIManager.h"

namespace {

using Position = GuideTriggerPosition;

constexpr int kGateNode = 101099;  // the first area's last point; a movie leads to it, and one follows it

bool IsAtHome() { return SceneFsm::Instance().IsInSceneHome(); }
Task<> Popups(AutoType type) { return AutoPopUIManager::Instance().AutoPopUILogic(type); }

// After the window of a new level. Touches are off, or the popup that follows would open over what the player began.
Task<> LetGiftsFly() {
  constexpr double kFlightSeconds = 1.7;
  const InputBlock block;
  co_await Seconds(kFlightSeconds);
}

// After the windows of any level that the player has brought along.
Task<> PopupsAtHome(AutoType type) {
  if (CurrencyGroupManager::IsGainingLevel()) {
    co_await CurrencyGroupManager::Instance().GainLevels();
    co_await LetGiftsFly();
  }
  if (IsAtHome()) co_await Popups(type);
}

// True when something was started. Past the first chapter, a finished EnterHome guide ends the
// matter before either trigger is tried. Otherwise the story trigger goes first, and the player's
// level serves as trigger parameter only with checkLevel.
bool GuideArrival(bool checkLevel) {
  if (SceneHooks::Instance().plot.GuideFirstChapter()) return true;
  if (Tutorial().isFinished(Position::EnterHome)) return false;
  if (IsStoryFinished(StoryTrigger::Asmr, "1") && Tutorial().Trigger(Position::EnterHome)) return true;
  return checkLevel && Tutorial().Trigger(Position::EnterHome, std::to_string(ExperenceModel::Instance().GetLevel()));
}

bool GuideToBubble() {
  auto* world = DecoManager::Instance().CurrentWorld();
  if (!world || Tutorial().isFinished(Position::TouchBubble)) return false;
  // A node is tried under its own id and then under its CostId, so a guide may be keyed by either.
  // Nodes that the player can't afford trigger nothing.
  for (auto& [area, nodes] : world->GetUnlockAndNotOwnedNodes())
    for (auto* node : nodes)
      for (const int param : {node->Id(), static_cast<int>(node->Config().CostId)})
        if (node->CanAfford() && Tutorial().Trigger(Position::TouchBubble, std::to_string(param))) return true;
  return false;
}

bool ShowGateMovie() {
  auto* gate = DecoManager::Instance().FindNode(kGateNode);
  // The movie of 101017 is tried only while the gate is unlocked but unfinished; a missing gate
  // counts as not next. The gate's own movie is tried otherwise, and also when the first one
  // doesn't start.
  const bool isNext = gate && gate->GetStatus() != DecoNode::Lock && !gate->IsFinish();
  return (isNext && TriggerMovie(StoryMovieTrigger::FinishNode, "101017")) ||
         TriggerMovie(StoryMovieTrigger::FinishNode, std::to_string(kGateNode));
}

Task<> Carry(DecoOperationType operation, Args what) {
  const InputBlock block;
  co_await Seconds(0.1);
  DecoManager::Instance().Carry(operation, what);
  if (operation != DecoOperationType::Install) co_await Seconds(1);  // that one looks after the touches itself
}

}  // namespace

Task<> BackHomeLogic::EnterHome() {
  co_await SceneHooks::Instance().popups.Announcement();
  co_await GuideLogic(true);
  co_await PopupsAtHome(AutoType::Login);
  BackHomeControl::Instance().isFristPopUI = true;
}

Task<> BackHomeLogic::BackHome() {
  // Taken out, not just read, so that the same operation isn't carried out again at the next
  // arrival.
  const auto operation = std::exchange(BackHomeControl::Instance().opType, DecoOperationType::None);
  const auto what = std::exchange(BackHomeControl::Instance().doit, {});
  if (operation != DecoOperationType::None && operation != DecoOperationType::MiniGame) {
    co_await Carry(operation, what);
    co_return;
  }
  {
    // The scope ends this block before the popups are awaited; otherwise touches would stay off
    // for as long as they are open.
    const InputBlock block;
    co_await Seconds(0.3);
    co_await GuideLogic(false);
  }
  co_await PopupsAtHome(AutoType::BackHome);
}

Task<> BackHomeLogic::EnterGamePopUIViewLogic() { return Popups(AutoType::EnterGame); }

Task<> BackHomeLogic::LevelUpPopUIViewLogic() {
  co_await LetGiftsFly();
  co_await Popups(AutoType::LevelUp);
}

Task<> BackHomeLogic::GuideLogic(bool isEnterHome) {
  if (!IsAtHome()) co_return;
  if (!CheckMainGuide(isEnterHome, true)) {
    EventDispatcher::Instance().DispatchEvent(EventEnum::BackHomeStep, {"guide"});
    co_return;
  }
  UIManager::Instance().CloseWindow(UINameConst::UIPopupUnlockRoom, true);
  co_await Seconds(0.3);
}

bool BackHomeLogic::CheckMainGuide(bool isEnterHome, bool checkLevel) {
  if (SceneHooks::Instance().plot.InPlotScene()) return false;
  if (GuideArrival(checkLevel) || GuideToBubble() || ShowGateMovie()) return true;
  // The game was closed in a step of the tutorial that goes on at the board.
  if (!isEnterHome || !StorageManager::Instance().GetStorage<StorageHome>().isBackGame) return false;
  SceneFsm::Instance().TransitionGame();
  return true;
}
