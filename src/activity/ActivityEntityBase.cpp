/*
 * Carries a live event from the server's announcement to the payment of what is left over.
 * InitFromServerData takes in a run, and BeginRun makes its record and calls OnRunBegun once the
 * player may take part. From then on UpdateActivityState compares the present phase with the last
 * one and reacts to the change, while TryPopup and TryEnd open windows for the popup queue. The
 * phase is worked out anew from the clock, the run and the player's level at each question; phase_
 * only remembers what was last seen, to notice a change.
 */
#include "activity/ActivityEntityBase.h"

#include "activity/ActivityManager.h"
#include "activity/EventItems.h"
#include "app/CoolingTimeManager.h"
#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "config/tables/Table.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/rewards/CommonRewardManager.h"
#include "engine/core/ServerClock.h"
#include "framework/DebugRows.h"
#include "framework/helpers/CommonUtils.h"
#include "orders/BaseOrderController.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "story/MergeGuideLogic.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"
#include "ui/popups/AutoPopUIManager.h"

namespace {

constexpr std::int64_t kHourMs = 3'600'000;
constexpr auto kDaily = CoolingTimeManager::OtherDay;

std::int64_t LeftUntil(std::int64_t moment) { return std::max<std::int64_t>(0, moment - Clock::ServerMs()); }

Ref<Node> EntryOnScreen(std::string_view key) {
  const auto entry = Entries().GetDynamicEntry(key);
  return entry && entry->ActiveInScene() ? entry : nullptr;
}

// The phone's clock is believed for a while, and may have been put forward.
bool HasServerPassed(std::int64_t moment) {
  const auto told = ServerClock::LastServerMs();
  return told == 0 || told >= moment;
}

}  // namespace

// --- The run ---

ActivityRun ActivityRun::Around(std::string_view type, double hoursGone, double hoursLeft) {
  // With 1.5 hours gone and 2 left, the start lies 5,400,000 ms back and the end 7,200,000 ms
  // ahead. The start is part of the id, so a call at another moment gives another run with a
  // record of its own.
  const auto start = Clock::ServerMs() - std::llround(hoursGone * kHourMs);
  const auto end = Clock::ServerMs() + std::llround(hoursLeft * kHourMs);
  return {Format("{0}-{1}", {type, start}), std::string(type), start, end, end};
}

ActivityEntityBase::ActivityEntityBase(ActivityInfo info) : info_(std::move(info)) {
  // Another save may lack what OnRunBegun makes, so the next BeginRun has to call it again.
  StorageManager::Instance().onRebuild += {this, [this] { hasBegun_ = false; }};
}

std::string ActivityEntityBase::StorageKeyOf(std::string_view activityId) const {
  return std::string(info_.keyPrefix).append(activityId);
}

bool ActivityEntityBase::GoesOn(const ActivityRun& run) const { return run.IsOpen() && HasRecordOf(run.id); }

void ActivityEntityBase::InitFromServerData(ActivityRun run) {
  // The tables come first, because the hooks that BeginRun calls may read them.
  if (info_.tables) info_.tables->InitConfig(run.config);
  // The same run may be announced again. It then keeps its phase and isn't begun twice; only
  // another id starts from Closed.
  if (run.id != run_.id) {
    phase_ = Phase::Closed;
    hasBegun_ = false;
  }
  run_ = std::move(run);
  // An event that doesn't show its preheat simply starts later: with 24 hours of it, a start at
  // hour 0 becomes hour 24. PreheatEnd adds nothing in that case, so the hours aren't counted
  // twice.
  if (!info_.showsPreheat) run_.startTime += PreheatMs();
  initedFromServer_ = true;
  BeginRun();
  ReleaseSettledRecords();
  onChanged();
}

bool ActivityEntityBase::MayBegin() const {
  return IsOpened() && FunctionUnlock::IsOpen(info_.unlock) && !WaitsForEndedRun();
}

void ActivityEntityBase::BeginRun() {
  const bool mayBegin = MayBegin();
  // Called even when the run may not begin, since the times of a record that exists must still
  // follow the server. It also comes before OnRunBegun, which can then count on the record.
  KeepRecord(mayBegin);
  if (!mayBegin || hasBegun_) return;
  hasBegun_ = true;
  OnRunBegun();
}

