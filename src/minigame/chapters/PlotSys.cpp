/*
 * Works out from the save how far the player has come, and moves the one loaded scene between
 * shown, entered and left. The active chapter isn't stored: it is the last in the order that has a
 * record, so making a record moves the player on. A reward that is owed comes before a chapter is
 * opened or entered, and the list of chapters then opens instead. `state_` goes from Outside to
 * Entered once a scene is loaded, to Leaving while the scene takes its farewell, and back to
 * Outside when the mode has switched.
 */
#include "minigame/chapters/PlotSys.h"

#include "app/BackHomeControl.h"
#include "app/SceneFsm.h"
#include "config/tables/MiniGameConfigManager.h"
#include "decoration/DecoManager.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/rewards/CommonRewardManager.h"
#include "engine/scene/Input.h"
#include "framework/events/EventBus.h"
#include "minigame/MiniGameEvents.h"
#include "minigame/chapters/ChapterIds.h"
#include "minigame/chapters/GameModeManager.h"
#include "minigame/chapters/PlotScene.h"
#include "minigame/handgames/HandGames.h"
#include "sdk/save/StorageManager.h"
#include "story/CGVideoManager.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

// Picks the row of the order table and the price column alike. A new version needs a row in
// ChapterOrderList and a case in GetNeedColver, or the first row and NeedClover apply.
constexpr int kOrderVersion = 3;

auto& Tables() { return MiniGameConfigManager::Instance(); }
auto& Modes() { return GameModeManager::Instance(); }
auto& Events() { return EventDispatcher::Instance(); }
StoragePlot& Record() { return StorageManager::Instance().GetStorage<StoragePlot>(); }

bool IsHeadingForBoard() { return SceneFsm::Instance().GetHeadingSceneType() == StatusType::Game; }
void OpenChapterList() { UIManager::Instance().OpenWindow(UINameConst::UIPopupTask, {true}); }

}  // namespace

void PlotSys::Init() {
  // Also for a save without chapters, so that no scene or task of the save before lives on.
  Unload();
  if (!Modes().HasChapters()) return;
  // Written before IsFirstChapter asks, since Order looks its row up by this version.
  Record().chapterOrderVersion = kOrderVersion;
  // Makes the first chapter's record if there is none yet, so from here on that chapter counts as
  // entered.
  if (IsFirstChapter()) GetPlotChapterStorage(GetActiveChapter()->ChapterId)->hasShowHelp = true;
  Tutorial().ForceFinished(ChapterIds::kGuideWithoutChapters);
}

// --- Chapters ---

int PlotSys::GetChapterCount() const { return static_cast<int>(Order().size()); }

int PlotSys::GetChapterIndex(int chapterId) const {
  const auto found = std::ranges::find(Order(), chapterId);
  return found == Order().end() ? -1 : static_cast<int>(found - Order().begin());
}

const PlotSys::Chapter* PlotSys::GetChapterInfoFromIndex(int index) const {
  return index >= 0 && index < GetChapterCount() ? GetChapter(Order()[static_cast<std::size_t>(index)]) : nullptr;
}

const PlotSys::Chapter* PlotSys::GetChapter(int chapterId) const {
  return Tables().ChapterList.First([&](auto& row) { return row.ChapterId == chapterId; });
}

// Searches from the end for a chapter with a record. With the order 1, 2, 3 and records for 1 and
// 2 it passes 3 and returns 2. The loop stops short of index 0, because the first chapter is the
// answer with or without a record. None when the order is empty or its first id has no row.
const PlotSys::Chapter* PlotSys::GetActiveChapter() const {
  for (int index = GetChapterCount() - 1; index > 0; --index)
    if (auto* chapter = GetChapterInfoFromIndex(index); chapter && GetChapterStorageInfo(chapter->ChapterId))
      return chapter;
  return GetChapterInfoFromIndex(0);
}

bool PlotSys::IsFirstChapter() const {
  auto* active = GetActiveChapter();
  return active && GetChapterIndex(active->ChapterId) == 0;
}

// With three chapters and the active one at index 1, this gives 1 while it is unfinished or its
// reward is owed, and 2 once that is claimed. At index 2 with the reward claimed it gives -1, as
// it does when there is no active chapter.
int PlotSys::GetCanPlayChapterIndex() const {
  auto* active = GetActiveChapter();
  if (!active) return -1;
  const int index = GetChapterIndex(active->ChapterId);
  const auto record = GetChapterStorageInfo(active->ChapterId);
  if (!record || !record->isFinished || !record->rewardClaimed) return index;
  return index + 1 < GetChapterCount() ? index + 1 : -1;
}

