/*
 * Keeps the score of the coin competition and pays out its levels. OnCoins books new coins in the
 * save at once but holds them back from the shown score while they fly, so AddScore works on the
 * saved total, whereas the bar and Claim go by LandedScore. A level that the saved total reaches
 * has its rewards entered as owed, and claiming it strikes them out again. What is still owed
 * after the end is settled in OnOwedPaid. Changes go out through onChanged, on which the main
 * window redraws itself.
 */
#include "activity/coincompetition/CoinCompetitionModel.h"

#include "activity/kit/ScoreLadder.h"
#include "app/CoolingTimeManager.h"
#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/DebugRows.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"
#include "ui/popups/AutoPopUIManager.h"

namespace {

constexpr double kFlightSeconds = 1.2;  // of coins to the bar

ActivityInfo Row() {
  using Popup = ActivityInfo::Popup;
  constexpr auto start = UINameConst::UICoinCompetitionStart, main = UINameConst::UICoinCompetitionMain;
  constexpr std::string_view step = "CoinCompetitionModel.CanShowUI", daily = "CoinCOmpetition";  // as saves spell it
  // The two popups of the running phase split the players by whether they have joined, and share
  // one daily key. So a player who joins from the poster doesn't get the main window as a popup on
  // the same day. The preheat has a key of its own and doesn't use up that turn.
  return {.guid = "OPS_EVENT_TYPE_COIN_COMPETITION",
          .unlock = FuncUnlockType::CoinCompetition,
          .tables = &CoinCompetitionConfigManager::Instance(),
          .showsPreheat = true,
          .mainWindow = main,
          .entries = {{.key = "Dc_HomeCoinCompetition",
                       .place = EntryPlace::HomeLeft,
                       .path = "Activity/CoinCompetition/DynamicHome_CoinCompetition",
                       .guide = GuideTargetType::CoinCompetitionStart},
                      {.key = "Dc_GameCoinCompetition",
                       .place = EntryPlace::Strip,
                       .path = "Activity/CoinCompetition/DynamicGame_CoinCompetition",
                       .guide = GuideTargetType::CoinCompetitionTask,
                       .countSeconds = 1.5}},
          .posters = {{.path = start,
                       .joins = ActivityInfo::Poster::AtEveryClosing,
                       .guide = GuideTriggerPosition::CoinCompetitionStart}},
          .popups = {{.step = step, .path = start, .phase = Phase::Preheat, .onceADay = "CoinCompetitionPreheating"},
                     {.step = step, .path = start, .audience = Popup::NotJoined, .onceADay = daily},
                     {.step = step, .path = main, .audience = Popup::Joined, .onceADay = daily}},
          .owed = {.step = "CoinCompetitionModel.CanShowUnCollectRewardsUI",
                   .reason = ItemChangeReason::MissionNormal,
                   .itemEvent = MergeEventType::MergeChangeReasonMissionNormal,
                   .tellsOnlyIds = true},
          .guides = {510, 511, 512, 513, 514, 553, 554, 555, 556},
          .debug = {.category = "金币挑战",
                    .reset = {.name = "RestCoinCompetition", .label = "重置金币挑战", .closes = false},
                    .end = {.name = "CoinCompetitionSetEnd", .label = "倒计时10秒"}}};
}

void Report(const CoinCompetition::Reward& level) {
  using enum GameEventType;
  using enum MergeEventType;
  auto& analytics = GameBIManager::Instance();
  const bool isChallenge = level.IsChallenge();
  analytics.SendGameEvent(isChallenge ? GameEventGoldcwarsMissionChallenge : GameEventGoldcwarsMissionNormal,
                          std::to_string(level.Id));
  // Resources are left out: of a level that pays diamonds, energy and an item, only the item is
  // told here.
  for (auto& reward : RewardsOf(level))
    if (!UserData::IsResource(reward.id))
      analytics.SendMergeEvent(
          {.type = isChallenge ? MergeChangeReasonMissionChallenge : MergeChangeReasonMissionNormal,
           .itemAId = reward.id,
           .isChange = true});
}

}  // namespace

