/*
 * Decides from finished guides, stories and the chapter's record which stretch of the introduction
 * is due, and starts the task that plays it. ResumeIntroduction asks DueStretch, while
 * EnterAfterRepair and LeadsHomeAfter answer a repaired letterbox and a finished node. The ways
 * onto the stage all pass through EnterFromVillage, and the way to the board through LeadToBoard.
 * The only member is the handle onTheWay_, which keeps a second start away while a task is still
 * waiting or playing.
 */
#include "minigame/chapters/FirstChapter.h"

#include "app/SceneFsm.h"
#include "decoration/DecoManager.h"
#include "decoration/DecorationHooks.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "engine/scene/Input.h"
#include "framework/events/EventDispatcher.h"
#include "minigame/chapters/ChapterIds.h"
#include "minigame/chapters/GameModeManager.h"
#include "minigame/chapters/PlotScene.h"
#include "story/NpcManager.h"
#include "story/StoryMovieSubSystem.h"
#include "ui/guide/Guide.h"

using namespace ChapterIds;

namespace {

auto& Plot() { return PlotSys::Instance(); }

bool IsPlayed() { return GameModeManager::Instance().HasChapters() && Plot().IsFirstChapter(); }
// Dereferences the active chapter without a test, so DueStretch, EnterAfterRepair and KeepsPlayer
// reach it only after IsPlayed has held.
int ChapterId() { return Plot().GetActiveChapter()->ChapterId; }

// --- The stretches of the introduction, as the save tells them apart ---

enum class Stretch { None, BeforeTheBoard, AfterTheLetterbox, AfterTheBench };

// Either mark is enough: LeadToBoard plays the story before it triggers the guide, so a game
// closed between the two counts as home already.
bool HasComeHome() {
  return Tutorial().isFinished(GuideTriggerPosition::EnterHome) ||
         IsStoryFinished(StoryTrigger::Asmr, std::string(kHomecomingStory));
}

// The count has to match exactly, so the call ends once one node more is finished. A paid bench
// node is taken up again whatever the guide says; an unpaid one needs the guide still open and
// CanGoOn.
bool IsCalledAgain(const StoragePlotChapter& record) {
  auto* letterbox = DecoManager::Instance().FindNode(kLetterbox);
  if (!letterbox || !letterbox->IsFinish() || record.finishNodes.size() != kNodesBeforeTheBoard) return false;
  return record.paidNodes.Contains(kBenchNode) || (!Tutorial().isFinished(kGuideSecondCall) && Plot().CanGoOn());
}

// The homecoming is asked first, so a newcomer without a chapter record gets BeforeTheBoard and
// not None.
Stretch DueStretch() {
  if (!HasComeHome()) return Stretch::BeforeTheBoard;
  const auto record = Plot().GetChapterStorageInfo(ChapterId());
  if (!record) return Stretch::None;
  if (IsCalledAgain(*record)) return Stretch::AfterTheLetterbox;
  const bool isBackFromBench = record->finishNodes.Contains(kBenchNode) && Tutorial().isFinished(kGuideSecondCall) &&
                               !Tutorial().isFinished(kGuideWayBack);
  return isBackFromBench ? Stretch::AfterTheBench : Stretch::None;
}

// Whoever has closed the game in a node that is paid goes on there.
Task<> ResumePaidNode() {
  // The event goes out at once, and a NodeUIItem hears it only after AfterBind has registered it;
  // hence the wait. OnAutoEnter ignores it for an unpaid node.
  co_await Plot().Scene()->UntilReady();
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::MINIGAME_AUTO_CLICK_ENTER);
}

Task<> LeadToBoard() {
  // Marked before anything plays: if the game is closed during what follows, PlayArrival skips the
  // first movie and goes on through ResumeIntroduction.
  StoryMovieSubSystem::Instance().FinishedMovie(kArrivalMovie);
  co_await PlayMovie(StoryMovieTrigger::FirstEnterGame02);
  co_await PlayStory(StoryTrigger::Asmr, std::string(kHomecomingStory));
  PlotSys::ShowHomeBars();
  Tutorial().Trigger(GuideTriggerPosition::EnterHome);
}

// Brings back the Majordomo, whom EnterFromVillage has hidden, before the main guide is checked.
Task<> EndIntroduction() {
  StoryMovieSubSystem::Instance().ReleaseOtherNpc();
  NpcManager::Instance().SetNpcStatus(NpcType::Majordomo, true);
  co_await RealSeconds(0.5);
  DecorationHooks::Instance().home.CheckMainGuide(-1);
}

}  // namespace

Task<> FirstChapter::PlayArrival() {
  if (Tutorial().isFinished(GuideTriggerPosition::EnterHome)) co_return;
  if (!IsMovieFinished(kArrivalMovie)) {
    NpcManager::Instance().SetNpcStatus(NpcType::Majordomo, false);
    co_await PlayMovie(StoryMovieTrigger::FirstEnterGame);
    NpcManager::Instance().SetNpcStatus(NpcType::StreetCar, false);
  }
  if (!HasComeHome()) ResumeIntroduction();  // later stretches wait until all that was missed is told
}

