/*
 * Runs the city race as a chain of rounds within a saved week. CreateRound adds a round, Join
 * starts its clock, and stars are added to it until its box is opened. OpenRoundRewardPopup pays
 * that box, finishes the round and creates the next; when the box closes, AfterBox leads on to the
 * race or to the end. ShowEnd pays the boxes still owed one by one before it opens the end poster,
 * whose closing settles the week. All this state lives in the saved record, so the order of its
 * writes matters.
 */
#include "activity/cityracing/CityRacingModel.h"

#include "activity/ActivityManager.h"
#include "activity/cityracing/CityRacingConfigManager.h"
#include "activity/cityracing/CityRacingViews.h"
#include "activity/cityracing/UICityRacingOpenBoxController.h"
#include "app/CoolingTimeManager.h"
#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "framework/DebugRows.h"
#include "framework/helpers/CommonUtils.h"
#include "net/GameBIManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr auto kPreview = UINameConst::UIPopupCityRacingPreview, kStart = UINameConst::UIPopupCityRacingStart,
               kMain = UINameConst::UICityRacingMain, kBox = UINameConst::UICityRacingOpenBox,
               kEnd = UINameConst::UIPopupCityRacingEnd;
constexpr std::string_view kCoolTimeKey = "CityRacing";
constexpr auto kDaily = CoolingTimeManager::OtherDay;
constexpr std::int64_t kHourMs = 3'600'000;

// The preheat popup has its daily limit here in onceADay. The start popup has none, as OpenPopup
// keeps one for each round.
ActivityInfo Row() {
  return {.guid = "OPS_EVENT_TYPE_CITY_EXPRESS",
          .unlock = FuncUnlockType::CityRacing,
          .tables = &CityRacingConfigManager::Instance(),
          .keyPrefix = "",
          .showsPreheat = true,
          .mainWindow = kMain,
          .entries = {{.key = "Dc_HomeCityRacing",
                       .place = EntryPlace::HomeLeft,
                       .path = "Activity/CityRacing/DynamicHome_CityRacing",
                       .guide = GuideTargetType::CityRacingHomeEntrance,
                       .type = &TypeOf<CityRacingEntry>()},
                      {.key = "Dc_GameCityRacing",
                       .place = EntryPlace::Strip,
                       .path = "Activity/CityRacing/DynamicGame_CityRacing",
                       .countSeconds = 1,
                       .type = &TypeOf<CityRacingEntry>()}},
          .posters = {{.path = kPreview},
                      {.path = kStart, .joins = ActivityInfo::Poster::AtItsButton},
                      {.path = kEnd, .isEnd = true}},
          .popups = {{.step = "CityRacingModel.CanShowPreheatPopupEachDay",
                      .path = kPreview,
                      .phase = Phase::Preheat,
                      .onceADay = kCoolTimeKey},
                     {.step = "CityRacingModel.CanAutoShowStartPopup", .path = kStart, .waitsFor = {kBox}}},
          .owed = {.step = "CityRacingModel.CanShowUnCollectRewardsUI", .waitsFor = {kBox}},
          .guides = {670, 671, 672, 673, 674, 675},
          .debug = {.category = "海上竞速",
                    .reset = {.name = "ResetCityExpress", .label = "重置"},
                    .end = {.name = "CityExpressSetEnd", .label = "倒计时10秒"}}};
}

// Round 2 gives "CityRacing2", while the preheat popup uses the bare key, so neither holds back
// the other.
std::string CoolTimeKeyOf(int round) { return std::string(kCoolTimeKey) + std::to_string(round); }

// The first time at home, the hand points at the entry before anything opens.
bool TryEntranceGuide() {
  if (!SceneFsm::Instance().IsInSceneHome() || Tutorial().IsShowingGuide()) return false;
  return Tutorial().Trigger(GuideTriggerPosition::CityRacingHomeEntrance);
}

// Passes over finished rounds and those with no rewards noted. The pointer belongs to the week's
// list; null means that no box is owed.
StorageCityRacingRound* FirstUnpaid(const StorageCityRacing& week) {
  for (auto& [number, round] : week.cityRacingRoundList)
    if (!round->isFinish && !round->unCollectRewards.empty()) return round.get();
  return nullptr;
}

