/*
 * An amount lives in the currency store, in a field of the home save, with an owner registered for
 * a range of ids, or in the bag, and GetRes looks in that order. AddRes limits the count,
 * announces it, books it through the owner or SetRes, and then sends the events that tell of the
 * new amount. ConsumeRes takes the same way without the limit. An owner with a consume function
 * does the booking for its ids itself, and the battle pass refresh here is left out for them.
 */
#include "app/UserData.h"

#include "app/EventResGranted.h"
#include "app/localisation/LocalizationManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "config/tables/MergeConfigManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {
bool IsCurrency(int id) { return id >= ResourceId::Diamond && id <= ResourceId::RareDecoCoin; }

// The sum is made in 64 bits and capped, so INT_MAX + 1 stays INT_MAX instead of overflowing.
int Sum(int a, int b) { return static_cast<int>(std::min<std::int64_t>(std::int64_t{a} + b, INT_MAX)); }

// Merge items, coupons and envelopes are kept one by one. No real reward has so many: a larger number is somebody's
// mistake, in a mail or a table, and would fill the save.
int MostAtOnce(int id) {
  using namespace ResourceId;
  constexpr int kMostThings = 1000;
  const bool isCoupon = id >= ExtraOrderRewardCouponCoin1_5Free_30 && id <= ExtraOrderRewardCouponCoin2Pay_60;
  const bool isEnvelope = id >= CardPackageFreeLevel1 && id <= CardPackagePayLevel5;
  // The conditional binds last, so each of the three cases alone leads to the limit of 1000.
  return !UserData::IsResource(id) || isCoupon || isEnvelope ? kMostThings : INT_MAX;
}
// With 5000 coupons this gives 1000, and with -3 of anything 0.
int CountPaid(const ResData& reward) { return std::clamp(reward.count, 0, MostAtOnce(reward.id)); }
}  // namespace

void RefreshBattlePassTasks(TaskType type, int id, int count) {
  for (auto event : {EventEnum::BATTLE_PASS_TASK_REFRESH, EventEnum::BATTLE_PASS_II_TASK_REFRESH,
                     EventEnum::BATTLE_PASS_III_TASK_REFRESH})
    EventDispatcher::Instance().DispatchEvent(event, {type, id, count});
}

StorageHome& UserData::Home() const { return StorageManager::Instance().GetStorage<StorageHome>(); }

void UserData::RegisterOwner(int firstId, int lastId, Owner owner) {
  owners_.push_back({firstId, lastId, std::move(owner)});
}

const UserData::Owner* UserData::OwnerOf(int id) const {
  // Both ends of a range belong to it, and where ranges overlap the owner registered first is
  // found.
  const auto found = std::ranges::find_if(owners_, [&](auto& o) { return id >= o.firstId && id <= o.lastId; });
  return found == owners_.end() ? nullptr : &found->owner;
}

// --- What the player has ---

int UserData::GetRes(int id) const {
  auto& home = Home();
  if (IsCurrency(id)) {
    // A currency that the save doesn't hold yet counts as 0; SetRes creates it when it first
    // writes.
    const auto amount = home.currency.Get(GetCurrencyKey(id));
    return amount ? amount->GetValue() : 0;
  }
  if (id == ResourceId::Exp) return home.exp;
  if (id == ResourceId::BagToken) return home.bagToken;
  // An owner without a get function leaves its amounts in the bag.
  if (auto* owner = OwnerOf(id); owner && owner->get) return owner->get(id);
  return home.bag.Get(id);
}

bool UserData::CanAfford(const std::vector<ResData>& costs) const {
  return std::ranges::all_of(costs, [&](auto& cost) { return CanAfford(cost); });
}

int UserData::GetTotalDecoCoin() const { return Home().totalDecoCoin; }

// --- Changes ---

ResData UserData::Payable(ResData reward) {
  const int count = CountPaid(reward);
  if (reward.count == count) return reward;
  Log::Error("{0} of {1} can't be right, so the player gets {2}", reward.count, reward.id, count);
  reward.count = count;
  return reward;
}

void UserData::SetRes(int id, int count, const Reason& reason) {
  if (auto* owner = OwnerOf(id); owner && owner->consume) return owner->add(id, count, reason, true);
  auto& home = Home();
  // The old amount is read before the write, so that the report carries the real change: with 30
  // diamonds, setting -5 stores 0 and reports -30.
  const int before = GetRes(id), now = std::max(count, 0);
  if (IsCurrency(id))
    home.currency.GetOrAdd(GetCurrencyKey(id))->SetValue(now);
  else if (id == ResourceId::Exp)
    home.exp = now;
  else if (id == ResourceId::BagToken)
    home.bagToken = now;
  else
    home.bag.Set(id, now);
  GameBIManager::Instance().SendItemChangeEvent(id, now - before, static_cast<std::uint64_t>(GetRes(id)), reason);
}