// The first test is needed because after the last chapter the playable one is none, which would
// differ from the active one too.
bool PlotSys::HasNewChapter() const { return !IsMiniGameAllFinish() && GetPlayableChapter() != GetActiveChapter(); }

// --- The save ---

std::shared_ptr<StoragePlotChapter> PlotSys::GetChapterStorageInfo(int chapterId) const {
  return Record().plotStorage.Get(chapterId);
}

std::shared_ptr<StoragePlotChapter> PlotSys::GetPlotChapterStorage(int chapterId) {
  return Record().plotStorage.GetOrAdd(chapterId);
}

int PlotSys::GetChapterFinishNodeCount(int chapterId) const {
  const auto record = GetChapterStorageInfo(chapterId);
  return record ? static_cast<int>(record->finishNodes.size()) : 0;
}

void PlotSys::GmClear() {
  ClearStorage(Record());
  // Brings back what the clearing took away: the order version and the first chapter's record.
  Init();
}

// --- Nodes and rewards ---

const ChapterNode* PlotSys::GetNodeInfo(int nodeId) const {
  auto* node = Tables().NodeList.Find(nodeId);
  if (!node) Log::Error("The chapters have no node {0}", nodeId);
  return node;
}

int PlotSys::GetNeedColver(const ChapterNode& node) const {
  switch (Record().chapterOrderVersion) {
    case 3: return node.NeedCloverV3;
    case 2: return node.NeedCloverV2;
    default: return node.NeedClover;
  }
}

int PlotSys::GetCostItemCount() const { return UserData::Instance().GetRes(kCostItem); }

bool PlotSys::IsOffered(const ChapterNode& node, const StoragePlotChapter& record) {
  const auto isFinished = [&](int nodeId) { return record.finishNodes.Contains(nodeId); };
  // A node without conditions is offered at once, since all_of holds for an empty list.
  return !isFinished(node.Id) && std::ranges::all_of(node.Conditions, isFinished);
}

// Only the first unfinished node counts. If it costs 5 and the player has 3 coins the answer is
// no, even if a later node costs 2. Ids without a row are passed over.
bool PlotSys::CanGoOn() const {
  auto* chapter = GetPlayableChapter();
  if (!chapter) return false;
  auto record = GetChapterStorageInfo(chapter->ChapterId);
  // An empty record serves for a chapter that hasn't been entered. GetPlotChapterStorage would
  // make it the active chapter, merely because a red point asked.
  if (!record) record = std::make_shared<StoragePlotChapter>();
  for (int nodeId : chapter->DecoNodeIds) {
    auto* node = Tables().NodeList.Find(nodeId);
    if (!node || record->finishNodes.Contains(nodeId)) continue;
    return IsOffered(*node, *record) && (record->paidNodes.Contains(nodeId) || CanAfford(*node));
  }
  // No node is left, and the chapter is still the playable one, so its end or its reward is
  // waiting.
  return true;
}

bool PlotSys::BuyNode(const ChapterNode& node, StoragePlotChapter& record) {
  // Tested before the reward is added, so coins that the node itself grants can't help to pay for
  // it. With 4 coins, a price of 5 and a reward of 3 coins the answer is no.
  if (!CanAfford(node)) return false;
  record.paidNodes.Add(node.Id);
  auto& wallet = UserData::Instance();
  if (node.RewardId > 0 && node.RewardCount > 0)
    wallet.AddRes(node.RewardId, node.RewardCount, ItemChangeReason::MinigameGet);
  wallet.ConsumeRes(kCostItem, GetNeedColver(node), ItemChangeReason::MinigameGet);
  return true;
}

bool PlotSys::CheckAndClaimChapterReward(Callback<void()> shown) {
  auto* chapter = GetActiveChapter();
  const auto record = chapter ? GetChapterStorageInfo(chapter->ChapterId) : nullptr;
  if (!record || !record->isFinished || record->rewardClaimed) return false;
  std::vector<ResData> rewards;
  // Ids and counts are paired by place, and the surplus of the longer list is ignored. Ids 7, 8, 9
  // with counts 5, 0 give only five of 7.
  for (std::size_t i = 0; i < std::min(chapter->RewardId.size(), chapter->RewardCnt.size()); ++i)
    if (chapter->RewardCnt[i] > 0) rewards.push_back({chapter->RewardId[i], chapter->RewardCnt[i]});
  // Set before anything is shown, so a second call while the popup is open finds nothing owed and
  // returns false.
  record->rewardClaimed = true;
  UserData::Instance().AddRes(rewards, ItemChangeReason::MinigameGet);
  Run(ShowChapterReward(std::move(rewards), std::move(shown)));
  return true;
}