void Report(const CityRacingBox& box, int round) {
  using enum GameEventType;
  auto& analytics = GameBIManager::Instance();
  for (auto& reward : box.rewards)
    analytics.SendGameEvent(GameEventCityexpressOverReward, std::to_string(reward.id), std::to_string(reward.count));
  analytics.SendGameEvent(GameEventCityexpressOverState, std::to_string(round), std::to_string(box.rank));
}

}  // namespace

CityRacingModel::CityRacingModel()
    : ActivityOf(StorageManager::Instance().GetStorage<StorageHome>().cityRacing, Row()) {}

// --- The round ---

auto CityRacingModel::CurRound() const -> std::shared_ptr<Round> {
  return Saved().cityRacingRoundList.Get(Saved().currencyRoundIndex);
}

bool CityRacingModel::IsJoined() const { return CurRound() && CurRound()->isStart; }

void CityRacingModel::Join() {
  const auto round = CurRound();
  // A second call changes nothing, so EnterRound after OnPosterSeen keeps the first start time.
  if (!IsRunning() || !round || round->isStart) return;
  round->isStart = true;
  round->startTime = Clock::ServerMs();
  onChanged();
}

int CityRacingModel::GetStar() const { return IsListening() ? CurRound()->score() : 0; }

void CityRacingModel::AddStar(int count) {
  // IsListening must imply a current round, since the pointer is used without a test of its own.
  // The count may be negative when it comes from the debug row.
  if (!IsListening() || CurRound()->isFinish) return;
  CityRacingUtils::CollectStar(*CurRound(), count);
  onChanged();
}

// The round is finished before anything is paid, so that coins from its own box count for nothing.
void CityRacingModel::OpenRoundRewardPopup(Round& round) {
  // Keeps a box from being paid twice.
  if (round.isFinish) return;
  // The box copies the rewards and the rank before the saved list is cleared. They are paid before
  // the window opens, so the payment doesn't depend on how the window is closed.
  const CityRacingBox box{.rewards = UserData::Instance().AfterExchange(RewardBook::Read(round.unCollectRewards)),
                          .rank = CityRacingUtils::MyRank(round),
                          .closed = {this, &CityRacingModel::AfterBox}};
  round.unCollectRewards.Clear();
  round.isFinish = true;
  UserData::Instance().AddRes(box.rewards, ItemChangeReason::CityexpressGet);
  Report(box, round.roundConfigId);
  // Has to follow isFinish, because CreateRound does nothing while the current round is
  // unfinished.
  CreateRound();
  Open(kBox, {box});
  onChanged();
}

// --- The end ---

auto CityRacingModel::GetFirstWeekCanGetReward() const -> Week* {
  auto weeks = Ended();
  // Ended weeks that are not yet settled go first. The running week counts only when its last
  // round is finished, which lets the end poster come before the time is up.
  std::erase_if(weeks, [](auto* week) { return week->isFinish(); });
  if (!weeks.empty()) return weeks.back();
  return IsRunning() && !HasRoundLeft() ? RecordOf(ActivityId()) : nullptr;
}

void CityRacingModel::Clear() {
  // Without this, a round's poster already shown today would stay away after the reset.
  for (auto& row : CityRacingConfigManager::Instance().CityRacingRoundConfigList)
    CoolingTimeManager::Instance().RemoveCooling(kDaily, CoolTimeKeyOf(row.Id));
  ActivityOf::Clear();
}

