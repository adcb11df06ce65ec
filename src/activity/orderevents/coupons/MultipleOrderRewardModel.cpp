/*
 * Moves coupons through three saved lists: held pay coupons, waiting free ones and the running
 * one. A grant stamps the day and puts the coupon in the list its row asks for; using a pay coupon
 * moves it behind the free ones. UpdateStorage does the rest: it drops what has lapsed, ends what
 * has run out and starts the next on the board. It runs after each grant and use, on entering the
 * board and each second once the game has logged in. Orders read the resulting factor through
 * RewardFactor.
 */
#include "activity/orderevents/coupons/MultipleOrderRewardModel.h"

#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "config/tables/GlobalConfigManager.h"
#include "framework/DebugRows.h"
#include "framework/helpers/XUtility.h"
#include "orders/BaseOrderManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {

using Coupon = StorageMultipleOrderRewardItem;
using Coupons = std::vector<CouponPtr>;

constexpr std::int64_t kHourMs = 3'600'000, kDayMs = 24 * kHourMs;

auto& Rows() { return GlobalConfigManager::Instance().MultipleOrderRewardConfigList; }
// Listeners run inside this call and read the lists, so a change must be complete before it is
// told.
void Tell(const BaseEvent& event) {
  Guarded(event.type, [&] { EventDispatcher::Instance().SendEventImmediately(event); });
}

// Moves the clock back by the row's first hour, so that plain division by a day counts days that
// begin at that hour. With 8, the time 07:59 UTC still belongs to the day before.
std::int64_t SinceFirstDay(const CouponRow& row) { return Clock::ServerMs() - row.EachDayRefreshTime * kHourMs; }
std::int64_t EndOf(const Coupon& coupon) { return static_cast<std::int64_t>(coupon.endTime()); }

// A coupon whose row an update has taken away is gone too, but not while the table may yet bring the row. One of a
// later day only tells that the clock has fallen back.
bool HasLapsed(const Coupon& waiting) {
  auto* row = Rows().Find(waiting.couponId);
  // A coupon of day 100 lapses once its row's day is 101. One of day 102 stays.
  return row ? waiting.dayId < MultipleOrderRewardUtils::GetDayId(*row) : !Rows().MayHave(waiting.couponId);
}

void DropLapsed(StorageList<Coupon>& waiting) {
  // The loop goes over a copy of the list, since Remove changes the list itself.
  for (auto& coupon : Coupons(waiting()))
    if (HasLapsed(*coupon)) waiting.Remove(coupon);
}

std::string TimesOf(const Coupon& coupon) {
  auto text = [](std::uint64_t ms) { return XUtility::GetTimeStampStr(static_cast<std::int64_t>(ms / 1000)); };
  return Format("startTime:{0} endTime:{1}", {text(coupon.startTime), text(coupon.endTime)});
}

}  // namespace

// --- Days ---

int MultipleOrderRewardUtils::GetDayId(const CouponRow& row) { return static_cast<int>(SinceFirstDay(row) / kDayMs); }

std::int64_t MultipleOrderRewardUtils::GetCurDayLeftTime(const CouponRow& row) {
  // With a refresh at 8, midnight is 16 hours into the row's day, which leaves 8. At the very
  // start of a day the whole day is left, not 0.
  return kDayMs - SinceFirstDay(row) % kDayMs;
}

std::int64_t MultipleOrderRewardUtils::GetLeftTime(const Coupon& coupon) {
  // A started coupon has a fixed end. One that waits has until its row's day is over, and 0 if it
  // has lapsed or has no row.
  if (coupon.isStart) return std::max<std::int64_t>(0, EndOf(coupon) - Clock::ServerMs());
  auto* row = Rows().Find(coupon.couponId);
  return row && !HasLapsed(coupon) ? GetCurDayLeftTime(*row) : 0;
}

// --- What the player has ---