bool FirstChapter::ResumeIntroduction() {
  if (!IsPlayed()) return false;
  // Answers true without starting anything, since a second task would play over the first and
  // replace its handle.
  if (Plot().InPlotScene() || onTheWay_.Running()) return true;
  switch (DueStretch()) {
    case Stretch::None: return false;
    case Stretch::BeforeTheBoard:
      // A stage that can't be entered leads home as well, so this stretch ends either on the stage
      // or on the way to the board.
      if (KeepsPlayer() && EnterFromVillage())
        Plot().Run(ResumePaidNode());
      else
        ComeHome();
      break;
    // The handle covers the wait in CallAgain, while the village is still on show.
    case Stretch::AfterTheLetterbox: onTheWay_ = Plot().Run(ResumeSecondCall()); break;
    case Stretch::AfterTheBench: Tutorial().ForceFinished(kGuideWayBack); break;  // the next step follows it
  }
  return true;
}

Task<bool> FirstChapter::EnterAfterRepair(Ref<DecoNode> built) {
  if (!IsPlayed() || built->Id() != kLetterbox) co_return false;
  if (Plot().GetPlotChapterStorage(ChapterId())->finishNodes.Contains(kBenchNode)) co_return false;
  const bool hasEntered = co_await CallAgain();
  // Set only after a successful entry, so a refused one leaves the earlier selection as it was.
  if (hasEntered) Plot().SelectDecNode = built;
  co_return hasEntered;
}

// --- What the chapter's scene asks ---

bool FirstChapter::KeepsPlayer() const {
  return IsPlayed() && Plot().GetChapterFinishNodeCount(ChapterId()) < kNodesBeforeTheBoard && Plot().CanGoOn();
}

// The guide holds back only a player who is in the first chapter.
bool FirstChapter::MayQuitGames() const { return !IsPlayed() || Tutorial().isFinished(kGuideMayQuit); }

Task<> FirstChapter::TellOfPurchase(const ChapterNode* node) {
  const bool isFromVillage = GameModeManager::Instance().GetCurrenGameMode() == CurrentGameMode::Deco;
  if (isFromVillage && node->Id == kBenchNode)
    co_await PlayStory(StoryTrigger::BuyNodeSuccess, std::string(kBenchStory));
}

// Places are compared for equality, so the trip home starts right after one of these two nodes;
// after others the answer is false and the caller goes on.
bool FirstChapter::LeadsHomeAfter(int place) {
  if (place == kNodesBeforeTheBoard) {
    // ComeHome fills onTheWay_, so ResumeIntroduction sees the trip as running. The bars return
    // later, through ShowHomeBars in LeadToBoard.
    Plot().LeavePlotScene([this] { ComeHome(); }, PlotSys::Bare);
    return true;
  }
  if (place != kNodesOfTheIntroduction) return false;
  StoryMovieSubSystem::Instance().FinishedMovie(kSecondHomecomingMovie);
  Plot().LeavePlotScene([] { Plot().Run(EndIntroduction()); });
  return true;
}

// The stage stays hidden, and its next node is offered over the village.
bool FirstChapter::EnterFromVillage() {
  if (!Plot().EnterPlotScene(Plot().GetActiveChapter())) return false;
  NpcManager::Instance().SetNpcStatus(NpcType::Majordomo, false);  // Milly stands in his place
  auto& events = EventDispatcher::Instance();
  const bool isAtOnce = KeepsPlayer();  // a newcomer isn't to see the bars of home yet
  events.DispatchEventImmediately(EventEnum::MINIGAME_SETSHOWSTATUS, {true, isAtOnce});
  // Makes the offered NodeUIItem change from its ticket to the "NodeMap" form, if its template has
  // one.
  events.DispatchEventImmediately(EventEnum::MINIGAME_CHANGE_CUR_NODE_TYPE, {true});
  return true;
}

void FirstChapter::ComeHome() { onTheWay_ = Plot().Run(LeadToBoard()); }

// The gifts of the first level land before Milly takes the currency bar away. Meanwhile no finger is to spend the coins
// that she asks for.
Task<bool> FirstChapter::CallAgain() {
  constexpr double kGiftSeconds = 1.8;
  while (CurrencyGroupManager::IsGainingLevel()) co_await NextFrame();
  // Lives until the task ends, so it covers both the wait and the entry; input stays open during
  // the level gain above.
  const InputBlock block;
  co_await Seconds(kGiftSeconds);
  // The player may have left home during the waits, so the scene is asked only now.
  co_return SceneFsm::Instance().IsInSceneHome() && EnterFromVillage();
}

Task<> FirstChapter::ResumeSecondCall() {
  const bool hasEntered = co_await CallAgain();
  if (hasEntered) co_await ResumePaidNode();
}
