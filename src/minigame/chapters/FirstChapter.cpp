#include "minigame/chapters/FirstChapter.h"

#include "decoration/DecoNode.h"
#include "decoration/DecorationHooks.h"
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
int ChapterId() { return Plot().GetActiveChapter()->ChapterId; }

// Whoever has closed the game in a node that is paid goes on there.
Task<> ResumePaidNode() {
  co_await Plot().Scene()->UntilReady();
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::MINIGAME_AUTO_CLICK_ENTER);
}

Task<> LeadToBoard() {
  StoryMovieSubSystem::Instance().FinishedMovie(kArrivalMovie);
  co_await PlayMovie(StoryMovieTrigger::FirstEnterGame02);
  co_await PlayStory(StoryTrigger::Asmr, std::string(kHomecomingStory));
  PlotSys::ShowHomeBars();
  Tutorial().Trigger(GuideTriggerPosition::EnterHome);
}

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
  Guide();
}

bool FirstChapter::Guide() {
  if (!IsPlayed()) return false;
  if (Plot().InPlotScene() || homecoming_.Running()) return true;
  if (IsStoryFinished(StoryTrigger::Asmr, std::string(kHomecomingStory))) return false;
  if (KeepsPlayer() && EnterFromVillage())
    Plot().Run(ResumePaidNode());
  else
    ComeHome();
  return true;
}

Task<bool> FirstChapter::EnterAfterRepair(Ref<DecoNode> built) {
  constexpr double kGiftSeconds = 1.8;  // the first level's gifts are on their way to the currency bar
  if (!IsPlayed() || built->Id() != kLetterbox) co_return false;
  if (Plot().GetPlotChapterStorage(ChapterId())->finishNodes.Contains(kBenchNode)) co_return false;
  co_await Seconds(kGiftSeconds);
  if (!EnterFromVillage()) co_return false;
  Plot().SelectDecNode = built;
  co_return true;
}

// --- What the chapter's scene asks ---

bool FirstChapter::KeepsPlayer() const {
  return IsPlayed() && Plot().GetChapterFinishNodeCount(ChapterId()) < kNodesBeforeTheBoard && Plot().CanGoOn();
}

bool FirstChapter::MayQuitGames() const { return !IsPlayed() || Tutorial().isFinished(kGuideMayQuit); }

Task<> FirstChapter::TellOfPurchase(const ChapterNode* node) {
  const bool isFromVillage = GameModeManager::Instance().GetCurrenGameMode() == CurrentGameMode::Deco;
  if (isFromVillage && node->Id == kBenchNode)
    co_await PlayStory(StoryTrigger::BuyNodeSuccess, std::string(kBenchStory));
}

bool FirstChapter::LeadsHomeAfter(int place) {
  if (place == kNodesBeforeTheBoard) {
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
  events.DispatchEventImmediately(EventEnum::MINIGAME_CHANGE_CUR_NODE_TYPE, {true});
  return true;
}

void FirstChapter::ComeHome() { homecoming_ = Plot().Run(LeadToBoard()); }