MultipleOrderRewardModel::MultipleOrderRewardModel()
    : save_(StorageManager::Instance().GetStorage<StorageHome>().multipleOrderReward) {
  auto& events = EventDispatcher::Instance();
  // Entering the board starts a waiting coupon at once instead of at the next second.
  events.AddEvent<EventEnterFsmState>({this, &MultipleOrderRewardModel::AutoStartFreeCoupon});
  events.AddEvent<EventFinishOrder>({this, &MultipleOrderRewardModel::SendCompleteTaskBi});
}

const CouponRow* MultipleOrderRewardModel::Config(int id) { return Rows().Find(id); }

CouponPtr MultipleOrderRewardModel::RunningCoupon() const {
  // StartCoupon is called only when this list is empty, so its front is the one that runs.
  return save_.curCouponList.empty() ? nullptr : save_.curCouponList().front();
}

CouponPtr MultipleOrderRewardModel::NextPayCoupon() const {
  return save_.payCouponList.empty() ? nullptr : save_.payCouponList().back();
}

// Running coupons are left out, so the wallet's count falls when a coupon starts, not when it
// ends.
int MultipleOrderRewardModel::GetLeftCoupon(int id) const {
  auto isOne = [id](auto& coupon) { return coupon->couponId == id; };
  return static_cast<int>(std::ranges::count_if(save_.freeCouponList, isOne) +
                          std::ranges::count_if(save_.payCouponList, isOne));
}

// Gains are added, not multiplied: factors of 2 and 1.5 together give 1 + 1 + 0.5 = 2.5. Without a
// matching coupon the factor is 1.
float MultipleOrderRewardModel::GetMultiValue(MultipleOrderRewardType type) const {
  float factor = 1;
  for (auto& coupon : save_.curCouponList) {
    auto* row = Config(coupon->couponId);
    if (!row) continue;
    // Types and values are paired by position, and an entry without its partner in the other
    // column is passed over.
    for (std::size_t i = 0; i < std::min(row->MultiType.size(), row->MultiValue.size()); ++i)
      if (row->MultiType[i] == static_cast<int>(type)) factor += row->MultiValue[i] - 1;
  }
  return factor;
}

// --- Coming and going ---

void MultipleOrderRewardModel::AddCoupon(int id, int count, const std::string& reason) {
  auto* row = Config(id);
  if (!row) return Log::Error("The coupon {0} has no row", id);
  auto& list = row->CanKeep ? save_.payCouponList : save_.freeCouponList;
  for (int i = 0; i < count; ++i) {
    auto& coupon = *list.AddNew();
    coupon.couponId = id;
    // The day is that of the grant. It stays with the coupon when a pay coupon moves to the free
    // list, so using one late doesn't lengthen its life.
    coupon.dayId = MultipleOrderRewardUtils::GetDayId(*row);
  }
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventMultipleCouponGet,
                                          Format("couponId:{0} count:{1}", {id, count}), reason);
  Tell(EventMultipleOrderRewardGetNewCoupon(row));
  // On the board, a free coupon can start within this call if none is running.
  UpdateStorage();
}

void MultipleOrderRewardModel::UsePayCoupon() {
  // This pointer keeps the coupon alive between leaving one list and joining the other.
  const auto coupon = NextPayCoupon();
  if (!coupon) return;
  save_.payCouponList.Remove(coupon);
  save_.freeCouponList.Add(coupon);
  // Sent after the move, so that the tile counts one coupon less when it hears of it.
  Tell(EventMultipleOrderRewardEnd(Config(coupon->couponId)));
  UpdateStorage();
}

void MultipleOrderRewardModel::UpdateStorage() {
  // The order matters. Lapsed coupons go first, so that none of them can be started below, and the
  // expired one goes before the check for a running coupon, so that the next starts in the same
  // call.
  DropLapsed(save_.freeCouponList);
  DropLapsed(save_.payCouponList);
  EndExpired();
  const bool isOnBoard = SceneFsm::Instance().GetCurrSceneType() == StatusType::Game;
  if (!isOnBoard || RunningCoupon() || save_.freeCouponList.empty()) return;
  const auto next = save_.freeCouponList[0];
  // While the row may still be loading, the coupon keeps its place and a later update tries again.
  if (auto* row = Config(next->couponId)) StartCoupon(next, *row);
}

