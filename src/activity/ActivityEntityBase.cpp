#include "activity/ActivityEntityBase.h"

#include "activity/ActivityManager.h"
#include "app/CoolingTimeManager.h"
#include "config/tables/Table.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/DebugRows.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr std::int64_t kHourMs = 3'600'000;
constexpr auto kDaily = CoolingTimeManager::OtherDay;

std::int64_t LeftUntil(std::int64_t moment) { return std::max<std::int64_t>(0, moment - Clock::ServerMs()); }

}  // namespace

// --- The run ---

ActivityRun ActivityRun::Around(std::string_view type, double hoursGone, double hoursLeft) {
  const auto start = Clock::ServerMs() - std::llround(hoursGone * kHourMs);
  const auto end = Clock::ServerMs() + std::llround(hoursLeft * kHourMs);
  return {Format("{0}-{1}", {type, start}), std::string(type), start, end, end};
}

void ActivityEntityBase::InitFromServerData(ActivityRun run) {
  if (info_.tables) info_.tables->InitConfig(run.config);
  if (run.id != run_.id) phase_ = Phase::Closed;
  run_ = std::move(run);
  if (!info_.showsPreheat) run_.startTime += PreheatMs();
  initedFromServer_ = true;
  KeepRecord();
  ReleaseSettledRecords();
  onChanged();
}

// --- Time ---

Phase ActivityEntityBase::GetPhase() const {
  const auto now = Clock::ServerMs();
  if (initedFromServer_ && (run_.manualEnd || now >= run_.endTime)) return Phase::Over;
  if (!IsOpened() || !FunctionUnlock::IsOpen(info_.unlock) || !IsReady()) return Phase::Closed;
  return info_.showsPreheat && now - run_.startTime <= PreheatMs() ? Phase::Preheat : Phase::Running;
}

bool ActivityEntityBase::IsOpenForPlayer() const {
  const auto phase = GetPhase();
  return phase == Phase::Preheat || phase == Phase::Running;
}

bool ActivityEntityBase::IsOver() const {
  if (!initedFromServer_) return ActivityManager::Instance().HasList();
  return GetPhase() == Phase::Over || Clock::ServerMs() <= run_.startTime;
}

std::int64_t ActivityEntityBase::GetActivityLeftTime() const { return LeftUntil(run_.endTime); }
std::int64_t ActivityEntityBase::GetActivityRewardLeftTime() const { return LeftUntil(run_.rewardEndTime); }

std::string ActivityEntityBase::GetActivityLeftTimeString() const {
  return CommonUtils::FormatLongToTimeStr(GetActivityLeftTime());
}

std::string ActivityEntityBase::CountDown() const {
  if (!IsPreheating()) return GetActivityLeftTimeString();
  return CommonUtils::FormatLongToTimeStr(LeftUntil(run_.startTime + PreheatMs()));
}

bool ActivityEntityBase::IsSkipActivityPreheating() {
  return StorageManager::Instance().GetStorage<StorageHome>().skipActivityPreheating;
}

int ActivityEntityBase::GetDayNum(std::int64_t stamp) const {
  return static_cast<int>(((stamp > 0 ? stamp : Clock::ServerMs()) - run_.startTime) / (24 * kHourMs));
}

bool ActivityEntityBase::IsOpenUntil(std::int64_t end) const {
  const auto now = Clock::ServerMs();
  return initedFromServer_ && !run_.manualEnd && now > run_.startTime && now < end &&
         ActivityManager::Instance().IsActivityResourcesDownloaded(run_.id);
}

std::int64_t ActivityEntityBase::PreheatMs() const {
  return IsSkipActivityPreheating() ? 0 : std::max(0, PreheatHours()) * kHourMs;
}

void ActivityEntityBase::UpdateActivityState() {
  if (!initedFromServer_) return;
  KeepRecord();
  const auto before = std::exchange(phase_, GetPhase());
  if (phase_ == before) return;
  OnPhase(before, phase_);
  onChanged();
}

