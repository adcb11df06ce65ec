/*
 * Keeps two scores and lets one follow the other. AddScore raises the total as soon as a banana is
 * used and enters the levels it reaches as owed; SwimTo moves lastScore after it, one stop at a
 * time, and pays the level there. A used banana goes from OnItemUsed through Feed to FillBar,
 * which calls SwimTo once a bar is full. flying_ and landed_ hold back what the tile doesn't show
 * yet, and touch neither score. Whatever is still owed after the end is settled apart from SwimTo,
 * and OnOwedPaid then closes the books.
 */
#include "activity/catswimming/CatSwimmingModel.h"

#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "engine/core/Random.h"
#include "framework/DebugRows.h"
#include "merge/MergeMainController.h"
#include "merge/MergeManager.h"
#include "merge/MergeNeighbours.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UINameConst.h"
#include "ui/guide/Guide.h"

namespace {

constexpr std::string_view kTile = "Dc_GameCatSwimming";
// The tile's count and FillBar's wait share it, so that a level is paid when its bar has filled.
constexpr double kFillSeconds = 0.3;
constexpr int kMain = MergeBoardEnum::Main;

ActivityInfo Row() {
  constexpr auto start = UINameConst::UICatSwimmingStart, ranks = UINameConst::UICatSwimmingLeaderBoardMain;
  return {.guid = "OPS_EVENT_TYPE_CAT_SWIMMING",
          .unlock = FuncUnlockType::CatSwimming,
          .tables = &CatSwimmingConfigManager::Instance(),
          .keyPrefix = "",
          .mainWindow = UINameConst::UICatSwimmingMain,
          .leaderboard = ranks,
          .entries = {{.key = "Dc_HomeCatSwimming",
                       .place = EntryPlace::HomeLeft,
                       .path = "Activity/CatSwimming/DynamicHome_CatSwimming",
                       .guide = GuideTargetType::CatSwimmingStart},
                      {.key = kTile,
                       .place = EntryPlace::Strip,
                       .path = "Activity/CatSwimming/DynamicGame_CatSwimming",
                       .guide = GuideTargetType::CatSwimmingGameDes,
                       .countSeconds = kFillSeconds}},
          .posters = {{.path = start,
                       .joins = ActivityInfo::Poster::AtEveryClosing,
                       .guide = GuideTriggerPosition::CatSwimmingStart}},
          .popups = {{.step = "UICatSwimmingStartController.CanShowUI", .path = start, .onlyAtHome = true},
                     {.step = "CatSwimmingLeaderBoardModel.CanShowUnCollectRewardsUI", .path = ranks}},
          .owed = {.step = "UIPopupCatSwimmingEndController.CanShowUI", .reason = ItemChangeReason::MonkeyReward},
          .owns = {.itemType = MergeItemType::CatSwimming},
          .guides = {520, 521, 522, 523, 524, 525, 526, 527, 734, 735, 736},
          .debug = {.category = "小猫活动",
                    .reset = {.name = "ResetCatSwimming", .label = "重置"},
                    .end = {.name = "CatSwimmingSetEnd", .label = "活动倒计时10秒"},
                    .show = {.name = "ShowCatSwimming", .label = "显示"}}};
}

LeaderBoardInfo Leaderboard() {
  auto& tables = CatSwimmingConfigManager::Instance();
  return {.type = "CatSwimmingLeaderBoard",
          .globals = tables.CatSwimmingGlobalConfigList,
          .rewards = tables.CatSwimmingLeaderBoardRewardConfigList,
          .guide = GuideTriggerPosition::CatSwimmingLeaderBoardDescribe,
          .reason = ItemChangeReason::ClimbTreeLeaderBoardGet,
          .gameEvent = GameEventType::GameEventCatSwimmingLeaderBoard,
          .endTimeRow = "SetCatSwimmingLeaderBoardCurWorldEndTime"};
}

void ReportLevel(int level) {
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventMonkeyReward, std::to_string(level));
}

void ReportItem(int item, std::string count = {}) {
  GameBIManager::Instance().SendMergeEvent({.itemAId = item, .isChange = true, .data1 = std::move(count)});
}

void PutIntoRewardBox(int item, int fromCell) {
  auto& boards = MergeManager::Instance();
  boards.AddRewardItem(*boards.GetEmptyItem(item, MergeItemStatus::open), kMain);
  if (auto* screen = MergeMainController::Instance())
    FlyGameObjectManager::Instance().FlyCurrency(item, 1, screen->Board().IndexToPosition(fromCell), {.seconds = 1});
}

}  // namespace

CatSwimmingModel::CatSwimmingModel()
    : WeeklyEvent(StorageManager::Instance().GetStorage<StorageHome>().catSwimming, Row(), Leaderboard()) {}

// --- The lane ---

ScoreLadder<CatSwimming::Config> CatSwimmingModel::Levels() const {
  return ScoreLadder(CatSwimmingConfigManager::Instance().CatSwimmingConfigList);
}