void UserData::ConsumeRes(int id, int count, const Reason& reason) {
  if (auto* owner = OwnerOf(id); owner && owner->consume) {
    owner->consume(id, count, reason);
  } else {
    // A shortage isn't refused here: with 10 held, consuming 30 leaves 0, yet the tasks and events
    // still carry 30. Callers settle with CanAfford beforehand whether the player has enough.
    SetRes(id, GetRes(id) - count, reason);
    RefreshBattlePassTasks(TaskType::Consume, id, count);
  }
  auto& events = EventDispatcher::Instance();
  events.SendEventImmediately(EventUserDataConsumeRes(id, count));
  events.DispatchEvent(EventEnum::ConsumeRes, {id, count});
  events.DispatchEventImmediately(EventEnum::UserDataUpdate, {id});
}

void UserData::ConsumeRes(const std::vector<ResData>& costs, const Reason& reason) {
  for (auto& cost : costs) ConsumeRes(cost, reason);
}

void UserData::AddRes(int id, int count, const Reason& reason, bool isEvent, bool isIgnore) {
  // Everything below works with the limited count. A negative one becomes 0, so AddRes can't take
  // anything away.
  count = Payable({id, count}).count;
  auto& events = EventDispatcher::Instance();
  // This goes out before anything is booked, so a listener that asks GetRes at this moment still
  // sees the old amount. EventUserDataAddRes comes after the booking.
  events.SendEventImmediately(EventResGranted({id, count}, reason));
  // Things that aren't resources go to the board's function and leave here, without the task
  // refresh and the AddRes events below.
  if (!IsResource(id)) {
    if (!addRewardItem) Log::Error("no board takes item {0}", id);
    addRewardItem(id, count);
    ++grants_;
    if (isEvent) events.DispatchEventImmediately(EventEnum::MERGE_REWARD_REFRESH);
    return;
  }
  auto* owner = OwnerOf(id);
  if (owner && owner->add)
    owner->add(id, count, reason, isEvent);
  else
    SetRes(id, Sum(GetRes(id), count), reason);
  ++grants_;

  // isIgnore quiets a grant but doesn't stop it. Coins then count for no task and send no AddCoin,
  // and for any resource the AddRes event is left out.
  const bool earned = id != ResourceId::Coin || !isIgnore;
  if (earned && !(owner && owner->consume)) RefreshBattlePassTasks(TaskType::GetRes, id, count);
  if (earned && id == ResourceId::Coin) events.DispatchEventImmediately(EventEnum::AddCoin, {count, reason});
  events.SendEventImmediately(EventUserDataAddRes(id, count));
  if (!isIgnore) events.DispatchEvent(EventEnum::AddRes, {id, count});
}

void UserData::AddRes(const std::vector<ResData>& rewards, const Reason& reason) {
  for (auto& reward : rewards) AddRes(reward, reason);
}

std::vector<ResData> UserData::AfterExchange(const std::vector<ResData>& rewards) const {
  // Replacements wait in their own list until all rewards have been looked through, so they can
  // also join a reward that stands later in the input. They aren't offered for exchange again.
  std::vector<ResData> result, exchanged;
  for (auto reward : rewards) {
    reward.count = CountPaid(reward);
    auto* owner = OwnerOf(reward.id);
    // No value means that the reward stays; an empty list makes it vanish without a replacement.
    const auto instead = owner ? owner->exchange(reward) : std::nullopt;
    if (instead)
      exchanged.insert(exchanged.end(), instead->begin(), instead->end());
    else
      result.push_back(reward);
  }
  for (auto& reward : exchanged) {
    // If 5 of an id are kept and an exchange brings 3 more, one entry of 8 results. Rewards that
    // were kept stay separate even when they share an id.
    const auto same = std::ranges::find(result, reward.id, &ResData::id);
    if (same == result.end())
      result.push_back(reward);
    else
      same->count = Sum(same->count, reward.count);
  }
  return result;
}

ResData UserData::InPlaceOf(const ResData& reward) const {
  // Only the first replacement is returned, and the reward itself when nothing comes in its place.
  const auto comes = AfterExchange({reward});
  return comes.empty() ? reward : comes.front();
}

// --- Names and pictures ---

std::string UserData::GetResourceName(int id) {
  return LocalizationManager::Instance().GetLocalizedString("UI_boost_name_" + std::to_string(id));
}
std::string UserData::GetResourceDesc(int id) {
  return LocalizationManager::Instance().GetLocalizedString("UI_boost_desc_" + std::to_string(id));
}

std::string UserData::GetResourceIconName(int id, ResourceSubType size) {
  const auto* item = GlobalConfigManager::Instance().ItemList.Find(id);
  if (!item) return {};
  // A size without a picture of its own in the table falls back on the common image.
  if (size == Big && !item->ImageBig.empty()) return item->ImageBig;
  if (size == Reward && !item->ImageReward.empty()) return item->ImageReward;
  return item->Image;
}

std::shared_ptr<Sprite> UserData::GetResourceIcon(int id, ResourceSubType size) {
  // Resources and merge items have separate tables and atlases, so the id decides which pair is
  // used. An item that its table doesn't know gives null.
  if (IsResource(id)) return LoadAsset<Sprite>("CoomonAtlas/" + GetResourceIconName(id, size));
  const auto* item = MergeConfigManager::Instance().GetItemConfig(id);
  return item ? LoadAsset<Sprite>("MergeIconAtlas/" + item->Image) : nullptr;
}