// --- Hooks ---

// While the game loads, the clock may still be the phone's.
void MultipleOrderRewardModel::OnSecond() {
  if (SceneFsm::Instance().ClientLogin) UpdateStorage();
}

float MultipleOrderRewardModel::RewardFactor(int resource) const {
  // Other resources keep the factor 1, even if the running coupon's row names further types.
  return resource == ResourceId::Coin ? GetMultiValue(MultipleOrderRewardType::Coin) : 1;
}

// A tester gets a coupon by its id, sets the seconds that the running one has left, or throws all away.
void MultipleOrderRewardModel::AddDebugRows() {
  const DebugRows::Category page{"任务翻倍券"};
  const auto id = page.Input<int>("CouponId", "券Id");
  auto give = [id, this] {
    if (IsCouponId(*id)) AddCoupon(*id, 1, "Debug");
  };
  auto secondsLeft = [this] {
    const auto coupon = RunningCoupon();
    return coupon ? static_cast<int>(MultipleOrderRewardUtils::GetLeftTime(*coupon) / 1000) : 0;
  };
  auto setSecondsLeft = [this](int seconds) {
    // Only the end moves. The regular update then ends the coupon as if its time had passed.
    if (const auto coupon = RunningCoupon())
      coupon->endTime = static_cast<std::uint64_t>(Clock::ServerMs() + seconds * std::int64_t{1000});
  };
  page.Command("ResetExtraOrderRewardCoupon", "获取券", {this, give});
  page.Value<int>("CurCouponLeftTime", "当前券剩余时间(秒)", {this, secondsLeft}, {this, setSecondsLeft});
  page.Command("CleanStorage", "清空所有券", {this, [this] { ClearStorage(save_); }});
}

// --- Steps ---

void MultipleOrderRewardModel::EndExpired() {
  for (auto& coupon : Coupons(save_.curCouponList())) {
    // A coupon still runs at the exact millisecond of its end. It is also ended early when its row
    // is known to be gone.
    if (Clock::ServerMs() <= EndOf(*coupon) && Rows().MayHave(coupon->couponId)) continue;
    save_.curCouponList.Remove(coupon);
    // The coupon is out of the list by now, so the badge finds none and hides. The event's row is
    // null when the row is gone.
    Tell(EventMultipleOrderRewardEnd(Config(coupon->couponId)));
  }
}

void MultipleOrderRewardModel::StartCoupon(const CouponPtr& coupon, const CouponRow& row) {
  const auto now = Clock::ServerMs();
  // The row's time is in seconds. The day's end caps it: 30 minutes begun ten minutes before the
  // row's day is over become 10.
  const auto duration = std::min(row.Time * std::int64_t{1000}, MultipleOrderRewardUtils::GetCurDayLeftTime(row));
  coupon->startTime = static_cast<std::uint64_t>(now);
  coupon->endTime = static_cast<std::uint64_t>(now + duration);
  coupon->isStart = true;
  // Both lists change before the event goes out, because the popup compares the started coupon
  // with the running one.
  save_.freeCouponList.Remove(coupon);
  save_.curCouponList.Add(coupon);
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventMultipleCouponUse, Format("couponId:{0}", {row.Id}),
                                          TimesOf(*coupon));
  Tell(EventMultipleOrderRewardStart(coupon));
}

void MultipleOrderRewardModel::AutoStartFreeCoupon(const EventEnterFsmState* entered) {
  // Scenes other than the board need no update here.
  if (entered && entered->State->Type() == StatusType::Game) UpdateStorage();
}

void MultipleOrderRewardModel::SendCompleteTaskBi(const EventFinishOrder* finished) {
  const auto coupon = RunningCoupon();
  // Orders finished without a running coupon aren't reported.
  if (!finished || !coupon) return;
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventMultipleCouponFinishTask,
                                          std::to_string(coupon->couponId), TimesOf(*coupon), finished->OrderItem->id);
}