// With levels at 10, 30 and 60 and a total of 52, the stops are 10, 30 and then 52. At the top
// there is no next row to read, so the total itself is the stop.
int CatSwimmingModel::NextStop() const {
  return IsMaxLevel() ? TotalScore() : std::min(TotalScore(), Levels()[CurLevel() + 1].Score);
}

int CatSwimmingModel::SeenLevel() const {
  // The debug row can lower the score below what was last seen, hence the minimum.
  return seenScore_ ? std::min(Levels().LevelAt(*seenScore_), CurLevel()) : CurLevel();
}

// --- Playing ---

void CatSwimmingModel::ShowStartView() {
  Edit().isShowStartView = true;
  seenScore_ = 0;
  onChanged();
}

void CatSwimmingModel::AddScore(int score) {
  const auto levels = Levels();
  // Taken before the total changes, since the loop enters the levels in between: from 0 to 52 it
  // enters 1 and 2. A negative score enters none and takes none back.
  const int before = levels.LevelAt(TotalScore());
  SetTotalScore(CountedOn(TotalScore(), score));
  auto& week = Edit();
  for (int level = before + 1; level <= levels.LevelAt(TotalScore()); ++level) {
    week.unCollectLevels.Add(level);
    RewardBook::Enter(week.unCollectRewards, levels.RewardsAt(level));
  }
  onChanged();
}

std::vector<ResData> CatSwimmingModel::SwimTo(int score) {
  score = std::min(score, NextStop());
  if (!IsRunning() || score <= CurScore()) return {};
  const int before = CurLevel();
  // Has to come before lastScore changes, or the main window would take the new place for the one
  // last seen.
  if (!seenScore_) MarkSeen();
  auto& week = Edit();
  week.lastScore = score;
  std::vector<ResData> paid;
  for (int level = before + 1; level <= CurLevel(); ++level) {
    week.unCollectLevels.Remove(level);
    std::ranges::copy(Levels().RewardsAt(level), std::back_inserter(paid));
    ReportLevel(level);
  }
  // Strikes the rewards as AddScore entered them, so it must run before AfterExchange may turn
  // them into others.
  RewardBook::Strike(week.unCollectRewards, paid);
  if (score == TotalScore()) week.unCollectRewards.Clear();  // what is left there was entered under other tables
  week.isManualActivity = IsMaxLevel();
  paid = UserData::Instance().AfterExchange(paid);
  for (auto& reward : paid) {
    if (!UserData::IsResource(reward.id)) ReportItem(reward.id);
    UserData::Instance().AddRes(reward, ItemChangeReason::MonkeyReward);
  }
  onChanged();
  return paid;
}

void CatSwimmingModel::AddDebugRows() {
  WeeklyEvent::AddDebugRows();
  auto total = [this] { return IsRunning() ? TotalScore() : 0; };
  const DebugRows::Category page{std::string(Info().debug.category)};
  page.Value<int>("AddCatSwimmingValue", "改分", total, {this, &CatSwimmingModel::SetScoreAtOnce});
}

// --- Bananas ---

void CatSwimmingModel::OnPaidTap(MergeTap& tap) {
  const int banana = tap.boardId == kMain ? DrawBanana(tap) : 0;
  if (banana == 0) return;
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventMonkeyBubble);
  ReportItem(banana, "1");
  auto& boards = MergeManager::Instance();
  const int cell = boards.FindEmptyGrid(tap.index, kMain, /*ignoreSelf=*/true);
  // With no free cell the banana goes to the reward box instead of being lost.
  if (cell < 0) return PutIntoRewardBox(banana, tap.index);
  boards.SetNewBoardItem(cell, banana, MergeItemStatus::open, RefreshItemSource::product, kMain, tap.index);
  // The search may return the tapped cell itself, and the flag tells the sender of the tap that
  // the banana stands there now.
  if (cell == tap.index) tap.ignoreUse = true;
}

// 0 for none. Each doubling of the energy makes it one level higher.
int CatSwimmingModel::DrawBanana(const MergeTap& tap) const {
  auto& products = CatSwimmingConfigManager::Instance().CatSwimmingProductConfigList;
  auto* product = products.First([&](auto& row) { return row.ItemId == tap.producerId; });
  // A draw needs at least one value. With a MaxWeight of 100 and weights of 30 and 20, half of the
  // draws find no item and end as 0 below.
  if (!product || product->MaxWeight < 1) return 0;
  auto& items = MergeConfigManager::Instance();
  auto* banana = items.GetItemConfig(product->OutputAt(Random::Range(0, product->MaxWeight)));
  if (!banana) return 0;
  // Stops at the end of the merge chain: more doublings than there are levels give the highest
  // item.
  for (int doubling = 0; doubling < tap.doubleEnergyTimes; ++doubling)
    if (auto* next = items.GetItemConfig(banana->Next_level)) banana = next;
  return banana->Id;
}

void CatSwimmingModel::OnItemUsed(int item, int cell) {
  const int worth = MergeConfigManager::Instance().GetItemConfig(item)->Value;
  ReportItem(item);
  // Must rise before AddScore, whose onChanged redraws the tile; otherwise the bar would jump
  // ahead of the flying banana.
  flying_ += worth;
  AddScore(worth);
  Tasks::Start(this, Feed(item, cell, worth));
}