// --- Time ---

Phase ActivityEntityBase::GetPhase() const {
  const auto now = Clock::ServerMs();
  // The end is tested first, because MayBegin is false after it and would turn Over into Closed.
  // So a run is also Over for a player who never reached its level.
  if (initedFromServer_ && (run_.manualEnd || now >= run_.endTime)) return Phase::Over;
  if (!MayBegin() || !IsReady()) return Phase::Closed;
  return info_.showsPreheat && now <= PreheatEnd() ? Phase::Preheat : Phase::Running;
}

bool ActivityEntityBase::IsOpenForPlayer() const {
  const auto phase = GetPhase();
  return phase == Phase::Preheat || phase == Phase::Running;
}

bool ActivityEntityBase::LeavesNoItems() const {
  // Without word of a run, its items may go only once the server's list has come and the save
  // knows of no run that still lasts.
  if (!initedFromServer_) return ActivityManager::Instance().HasList() && !HasOpenRecord();
  return GetPhase() == Phase::Over || Clock::ServerMs() <= run_.startTime;
}

std::int64_t ActivityEntityBase::GetActivityLeftTime() const { return LeftUntil(run_.endTime); }
std::int64_t ActivityEntityBase::GetActivityRewardLeftTime() const { return LeftUntil(run_.rewardEndTime); }

std::string ActivityEntityBase::GetActivityLeftTimeString() const {
  return CommonUtils::FormatLongToTimeStr(GetActivityLeftTime());
}

std::string ActivityEntityBase::CountDown() const {
  if (!IsPreheating()) return GetActivityLeftTimeString();
  return CommonUtils::FormatLongToTimeStr(LeftUntil(PreheatEnd()));
}

std::int64_t ActivityEntityBase::PreheatEnd() const { return run_.startTime + (info_.showsPreheat ? PreheatMs() : 0); }

bool ActivityEntityBase::IsSkipActivityPreheating() {
  return StorageManager::Instance().GetStorage<StorageHome>().skipActivityPreheating;
}

int ActivityEntityBase::GetDayNum(std::int64_t stamp) const {
  // Part of a day is dropped: 47 hours after the start give 1. A stamp less than a day before the
  // start also gives 0.
  return static_cast<int>(((stamp > 0 ? stamp : Clock::ServerMs()) - run_.startTime) / (24 * kHourMs));
}

bool ActivityEntityBase::IsOpenUntil(std::int64_t end) const {
  const auto now = Clock::ServerMs();
  // Both bounds are exclusive, so a run isn't open yet in the very millisecond of its start.
  // LeavesNoItems counts that moment as before the start too.
  return initedFromServer_ && !run_.manualEnd && now > run_.startTime && now < end &&
         ActivityManager::Instance().IsActivityResourcesDownloaded(run_.id);
}

std::int64_t ActivityEntityBase::PreheatMs() const {
  // Negative hours count as none.
  return IsSkipActivityPreheating() ? 0 : std::max(0, PreheatHours()) * kHourMs;
}

void ActivityEntityBase::UpdateActivityState() {
  if (!initedFromServer_) return;
  // Goes before GetPhase, so that the record is there when IsReady is asked.
  BeginRun();
  const auto before = phase_;
  phase_ = GetPhase();
  // Stands above the early return on purpose: it is done at each call while the event runs, not
  // just when the phase changes.
  if (info_.owns.itemType && phase_ == Phase::Running) EventItems::BringBack(Guid(), run_.id);
  if (phase_ == before) return;
  if (phase_ == Phase::Over) ClearItems();
  // A run that was already over when first seen goes from Closed to Over, and asks for nothing.
  if (phase_ == Phase::Over && before != Phase::Closed) ActivityManager::Instance().AskSoon();
  OnPhase(before, phase_);
  onChanged();
}

void ActivityEntityBase::ClearItems() {
  if (info_.owns.itemType && LeavesNoItems()) EventItems::ClearAway(Guid(), *info_.owns.itemType);
}