// Shows only: the caller has added the rewards to the wallet already. An empty list ends it at
// once, without a popup or levels.
Task<> PlotSys::ShowPaidRewards(std::vector<ResData> rewards) {
  if (rewards.empty()) co_return;
  const Signal closed;
  CommonRewardManager::Instance().PopReward({.rewards = std::move(rewards), .closed = [closed] { closed.Complete(); }});
  Events().DispatchEvent(EventEnum::UserDataUpdate);  // the bar holds back what the popup shows
  if (state_ == Entered) scene_->MakeRoomForCurrencyBar(true);
  co_await closed;
  co_await CurrencyGroupManager::Instance().GainLevels();
  // The state is asked again, since the chapter may have been left while the popup was open.
  if (state_ == Entered) scene_->MakeRoomForCurrencyBar(false);
}

void PlotSys::ShowNextChapter() {
  // Set before the list opens, because its cells look at it when they are filled.
  JustFinishLastChapter = true;
  OpenChapterList();
}

// An unknown version gets the first row. The empty list is static because a reference to it is
// returned.
const std::vector<int>& PlotSys::Order() const {
  static const std::vector<int> none;
  auto& orders = Tables().ChapterOrderList;
  if (auto* row = orders.Find(Record().chapterOrderVersion)) return row->ChapterIdOrder;
  if (orders.empty()) return none;
  return orders[0].ChapterIdOrder;
}

Task<> PlotSys::ShowChapterReward(std::vector<ResData> rewards, Callback<void()> shown) {
  co_await ShowPaidRewards(std::move(rewards));
  EventBus::Send(EventRefreshMiniGameEntrance{});
  shown();
}

// --- The scene ---

void PlotSys::OpenChapter(const Chapter& chapter) {
  if (CheckAndClaimChapterReward({this, &PlotSys::ShowNextChapter})) return;
  // Chapters are compared by address, here and in LoadPlotScene, and the pointer is kept until the
  // mode has switched. Callers therefore pass the table's own row, not a copy.
  if (state_ == Entered && scene_->Context().chapter == &chapter) return;
  if (!PlotScene::Exists(chapter)) return Log::Error("Chapter {0} has no scene", chapter.ChapterId);
  // Not before the scene is known to exist, since the record makes this the active chapter and
  // stays in the save.
  GetPlotChapterStorage(chapter.ChapterId);
  Modes().SetCurrentGameMode(CurrentGameMode::MiniGame);
  const bool isOnBoard = IsHeadingForBoard();  // which is as good as a curtain
  Run(Modes().RefreshGameStatus(!isOnBoard, {this, [this, row = &chapter] { EnterShown(row); }}));
  if (isOnBoard) SceneFsm::Instance().BackHome({DecoOperationType::MiniGame, chapter.ChapterId});
}

bool PlotSys::EnterPlotScene(const Chapter* chapter) {
  if (CheckAndClaimChapterReward({this, &PlotSys::ShowNextChapter})) return false;
  // Without a chapter named, a player whose active chapter is finished and claimed has to choose
  // the next one in the list.
  if (!chapter && HasNewChapter()) {
    OpenChapterList();
    return false;
  }
  if (!chapter) chapter = GetActiveChapter();
  if (!chapter || !LoadPlotScene(*chapter)) return false;
  state_ = Entered;
  scene_->OnEnterPlotScene();
  Events().DispatchEventImmediately(EventEnum::HIDE_NODE_BUY);  // a quick finger may have opened a panel of the village
  Events().DispatchEventImmediately(EventEnum::SHOW_BUILD_BUBBLE, {false});
  return true;
}

void PlotSys::LeavePlotScene(Callback<void()> left, Home home) {
  // A chapter that is being left counts as not entered too: a second call runs its `left` at once
  // and doesn't wait for the first.
  if (state_ != Entered) return left();
  // Set before the task starts, so that a second call can't begin another farewell.
  state_ = Leaving;
  Run(Leave(std::move(left), home));
}

bool PlotSys::IsInNode() const { return scene_ && scene_->IsBlocking(); }