// --- Windows ---

void ActivityEntityBase::OpenWindow() const {
  const auto start = std::ranges::find_if(info_.posters, [](auto& poster) { return poster.joins != poster.Never; });
  UIManager::Instance().OpenWindow(IsJoined() || start == info_.posters.end() ? info_.mainWindow : start->path);
}

Ref<Node> ActivityEntityBase::FlyTarget(int) const {
  for (auto& entry : info_.entries)
    if (auto node = Entries().GetDynamicEntry(entry.key); node && node->ActiveInScene()) return node;
  return nullptr;
}

bool ActivityEntityBase::TryPopup(std::string_view step) {
  const auto due = std::ranges::find_if(info_.popups, [&](auto& popup) { return popup.step == step && IsDue(popup); });
  if (due == info_.popups.end() || !UIManager::Instance().OpenWindow(due->path)) return false;
  if (!due->onceADay.empty())
    CoolingTimeManager::Instance().UpdateCoolTime(kDaily, std::string(due->onceADay), CommonUtils::GetTimeStamp());
  return true;
}

bool ActivityEntityBase::IsDue(const ActivityInfo::Popup& popup) const {
  if (GetPhase() != popup.phase || popup.audience == (IsJoined() ? popup.NotJoined : popup.Joined)) return false;
  if (popup.onceADay.empty()) return !IsJoined();
  return !CoolingTimeManager::Instance().IsCooling(kDaily, std::string(popup.onceADay));
}

// --- After the end ---

// A run may bring its own tables. For one that the server has forgotten, the shipped ones are all there is.
bool ActivityEntityBase::PrepareDelivery() {
  if (initedFromServer_) return true;
  if (!ActivityManager::Instance().HasList()) return false;
  if (info_.tables) info_.tables->InitConfig("");
  return true;
}

// The records are marked in the step that pays, so that a game which is closed in between neither loses nor doubles
// anything.
bool ActivityEntityBase::TryPayOwed() {
  ReleaseSettledRecords();
  auto debts = EndedRecords();
  std::erase_if(debts, [](auto& ended) { return ended.owed.empty(); });
  if (debts.empty() || std::exchange(isOwedShown_, true)) return false;
  std::vector<ResData> rewards;
  for (auto& debt : debts) rewards.insert(rewards.end(), debt.owed.begin(), debt.owed.end());
  auto paid = [=, this] {
    GameBIManager::Instance().SendMergeEvent(rewards, info_.owed.itemEvent);
    for (auto& debt : debts) MarkPaid(debt.key);
    ReleaseSettledRecords();
  };
  CommonRewardManager::Instance().PopActivityUnCollectReward(rewards, info_.owed.reason,
                                                             {this, [this] { isOwedShown_ = false; }}, {this, paid});
  return true;
}

// Not before the server has told its times: the phone's clock may be wrong, or the run prolonged, and without its
// record all of it would be won again.
void ActivityEntityBase::ReleaseSettledRecords() {
  if (!initedFromServer_) return;
  for (auto& ended : EndedRecords())
    if (ended.owed.empty()) ReleaseRecord(ended.key);
}

// --- For the debug panel ---

std::int64_t ActivityEntityBase::SetTempEndTime(bool isStep, int seconds) {
  const auto moment = Clock::ServerMs() + seconds * std::int64_t{1000};
  if (!isStep) run_.endTime = moment;
  return moment;
}

void ActivityEntityBase::Clear() {
  ReleaseCurrentRecord();
  Tutorial().CleanGuideList(info_.guides);
  for (auto& popup : info_.popups) CoolingTimeManager::Instance().RemoveCooling(kDaily, std::string(popup.onceADay));
  onChanged();
}

void ActivityEntityBase::AddDebugRows() {
  const DebugRows::Category page{std::string(Guid())};
  page.Command("Clear", "Begin anew", {this, &ActivityEntityBase::Clear});
  page.Command("End", "End in 10 seconds", {this, [this] { SetTempEndTime(false, 10); }});
}