// --- Payments ---

bool ActivityEntityBase::Buy(int shopId, Origin origin) const {
  if (origin.activityId.empty()) origin.activityId = run_.id;
  // The goods are written into the payment now, so PrepareDelivery hands over what was offered
  // even if the tables have changed since. If no pack is found, the goods stay empty and are
  // looked up again at delivery.
  origin.pack = PackOf(shopId, origin).value_or(PackGoods());
  return StoreHooks::Instance().purchase(shopId, std::move(origin));
}

// A run may bring its own tables. For one that the server has forgotten, the shipped ones are all there is.
bool ActivityEntityBase::PrepareDelivery(Purchase& purchase) {
  // Until the list has come, nobody can tell whether the server still knows the run, and so which
  // tables count.
  if (!initedFromServer_ && !ActivityManager::Instance().HasList()) return false;
  if (!initedFromServer_ && info_.tables) info_.tables->InitConfig("");
  auto& origin = purchase.origin;
  if (!origin.pack.goods.empty()) return true;

  auto pack = PackOf(purchase.row.Id, origin);
  // No pack at all is a valid answer, and the purchase goes on with empty goods. A pack without
  // goods means that the product wasn't found.
  const auto isUnknown = [&] { return pack && pack->goods.empty(); };
  if (isUnknown() && initedFromServer_ && info_.tables) {
    info_.tables->InitConfig("");
    pack = PackOf(purchase.row.Id, origin);
    // The shipped tables were loaded for this one look-up; the current run goes on with its own.
    info_.tables->InitConfig(run_.config);
  }
  if (isUnknown()) {
    Log::Error("no pack of {0} is sold as product {1}", info_.guid, purchase.row.Id);
    return false;
  }
  origin.pack = pack.value_or(PackGoods());
  return true;
}

// --- Entries ---

// The step's position has the number of its target.
bool ActivityEntityBase::CheckEntryGuide(const ActivityInfo::Entry& entry) {
  return MergeGuideLogic::CheckEntry(entry.key, static_cast<GuideTriggerPosition>(entry.guide));
}

Ref<Node> ActivityEntityBase::FlyTarget(int) const {
  // The order of the entries is their priority.
  for (auto& entry : info_.entries)
    if (const auto node = EntryOnScreen(entry.key)) return node;
  return nullptr;
}

Task<> ActivityEntityBase::FlyTo(std::string_view key, int item, Vec3 from, double seconds, double delay) {
  const auto entry = EntryOnScreen(key);
  if (!entry) co_return;
  const Signal landed;
  const Flight flight{.seconds = seconds, .delay = delay, .toScale = 0.6f, .trail = true};
  FlyGameObjectManager::Instance().FlyObject(item, from, entry, flight, [landed] { landed.Complete(); });
  co_await landed;
}

void ActivityEntityBase::ScrollTo(std::string_view key) {
  constexpr float kFromLeft = 220;
  auto* strip = BaseOrderController::Instance();
  const auto entry = EntryOnScreen(key);
  if (strip && entry) strip->ScrollTo(entry.get(), kFromLeft);
}

// --- Windows ---

// Another look of a window is served as the one that the row names.
UIWindow* ActivityEntityBase::Open(std::string_view path, const Args& args) const {
  auto& windows = UIManager::Instance();
  const auto actual = PathOf(path);
  // Another look has no row of its own, so it gets a copy of this one under its path before it is
  // opened.
  if (auto* row = windows.FindWindowMeta(path)) windows.AddWindowMeta(actual, WindowInfo(*row));
  return windows.OpenWindow(actual, args);
}

void ActivityEntityBase::OpenWindow() const {
  // Finds the first poster that can join. A player who has joined, or an event without such a
  // poster, goes straight to the main window.
  const auto start = std::ranges::find_if(info_.posters, [](auto& poster) { return poster.joins != Poster::Never; });
  Open(IsJoined() || start == info_.posters.end() ? info_.mainWindow : start->path);
}

void ActivityEntityBase::AfterPoster(const Poster& poster, bool byButton) {
  if (!LetsJoin(poster, byButton)) return;
  // A guide that starts takes the place of the main window.
  const bool isGuided = poster.guide && Tutorial().Trigger(*poster.guide);
  if (!isGuided) Open(info_.mainWindow);
}