bool PlotSys::ShowByPosition() {
  auto* chapter = GetActiveChapter();
  // Loads the scene without touching `state_`, so a stage can be on the screen while InPlotScene
  // is still false.
  if (!chapter || !LoadPlotScene(*chapter)) return false;
  scene_->ShowByPosition();
  return true;
}

void PlotSys::HideByPosition() {
  if (scene_) scene_->HideByPosition();
}

void PlotSys::Unload() {
  // Before the test for a scene, because a reward popup can be awaited without one.
  StopTasks();
  if (!scene_) return;
  scene_->Remove();
  state_ = Outside;
  Modes().SetCurrentGameMode(CurrentGameMode::Deco);
  DecoManager::Instance().SetParked(false);
}

void PlotSys::ShowHomeBars() {
  Events().DispatchEventImmediately(EventEnum::MINIGAME_SETSHOWSTATUS, {false});
  Events().DispatchEventImmediately(EventEnum::SHOW_BUILD_BUBBLE, {true});
}

Task<> PlotSys::PlayStarCg() {
  if (Record().playStartCG || !HasAsset<NodeTemplate>(ChapterIds::kStartFilm)) co_return;
  const InputBlock block;
  const Signal ended;
  CGVideoManager::Instance().TryStartCG(
      {}, [ended] { ended.Complete(); }, ChapterIds::kStartFilm, false);
  co_await ended;
  // Noted only after the end, so a film that was broken off plays again.
  Record().playStartCG = true;
}

// A hand game takes the place of the scene. The handlers look `scene_` up when the event comes, so
// they reach whichever scene is loaded then.
void PlotSys::Awake() {
  const auto switchScene = [this](bool isOn) {
    if (scene_) scene_->GetNode()->SetActive(isOn);
  };
  EventBus::Register<EventEnterMiniGameLevel>({this, [switchScene] { switchScene(false); }});
  EventBus::Register<EventExitMiniGameLevel>({this, [switchScene] { switchScene(true); }});
}

// Unless it is loaded. The scene of another chapter makes room, and leaves the new one its place on the screen.
bool PlotSys::LoadPlotScene(const Chapter& chapter) {
  if (scene_ && scene_->Context().chapter == &chapter) return true;
  // Made before the old scene is removed: if this fails, the old one stays as it was, and if not,
  // the place on the screen is never empty between the two.
  const auto loaded = PlotScene::Create(chapter);
  if (!loaded) return false;
  if (scene_ && scene_->IsOnShow()) loaded->ShowByPosition();
  if (scene_) scene_->Remove();
  scene_ = loaded;
  return true;
}

void PlotSys::EnterShown(const Chapter* chapter) {
  // The bars change only if the chapter was really entered, not when the list or a reward came
  // instead.
  if (EnterPlotScene(chapter)) Events().DispatchEventImmediately(EventEnum::MINIGAME_SETSHOWSTATUS, {true, true});
}

// A player who sets out for the board meanwhile needs no curtain, and nothing of home but its map.
Task<> PlotSys::Leave(Callback<void()> left, Home home) {
  {
    const InputBlock block;
    co_await scene_->OnLeavePlotScene();
    // Asked after the farewell, during which the player may have set out for the board.
    const bool isHome = !IsHeadingForBoard();
    const bool needsCurtain = isHome && scene_->IsOnShow();
    const Callback<void()> switched(this, [=, this] {
      state_ = Outside;
      // LookAtVillage reads the record through the scene, which may be gone by now.
      if (!isHome || !scene_) return;
      if (home == WithBars) ShowHomeBars();
      LookAtVillage(!needsCurtain);
    });
    Modes().SetCurrentGameMode(CurrentGameMode::Deco);
    co_await Modes().RefreshGameStatus(needsCurtain, switched);
  }
  // Outside the block above, so input is free again, and last, because `left` may call Unload,
  // which stops this task.
  left();
}

void PlotSys::LookAtVillage(bool isSeen) {
  // Behind a curtain nobody sees the camera move, so it gets 0 instead of 1.5.
  if (auto* world = DecoManager::Instance().CurrentWorld()) world->Camera().LookAtSuggestNode(isSeen ? 1.5f : 0);
  if (!IsFirstChapter() || !scene_->Context().record->isFinished) return;
  // Taken out even if it costs no coins, so a repair is pointed at once at most.
  if (const auto repair = std::exchange(SelectDecNode, nullptr); repair && repair->CostsCoins())
    Events().DispatchEvent(EventEnum::FocusOnSuggestNode, {repair});
}