Task<> CatSwimmingModel::Feed(int item, int cell, int worth) {
  ScrollTo(kTile);
  co_await FlyToTile(item, cell);
  // The worth changes from one part to the other, so the tile stands still until FillBar takes it
  // from landed_. A FillBar that already runs picks it up in its next round.
  flying_ -= worth;
  landed_ += worth;
  if (!isFilling_) co_await FillBar();
}

// A bar at a time, with all that has landed by then. Without the tile there is nothing to wait for.
Task<> CatSwimmingModel::FillBar() {
  isFilling_ = true;
  // Say 52 has landed, with levels at 10, 30 and 60. The first round leaves 42 in landed_, so the
  // tile shows 10 and level 1 is paid; the second leaves 22 and pays level 2 at 30; the third
  // shows 52, pays nothing and ends the loop.
  while (IsRunning() && CurScore() < TotalScore() - flying_) {
    const int room = std::max(0, NextStop() - ScoreOnTile());
    landed_ -= std::min(landed_, room);
    onChanged();
    if (Tile()) co_await Seconds(kFillSeconds);
    // Read after the wait, during which the main window may have moved the score. When SwimTo then
    // moves nothing, the loop has to stop, as it would otherwise repeat without end.
    const int before = CurScore();
    const auto paid = SwimTo(ScoreOnTile());
    if (CurScore() == before) break;
    if (paid.empty()) continue;
    AudioManager::Instance().PlaySound("sfx_cat_cheers");
    Tasks::Start(this, FlyFromTile(paid));
  }
  landed_ = 0;
  isFilling_ = false;
  onChanged();
}

// The main window may have paid beyond what the tile has shown, and the bar must not fall behind
// that.
int CatSwimmingModel::ScoreOnTile() const { return std::max(CurScore(), TotalScore() - flying_ - landed_); }

void CatSwimmingModel::SetScoreAtOnce(int total) {
  if (!IsRunning()) return;
  auto payAll = [this] {
    while (CurScore() < TotalScore()) Tasks::Start(this, FlyFromTile(SwimTo(TotalScore())));
  };
  // Pays what is owed before the total may fall. Then AddScore gets the difference, and lastScore
  // comes down with a lower total. The second call pays the levels that a higher total has
  // reached, one stop per SwimTo.
  payAll();
  AddScore(std::max(0, total) - TotalScore());
  Edit().lastScore = std::min(CurScore(), TotalScore());
  payAll();
}

// --- Hooks ---

EntryState CatSwimmingModel::Entry(const ActivityInfo::Entry& entry) const {
  if (entry.place != EntryPlace::Strip) return {.number = static_cast<int>(Owed(Saved()).size())};
  return {.isShown = IsJoined(),
          .bar = ProgressAt(ScoreOnTile()),
          .reward = IsMaxLevel() ? 0 : Levels()[CurLevel() + 1].RewardShowIndex,
          .mark = RankText(),
          .picture = isFilling_ ? "EventCatSwimming/cat_swimming_cat_happy" : "EventCatSwimming/cat_swimming_cat"};
}

void CatSwimmingModel::OnEntryTap(const ActivityInfo::Entry& entry) {
  const bool isTile = entry.place == EntryPlace::Strip;
  // A main window opened now would let the cat swim while the bar is still paying the same levels.
  if (isTile && (flying_ > 0 || isFilling_)) return;
  Tutorial().FinishCurrent(isTile ? GuideTargetType::CatSwimmingLeaderBoardMergeEntrance
                                  : GuideTargetType::CatSwimmingLeaderBoardHomeEntrance);
  Open(Info().mainWindow);
}

bool CatSwimmingModel::IsDue(const Popup& popup) const {
  if (popup.path != UINameConst::UICatSwimmingStart) return WeeklyEvent::IsDue(popup);
  // isPreOpen is saved by OnPosterSeen, so the start window comes once per record.
  return IsRunning() && !Saved().isPreOpen;
}

void CatSwimmingModel::OnPosterSeen(const Poster&) { Edit().isPreOpen = true; }

std::optional<std::vector<ResData>> CatSwimmingModel::PrizesOf(const Poster&) const {
  return Levels().RewardsAt(Levels().Top());
}

void CatSwimmingModel::AfterPoster(const Poster& poster, bool byButton) {
  if (byButton) GameBIManager::Instance().SendGameEvent(GameEventType::GameEventMonkeyOn);
  WeeklyEvent::AfterPoster(poster, byButton);
}

// For one who is there when the time runs out.
void CatSwimmingModel::OnPhase(Phase before, Phase now) {
  if (before == Phase::Running && now == Phase::Over) QueueEnd();
}

void CatSwimmingModel::OnOwedPaid(StorageCatSwimming& week) {
  for (int level : week.unCollectLevels) ReportLevel(level);
  // Brings lastScore level with the total, so that SwimTo finds nothing to pay again if the same
  // week is prolonged.
  week.lastScore = week.totalScore;
  week.unCollectLevels.Clear();
  week.unCollectRewards.Clear();
}