bool ActivityEntityBase::LetsJoin(const Poster& poster, bool byButton) const {
  const bool joins = poster.joins == Poster::AtEveryClosing || (poster.joins == Poster::AtItsButton && byButton);
  return joins && IsRunning();
}

// All that a step of the popup queue may lead to.
std::vector<std::string> ActivityEntityBase::WindowsWith(const std::vector<std::string_view>& more) const {
  std::vector<std::string> windows{std::string(UINameConst::UIPopupReward),
                                   std::string(UINameConst::UIPopupActivityUnCollectReward)};
  auto add = [&](std::string_view path) {
    if (!path.empty()) windows.push_back(PathOf(path));
  };
  add(info_.mainWindow);
  add(info_.leaderboard);
  for (auto& poster : info_.posters) add(poster.path);
  for (auto& popup : info_.popups) add(popup.path);
  for (auto path : more) add(path);
  return windows;
}

// --- Popups ---

std::optional<std::vector<std::string>> ActivityEntityBase::TryPopup(std::string_view step) {
  UpdateActivityState();  // the player may have reached the event's level within this second
  const bool isAtHome = SceneFsm::Instance().IsInSceneHome();
  // The order of the rows is their priority, and one that fails to open lets the next try. The
  // day's stamp is set only after a window has opened, so a failed attempt doesn't use up the day.
  for (auto& popup : info_.popups) {
    if (popup.step != step || (popup.onlyAtHome && !isAtHome) || !IsDue(popup)) continue;
    const bool hasOpened = OpenPopup(popup);
    if (!hasOpened) continue;
    if (!popup.onceADay.empty())
      CoolingTimeManager::Instance().UpdateCoolTime(kDaily, std::string(popup.onceADay), CommonUtils::GetTimeStamp());
    return WindowsWith(popup.waitsFor);
  }
  return std::nullopt;
}

bool ActivityEntityBase::IsDue(const Popup& popup) const {
  if (!IsOpenForPlayer() || GetPhase() != popup.phase) return false;
  // Names the audience that is shut out: for a player who has joined, that is NotJoined. A popup
  // with neither value passes for both.
  if (popup.audience == (IsJoined() ? Popup::NotJoined : Popup::Joined)) return false;
  // Without a cooling key a popup comes at every chance until the player joins, and never
  // afterwards.
  if (popup.onceADay.empty()) return !IsJoined();
  return !CoolingTimeManager::Instance().IsCooling(kDaily, std::string(popup.onceADay));
}

// --- After the end ---

std::optional<std::vector<std::string>> ActivityEntityBase::TryEnd() {
  UpdateActivityState();
  ReleaseSettledRecords();
  const bool hasOpened = ShowEnd();
  if (!hasOpened) return std::nullopt;
  return WindowsWith(info_.owed.waitsFor);
}

void ActivityEntityBase::QueueEnd() {
  if (!SceneFsm::Instance().ClientLogin) return;  // the popups of the login will come to it
  auto& queue = AutoPopUIManager::Instance();
  const auto paths = WindowsWith(info_.owed.waitsFor);
  const AutoPopUIManager::Windows windows(paths.begin(), paths.end());
  queue.PopCustomUI({}, windows);  // opens nothing, and lasts while one of them is still open
  queue.PopCustomUI({this, [this] { TryEnd(); }}, windows);
}