void CityRacingModel::AddDebugRows() {
  ActivityOf::AddDebugRows();
  const DebugRows::Category page{std::string(Info().debug.category)};
  auto secondsUntil = [this](std::int64_t moment) {
    // Clamped before the cast, so that the result fits an int: a moment 90,500 ms ahead gives 90,
    // a past one 0.
    return HasRecord() ? static_cast<int>(std::clamp<std::int64_t>((moment - Clock::ServerMs()) / 1000, 0, INT_MAX))
                       : 0;
  };
  // Turns the wanted total into a difference: with 30 stars, asking for 12 adds -18. A negative
  // wish counts as 0.
  auto setStars = [this](int stars) { AddStar(std::max(stars, 0) - GetStar()); };
  // Copies secondsUntil, because the row is called after this method's locals are gone.
  auto untilEnd = [=, this] { return secondsUntil(CurrentRun().endTime); };
  auto setEnd = [this](int seconds) {
    if (HasRecord()) SetTempEndTime(/*isStep=*/false, seconds);
  };
  auto untilStart = [=, this] { return secondsUntil(PreheatEnd()); };
  auto setStart = [this](int seconds) {
    if (HasRecord()) SetTempPreheatEnd(seconds);
  };
  page.Value<int>("SetCityExpressStarCount", "设置星星数量", {this, &CityRacingModel::GetStar}, {this, setStars});
  page.Value<int>("SetCityExpressCurWorldEndTime", "设置结束时间", {this, untilEnd}, {this, setEnd});
  page.Value<int>("SetCityExpressCurWorldPreheatTime", "设置开始时间", {this, untilStart}, {this, setStart});
}

// The first round, or the one after a finished one, if the table has it.
void CityRacingModel::CreateRound() {
  // The index is the number of the latest round, 0 before the first. The guard makes repeated
  // calls harmless, so callers needn't check first.
  if (!IsRunning() || (CurRound() && !CurRound()->isFinish)) return;
  auto& week = Edit();
  const int number = week.currencyRoundIndex + 1;
  const auto round = CityRacingUtils::NewRound(number, week.endTime);
  // No round comes back when the table has no such number; the index then stays at the finished
  // one, as HasRoundLeft expects.
  if (!round) return;
  week.cityRacingRoundList.Set(number, round);
  week.currencyRoundIndex = number;
}

bool CityRacingModel::HasRoundLeft() const {
  if (CurRound() && !CurRound()->isFinish) return true;
  // With rounds 1 to 3 in the table, a finished round 2 still leaves 3, even before it is created;
  // after round 3 the search for 4 finds nothing.
  return CityRacingConfigManager::Instance().CityRacingRoundConfigList.Find(Saved().currencyRoundIndex + 1) != nullptr;
}

void CityRacingModel::AfterBox() {
  if (!SceneFsm::Instance().ClientLogin) return;
  UIManager::Instance().CloseWindow(kMain, true);
  // A week that still owes something comes before the next round, so several boxes follow one
  // another until the end poster is reached.
  if (GetFirstWeekCanGetReward())
    ShowEnd();
  else if (IsRunning())
    ShowRace();
}

// --- The ways in ---

// The window for where the race stands.
void CityRacingModel::ShowRace() {
  // Comes before the checks, so that they judge the new round and not the finished one.
  CreateRound();
  if (IsPreheating())
    Open(kPreview);
  else if (IsRunning() && !HasRoundLeft())
    ShowEnd();
  else if (IsJoined())
    Open(kMain);
  else
    ShowStartPopup();
}

// Only the first round has a poster.
void CityRacingModel::ShowStartPopup() {
  const bool isGuided = TryEntranceGuide();
  if (isGuided) return;
  // On this way in, later rounds are joined at once. OpenPopup makes no such distinction and can
  // show them the poster.
  if (Saved().currencyRoundIndex > 1)
    EnterRound();
  else
    Open(kStart);
}

void CityRacingModel::EnterRound() {
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventCityexpressEnter);
  Tutorial().FinishCurrent(GuideTargetType::CityRacingStartUIBtn);
  Join();
  Open(kMain);
}

bool CityRacingModel::IsDue(const Popup& popup) const {
  // The start poster needs a round to join, and OpenPopup builds its key from that round's number.
  return ActivityOf::IsDue(popup) && (popup.path != kStart || CurRound());
}

// Each round's poster comes by itself once a day.
bool CityRacingModel::OpenPopup(const Popup& popup) {
  if (popup.path != kStart) return ActivityOf::OpenPopup(popup);
  const bool isGuided = TryEntranceGuide();
  // The guide counts as the popup that was opened, and the day's poster is not used up.
  if (isGuided) return true;
  auto& cooling = CoolingTimeManager::Instance();
  // The key holds the round's number: if round 1 has shown its poster today and is then finished,
  // round 2 can still show its own today.
  const auto key = CoolTimeKeyOf(Saved().currencyRoundIndex);
  if (cooling.IsCooling(kDaily, key)) return false;
  cooling.UpdateCoolTime(kDaily, key, CommonUtils::GetTimeStamp());
  return ActivityOf::OpenPopup(popup);
}