CoinCompetitionModel::CoinCompetitionModel()
    : ActivityOf(StorageManager::Instance().GetStorage<StorageHome>().coinCompetition, Row()) {}

// --- The ladder ---

auto CoinCompetitionModel::GetCurrentReward() const -> const Level* {
  auto* next = Levels().First([this](auto& level) { return !IsClaimed(level); });
  // A null here means that all is claimed or that there are no rows. The test for an empty table
  // keeps the step back from end() within the rows.
  return next || Levels().empty() ? next : Levels().end() - 1;
}

// The score of the level before is taken off: with levels at 100 and 300 and 120 coins landed, the
// second one shows 20 of 200.
Progress CoinCompetitionModel::ProgressIn(const Level& level) const {
  return ScoreLadder(Levels()).In(NumberOf(level), LandedScore());
}

bool CoinCompetitionModel::IsCanClaim() const {
  // The current level may be a claimed one, since the last level stays current when all are done;
  // hence the question whether it is claimed.
  auto* level = GetCurrentReward();
  return IsJoined() && level && !IsClaimed(*level) && LandedScore() >= level->Score;
}

// True for an empty table too.
bool CoinCompetitionModel::IsExchangeAll() const {
  return std::ranges::all_of(Levels(), [this](auto& level) { return IsClaimed(level); });
}

// --- Playing ---

void CoinCompetitionModel::Join() {
  Edit().isShowStartView = true;
  onChanged();
}

void CoinCompetitionModel::AddScore(int score) {
  auto& record = Edit();
  record.totalScore = CountedOn(record.totalScore, score);
  // One gain can pass several levels, so all are looked at: 300 coins at once reach both 100 and
  // 300. The list of collected levels sees to it that each is entered as owed only once, however
  // often coins come in afterwards.
  for (auto& level : Levels()) {
    if (record.totalScore < level.Score || record.collectRewardsLevelList.Contains(level.Id)) continue;
    record.collectRewardsLevelList.Add(level.Id, true);
    if (!IsClaimed(level)) RewardBook::Enter(record.unCollectRewards, RewardsOf(level));
  }
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::ADD_COIN, {score});
  onChanged();
}

void CoinCompetitionModel::Claim(Callback<void()> shown) {
  if (!IsCanClaim()) return;
  // Fetched before the level is marked as claimed; from then on GetCurrentReward names the next
  // one.
  auto& level = *GetCurrentReward();
  auto& record = Edit();
  record.curIndex = level.Id;
  // Marked and struck from the owed book before the rewards are handed out, so a second call can't
  // claim this level again, nor can the payment after the end bring it twice.
  record.reward.Set(level.Id, true);
  if (record.collectRewardsLevelList.Contains(level.Id)) RewardBook::Strike(record.unCollectRewards, RewardsOf(level));
  CommonRewardManager::Instance().PopCommonReward(
      RewardsOf(level), level.IsChallenge() ? ItemChangeReason::MissionChallenge : ItemChangeReason::MissionNormal,
      shown);
  Report(level);
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::MERGE_COINCOMPETITION_REFRESH);
  onChanged();
}

bool CoinCompetitionModel::RevealChallenge() {
  if (Saved().isPlayEntendAppear) return false;
  Edit().isPlayEntendAppear = true;
  return true;
}

void CoinCompetitionModel::SeeEnd() {
  // Entry needs this flag and all levels claimed to hide the entries; for OnPhase the flag alone
  // is enough to leave the window closed.
  if (HasRecord()) Edit().isShowEndView = true;
}

void CoinCompetitionModel::Clear() {
  ActivityOf::Clear();
  // These two lie outside the record of the competition, so clearing it also resets state that
  // other code may read.
  CoolingTimeManager::Instance().RemoveCooling(CoolingTimeManager::OtherDay, "LikeUsTime");
  StorageManager::Instance().GetStorage<StorageHome>().likeUsFinish = false;
}