// The records are marked in the step that pays, so that a game which is closed in between neither loses nor doubles
// anything.
bool ActivityEntityBase::ShowEnd() {
  auto debts = EndedRuns();
  // What several runs owe is paid in one window. While that is up, isOwedShown_ keeps a second one
  // from offering the same rewards.
  std::erase_if(debts, [](auto& ended) { return ended.owed.empty(); });
  if (debts.empty() || isOwedShown_) return false;
  isOwedShown_ = true;
  std::vector<ResData> rewards;
  for (auto& debt : debts) rewards.insert(rewards.end(), debt.owed.begin(), debt.owed.end());
  // Holds copies of the rewards and debts, so the runs marked as paid are exactly those whose
  // rewards were shown, whatever the save says by then.
  auto paid = [=, this] {
    if (info_.owed.tellsOnlyIds)
      ReportItemIds(rewards, info_.owed.itemEvent);
    else
      GameBIManager::Instance().SendMergeEvent(rewards, info_.owed.itemEvent);
    for (auto& debt : debts) MarkPaid(debt.activityId);
    ReleaseSettledRecords();
  };
  CommonRewardManager::Instance().PopActivityUnCollectReward(rewards, info_.owed.reason,
                                                             {this, [this] { isOwedShown_ = false; }}, {this, paid});
  return true;
}

void ActivityEntityBase::ReportItemIds(const std::vector<ResData>& rewards, MergeEventType type) {
  // Resources such as these aren't merge items and are left out.
  for (auto& reward : rewards)
    if (!UserData::IsResource(reward.id))
      GameBIManager::Instance().SendMergeEvent({.type = type, .itemAId = reward.id});
}

// A run that is over may go on after all, and without its record all of it would be won again. So records stay until
// another run is open, and the server's clock has passed their end: the phone's may be wrong.
void ActivityEntityBase::ReleaseSettledRecords() {
  if (!IsOpened()) return;
  for (auto& ended : EndedRuns()) {
    // The current run keeps its record even when it is settled, as the player is still in it.
    if (ended.activityId == run_.id) continue;
    // A payment that is still open names this run, and its delivery may need the record.
    const bool awaitsPayment = StoreHooks::Instance().hasOpenPayment(ended.activityId);
    if (ended.isSettled && HasServerPassed(ended.endTime) && !awaitsPayment) ReleaseRecord(ended.activityId);
  }
}

// --- For the debug panel ---

std::int64_t ActivityEntityBase::SetTempEndTime(bool isStep, int seconds) {
  const auto moment = Clock::ServerMs() + seconds * std::int64_t{1000};
  if (isStep) return moment;
  // Lasts until InitFromServerData next replaces the run.
  run_.endTime = moment;
  UpdateActivityState();
  return moment;
}

void ActivityEntityBase::SetTempPreheatEnd(int seconds) {
  // Moves the start by the gap between the wanted and the present end of the preheat. If that
  // would end in 50 seconds and 10 are asked for, the start goes back by 40.
  run_.startTime += Clock::ServerMs() + seconds * std::int64_t{1000} - PreheatEnd();
  UpdateActivityState();
}

void ActivityEntityBase::Clear() {
  ReleaseAllRecords();
  // Must be reset before UpdateActivityState, which then begins the open run afresh, with a new
  // record and OnRunBegun.
  hasBegun_ = false;
  Tutorial().CleanGuideList(info_.guides);
  for (auto& popup : info_.popups) CoolingTimeManager::Instance().RemoveCooling(kDaily, std::string(popup.onceADay));
  UpdateActivityState();
  onChanged();
}

void ActivityEntityBase::AddDebugRows() {
  const DebugRows::Category page{std::string(info_.debug.category)};
  auto add = [&](const ActivityInfo::Debug::Command& command, Callback<void()> run) {
    // A row of the event that gives a command no name leaves it out of the panel.
    if (!command.name.empty()) page.Command(command.name, command.label, std::move(run)).closes = command.closes;
  };
  // Clear and EndSoon are virtual, so the commands reach an event's own version of them.
  add(info_.debug.reset, {this, [this] { Clear(); }});
  add(info_.debug.end, {this, [this] { EndSoon(); }});
  add(info_.debug.show, {this, [this] { Open(info_.mainWindow); }});
  add(info_.debug.console, {this, [this] { LogState(); }});
}

void ActivityEntityBase::LogState() const {
  Log::Note("界面 {0}", PathOf(info_.mainWindow));                      // window
  Log::Note("活动GUID {0}", Guid());                                    // type
  Log::Note("活动是否开启 {0}", FunctionUnlock::IsOpen(info_.unlock));  // whether the player has its level
  Log::Note("获取到服务器信息 {0}", RecordAsJson());                    // record
}