void CityRacingModel::OnPosterSeen(const Poster& poster) {
  if (poster.path == kStart) Join();
}

void CityRacingModel::AfterPoster(const Poster& poster, bool byButton) {
  // The week is settled when the end poster is done with, not when it opens, so one that was never
  // finished can come again.
  if (poster.isEnd)
    CompletedStorageActivity();
  else if (LetsJoin(poster, byButton))
    EnterRound();
}

EntryState CityRacingModel::Entry(const ActivityInfo::Entry& entry) const {
  // The entry at home keeps the defaults; the one on the strip is hidden unless the race is taking
  // stars.
  if (entry.place != EntryPlace::Strip) return {};
  if (!IsListening()) return {.isShown = false};
  const auto round = CurRound();
  return {.bar = Progress{.have = round->score, .need = round->maxScore, .stage = round->roundConfigId},
          .canClaim = CityRacingUtils::IsFull(*round) && !round->isFinish};
}

// --- Hooks ---

int CityRacingModel::PreheatHours() const {
  auto& rows = CityRacingConfigManager::Instance().CityRacingPreheatConfigList;
  return rows.empty() ? 0 : rows[0].PreheatTime;
}

void CityRacingModel::OnTimesChanged(Week& week) {
  // The preheat is the first part of the run, not time before it: 24 hours put its end 86,400,000
  // ms after the start.
  week.preheatCompleteTime = week.startTime + PreheatHours() * kHourMs;
  // Rounds hold a copy of the week's end from their creation, which would go stale when the run is
  // moved.
  for (auto& [number, round] : week.cityRacingRoundList) round->endTime = week.endTime;
}

void CityRacingModel::OnPhase(Phase before, Phase now) {
  // Can be called at any change of phase, as CreateRound itself checks that the race is running.
  CreateRound();
  auto* preview = UIManager::Instance().GetOpenedWindowByPath(kPreview);
  if (preview && before == Phase::Preheat) preview->AnimCloseWindow();
  if (before == Phase::Running && now == Phase::Over) QueueEnd();
}

// The medals may have come too early: the phone's clock was ahead, or the run has been prolonged since.
void CityRacingModel::OnSecond() {
  // HasRoundLeft separates the cases: a week settled because its rounds were all finished stays
  // settled.
  if (Saved().isFinish && IsOpened() && HasRoundLeft()) Edit().isFinish = false;
  if (IsListening()) CityRacingUtils::UpdateAll(*CurRound());
}

void CityRacingModel::OnCoins(int count) {
  // Coins that are spent take no stars away.
  if (count > 0) AddStar(count);
}

// --- After the end ---

// The boxes come first; each asks again when it has closed.
bool CityRacingModel::ShowEnd() {
  auto* week = GetFirstWeekCanGetReward();
  // True tells the caller that a box or the end poster was opened. An open box stops it here, and
  // AfterBox asks again once that has closed.
  if (!week || !IsResExist(*week) || UIManager::Instance().GetOpenedWindowByPath(kBox)) return false;
  if (auto* round = FirstUnpaid(*week))
    OpenRoundRewardPopup(*round);
  else
    Open(kEnd);
  return true;
}

bool CityRacingModel::IsResExist(const Week& week) const {
  // Either the files listed by the week itself or those of the current activity will do.
  return ActivityManager::CheckResExist(week.activityResList()) ||
         ActivityManager::Instance().IsActivityResourcesDownloaded(ActivityId());
}

// The week of a run that has waited for this one begins at once.
void CityRacingModel::CompletedStorageActivity() {
  auto* week = GetFirstWeekCanGetReward();
  // The end poster can't settle a week that still owes a box.
  if (!week || FirstUnpaid(*week)) return;
  // Set before the records are released and the state updated; until then GetFirstWeekCanGetReward
  // would return this same week again.
  week->isFinish = true;
  ReleaseSettledRecords();
  UpdateActivityState();
}