void CoinCompetitionModel::AddDebugRows() {
  ActivityOf::AddDebugRows();
  const DebugRows::Category page{std::string(Info().debug.category)};
  const auto score = page.Input<int>("Store", "分数");
  auto add = [=, this] {
    // This way around OnCoins holds nothing back, so the coins count as landed at once.
    if (HasRecord()) AddScore(*score);
  };
  page.Command("AddCoinCompetition", "金币挑战ADD", {this, add});
}

// --- Hooks ---

// They are in the save together with the coins themselves, so that a game which ends during their flight loses none.
void CoinCompetitionModel::OnCoins(int count) {
  // Started ahead of AddScore, which calls onChanged: listeners read LandedScore right then.
  Tasks::Start(this, HoldBack(count));
  AddScore(count);
}

// Each gain takes back only its own count, so flights may overlap: 120 and 50 make 170, and 50 are
// left when the first has landed. The sum isn't saved, so after a restart the whole total counts
// as landed.
Task<> CoinCompetitionModel::HoldBack(int count) {
  flying_ += count;
  co_await Seconds(kFlightSeconds);
  flying_ -= count;
  onChanged();
}

int CoinCompetitionModel::LandedScore() const {
  // If the record is emptied during a flight, the total can be less than what still flies; 0 - 120
  // then gives 0.
  return static_cast<int>(std::max<std::int64_t>(0, Saved().totalScore() - flying_));
}

void CoinCompetitionModel::OnOwedPaid(StorageCoinCompetition& record) {
  // Paid levels become claimed ones, so that Claim can't pay them again if the run is prolonged.
  for (auto& [level, isReached] : record.collectRewardsLevelList) record.reward.Set(level, true);
  record.unCollectRewards.Clear();
}

int CoinCompetitionModel::PreheatHours() const {
  auto& rows = CoinCompetitionConfigManager::Instance().CoinCompetitionConfigList;
  return rows.empty() ? 0 : rows[0].PreheatTime;
}

// A player who is in the game when the run ends sees its window once more, with the words that time is up.
void CoinCompetitionModel::OnPhase(Phase before, Phase now) {
  if (before != Phase::Running || now != Phase::Over || !SceneFsm::Instance().ClientLogin) return;
  // The conditions are checked inside the callback: a main window that was open at the end may
  // have called SeeEnd by then, and needn't open again.
  auto tell = [this] {
    if (IsJoined() && !Saved().isShowEndView) OpenWindow();
  };
  AutoPopUIManager::Instance().PopCustomUI({this, tell}, {Info().mainWindow});
}

void CoinCompetitionModel::OnPosterSeen(const Poster&) {
  // Puts out the red point that the home entry shows during the preheat.
  if (IsPreheating()) Edit().isShowPreheat = true;
}

EntryState CoinCompetitionModel::Entry(const ActivityInfo::Entry& entry) const {
  auto* level = GetCurrentReward();
  const bool hasSaidGoodbye = Saved().isShowEndView && IsExchangeAll();
  if (!level || hasSaidGoodbye) return {.isShown = false};
  if (entry.place != EntryPlace::Strip) return {.hasRedPoint = IsPreheating() ? !Saved().isShowPreheat : IsCanClaim()};
  // A RewardShowIndex that the level doesn't have is replaced by 0.
  return {.isShown = IsJoined(),
          .bar = ProgressIn(*level),
          .reward = level->RewardId.Has(level->RewardShowIndex) ? level->RewardShowIndex : 0,
          .canClaim = IsCanClaim()};
}

void CoinCompetitionModel::OnEntryClaim() {
  Claim({this, [this] {
           // Asked only when the rewards have been shown, as the player may have left the game
           // meanwhile.
           if (SceneFsm::Instance().ClientLogin) OpenWindow();
         }});
}
