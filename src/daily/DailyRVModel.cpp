/*
 * Runs the shop from one stored record: the id of the list, the place in it, the time it opened,
 * and the counters that set the player's tier. OnOffer turns these into the entry that can be
 * taken now, and TakeOffer sends it down the path for its kind of price. Videos, prices and free
 * gifts end in Grant, while money comes back through PurchaseSuccess. Both move the list on
 * through RVShopFinishItem. An offer carries the opening time of its list, so that an answer
 * arriving after midnight is still paid but leaves the new list alone.
 */
#include "daily/DailyRVModel.h"

#include "app/CoolingTimeManager.h"
#include "app/SceneFsm.h"
#include "app/ServerDay.h"
#include "app/UserData.h"
#include "config/ad/AdConfigHandle.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "economy/AdHooks.h"
#include "economy/Offered.h"
#include "economy/level/ExperenceModel.h"
#include "economy/level/FunctionUnlock.h"
#include "economy/rewards/CommonRewardManager.h"
#include "economy/shortage/BuyResourceManager.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/time/TimeUtils.h"
#include "sdk/save/StorageManager.h"

namespace {

using Entry = DailyRVModel::Entry;

const std::string kPlacement(ADConstDefine::RV_TV_REWARD);  // and the key of the popup's cool-down

AdConfigHandle& Tables() { return AdConfigHandle::Instance(); }

std::int64_t NextLocalMidnight(std::int64_t ms) {
  const auto date = Clock::Local(ms);
  // Counts by the calendar and not by 24 hours, as days with a clock change are shorter or longer.
  // On the 31st this asks for day 32, which FromLocal has to carry into the next month.
  return Clock::FromLocal({.year = date.year, .month = date.month, .day = date.day + 1});
}

std::vector<ResData> RewardsOf(const Entry& entry) { return CommonUtils::FormatReward(entry.RewardID, entry.Amount); }

ItemChangeReasonArgs ReasonOf(const Entry& entry, ItemChangeReason kind) {
  ItemChangeReasonArgs reason = kind;
  reason.data2 = kPlacement;
  reason.data3 = std::to_string(entry.Id);
  return reason;
}

}  // namespace

// --- The day's list ---

bool DailyRVModel::IsUnLock() {
  const auto* common = Tables().GetCommon();
  return common && common->RvshopOpenType == 1 && ExperenceModel::Instance().GetLevel() >= common->RvUnlock;
}

bool DailyRVModel::IsRVShopOpen() { return OnOffer().entry != nullptr; }

std::vector<const Entry*> DailyRVModel::GetCurRVShopList() {
  const auto* list = Tables().GetRvShopListByID(record_.curRVShopListID);
  // Without a stored list, or when the table no longer has it, the list that the tier and level
  // give now stands in.
  if (!list) list = GetRvShopList();
  if (!list) return {};
  std::vector<const Entry*> entries;
  // Ids without a row are left out, so the stored place counts the entries that were found.
  for (const int id : list->List)
    if (auto* entry = AdConfigHandle::GetRVshopResource(id)) entries.push_back(entry);
  return entries;
}

std::string DailyRVModel::GetCurRVShopListRestTimeString() const {
  const auto msLeft = NextLocalMidnight(record_.rVShopOpenTime) - Clock::ServerMs();
  return msLeft > 0 ? TimeSpanExtensions::GetTimeStringByHourMinSec(msLeft / 1000) : "00m00s";
}

void DailyRVModel::LevelPassed4RVShop() {
  // Only for a player without a list; later ones come from UpdateRVShopState.
  if (IsRVShopInCd() || !FunctionUnlock::IsOpen(FuncUnlockType::DailyRv)) return;
  if (!GetCurRVShopList().empty()) RefreshRVShopList();
}

void DailyRVModel::UpdateRVShopState() {
  if (!IsRVShopInCd()) return;
  // A refresh sets the opening time to now, so the check for a far day below then finds nothing to
  // mend.
  if (PlayersDay::IsOver(record_.rVShopOpenTime)) RefreshRVShopList();
  // The clock was ahead. The list stays as it is, but ends tonight and not on that far day.
  if (PlayersDay::IsImpossible(record_.rVShopOpenTime) && !isTaking_) record_.rVShopOpenTime = Clock::ServerMs();
}

void DailyRVModel::RefreshRVShopList() {
  const auto* tiers = Tables().GetRvShopPrice();
  if (!tiers) return;
  // Has to come before isInit is set and gotShopItem is cleared, since the rule is chosen by both.
  const auto* rule = MatchPriceRules();
  if (!record_.isInit) record_.currentPrice = tiers->Start_price;
  record_.isInit = true;
  if (rule) {
    const int highest = std::max(0, static_cast<int>(tiers->Groupid.size()) - 1);
    // With four groups the tier stays within 0 to 3: a rise from 3 remains 3. The max above keeps
    // the upper bound from falling below the lower one when there are no groups.
    record_.currentPrice = std::clamp(record_.currentPrice + rule->Price_change, 0, highest);
    record_.unPayDays = 0;
    record_.payTime = 0;
    record_.lastPriceChange = rule->Price_change;
  }

  const auto* list = GetRvShopList();
  // An id of 0 stands for no list, and the shop is then closed.
  record_.curRVShopListID = list ? list->Id : 0;
  record_.curRVShopListIndex = 0;
  record_.rVShopOpenTime = Clock::ServerMs();
  record_.lastRVShopPopupTime = 0;
  record_.curRVShopGotRecord.Clear();
  record_.gotShopItem.Clear();
  // The new list may pop up at once, even if yesterday's did so a moment ago.
  CoolingTimeManager::Instance().RemoveCooling(CoolingTimeManager::LossTime, kPlacement);
  EventDispatcher::DispatchEvent(EventEnum::M3_RV_SHOP_REFRESH);
}

bool DailyRVModel::Time2PopUpRVShop() {
  if (!EditionHas(Service::Videos) || !SceneFsm::Instance().IsInSceneHome()) return false;
  UpdateRVShopState();  // or yesterday's list would open, and close again within a second
  auto& cooling = CoolingTimeManager::Instance();
  const auto* common = Tables().GetCommon();
  if (!common || !IsRVShopOpen() || cooling.IsCooling(CoolingTimeManager::LossTime, kPlacement)) return false;
  // The cool-down starts with the answer, so ask only when the window will really open. RvshopCD
  // is in seconds, and the LL makes the product 64 bits wide.
  cooling.UpdateCoolTime(CoolingTimeManager::LossTime, kPlacement, Clock::UtcMs(), common->RvshopCD * 1000LL);
  return true;
}

// --- Taking ---

void DailyRVModel::TakeOffer() {
  const auto offer = OnOffer();
  // A second tap while a video plays or rewards are shown must not take the entry twice.
  if (!offer.entry || isTaking_) return;
  switch (offer.entry->ConsumeType) {
    case Video: TakeForAVideo(offer); break;
    case Diamonds:
    case Coins: TakeForItsPrice(offer); break;
    case Free: Grant(offer); break;
    // Nothing is granted here; the goods follow in PurchaseSuccess once the payment is through.
    case Money: StoreHooks::Instance().purchase(offer.entry->ConsumeAmount, {}); break;
  }
}

void DailyRVModel::EndTake() {
  // Cleared before the event, so that a listener can already take the next entry.
  isTaking_ = false;
  onTakeEnded();
}

// Rebuilds the offer from the subject that TakeForAVideo sent along, so the names of the three
// fields must agree. The rewards are paid even when the list has changed since.
void DailyRVModel::PayVideoLate(const Json& subject) {
  const Offer offer{.entry = AdConfigHandle::GetRVshopResource(subject["entry"].Get<int>()),
                    .index = subject["index"].Get<int>(),
                    .listOpenedAt = subject["listOpenedAt"].Get<std::int64_t>()};
  if (offer.entry) Grant(offer);
}

// The one on offer, or else the first in the table.
const Entry* DailyRVModel::SoldAs(int shopId) {
  auto sells = [shopId](const Entry& entry) { return entry.ConsumeType == Money && entry.ConsumeAmount == shopId; };
  const auto* offered = OnOffer().entry;
  return offered && sells(*offered) ? offered : AdConfigExtendConfigManager::Instance().RVshopResourceList.First(sells);
}

std::vector<ResData> DailyRVModel::GoodsOf(int shopId) {
  const auto* entry = SoldAs(shopId);
  return entry ? RewardsOf(*entry) : std::vector<ResData>();
}

// A payment that comes late, when its entry is no longer on offer, moves no list on.
Delivery DailyRVModel::PurchaseSuccess(const Purchase& paid) {
  const auto& product = paid.row;
  const auto& goods = paid.origin.pack.goods;
  const auto* entry = SoldAs(product.Id);
  // The goods come with the purchase and are paid even when no entry is found; the reason is then
  // built from a blank one.
  const auto reason = ReasonOf(entry ? *entry : Entry(), ItemChangeReason::Iap);

  const auto offer = OnOffer();
  // Comparing pointers is enough, because SoldAs returns the very entry on offer when that one
  // sells this product.
  if (entry && entry == offer.entry) {
    // MatchPriceRules later reads this as a list with a purchase.
    record_.gotShopItem.Add(offer.index);
    RVShopFinishItem(offer);
  }
  // The product is captured as a copy, since the popup may close long after `paid` is gone.
  CommonRewardManager::Instance().PopCommonReward(goods, reason, [this, product] {
    EventDispatcher::DispatchEvent(EventEnum::RV_SHOP_PURCHASE, {product});
    onTakeEnded();
    StoreHooks::Instance().onPurchaseShown();
  });
  return Delivery::Done;
}

ResData DailyRVModel::PriceOf(const Entry& entry) {
  switch (entry.ConsumeType) {
    case Diamonds: return {ResourceId::Diamond, entry.ConsumeAmount};
    case Coins: return {ResourceId::Coin, entry.ConsumeAmount};
    default: return {};
  }
}

StorageAdData& DailyRVModel::Record() { return StorageManager::Instance().GetStorage<StorageAd>().adData; }

DailyRVModel::Offer DailyRVModel::OnOffer() {
  if (!IsRVShopInCd()) return {};
  const auto entries = GetCurRVShopList();
  const int index = CurRvShopElementIdx();
  // After the last entry the place equals the size: the list is finished, and the shop counts as
  // closed until the next one.
  if (index < 0 || index >= std::ssize(entries)) return {};
  return {.entry = entries[index], .index = index, .listOpenedAt = record_.rVShopOpenTime};
}

// Of the player's tier, the first list that reaches up to their level.
const AdConfigExtend::RVshopList* DailyRVModel::GetRvShopList() {
  const auto* tiers = Tables().GetRvShopPrice();
  if (!tiers) return AdConfigExtendConfigManager::Instance().RVshopListList.First([](auto&) { return true; });
  if (tiers->Groupid.empty()) return nullptr;
  // A tier that the table no longer has falls back to the first.
  if (record_.currentPrice < 0 || record_.currentPrice >= std::ssize(tiers->Groupid)) record_.currentPrice = 0;
  const auto lists = Tables().GetRvShopListByGroup(tiers->Groupid[record_.currentPrice]);
  // With lists for levels 10, 20 and 30, a player of level 12 gets the one for 20, and one of
  // level 35 the last. The lists must therefore come in rising order.
  for (auto* list : lists)
    if (list->Level >= ExperenceModel::Instance().GetLevel()) return list;
  return lists.empty() ? nullptr : lists.back();
}

// Counts the list that ends as one with or without a purchase, and finds the rule for that.
const AdConfigExtend::RvShopPriceRules* DailyRVModel::MatchPriceRules() {
  const bool hasPaid = !record_.gotShopItem.empty();
  if (hasPaid) {
    record_.unPayDays = 0;
    ++record_.payTime;
  } else if (record_.isInit) {
    ++record_.unPayDays;
  }
  const auto* rule = AdConfigHandle::GetRvShopPriceRules().First([&](const AdConfigExtend::RvShopPriceRules& row) {
    return record_.lastPriceChange == row.Last_price_change && row.Is_pay_last_show == static_cast<int>(hasPaid) &&
           (row.Pay_times <= 0 || record_.payTime == row.Pay_times) && record_.unPayDays == row.Unpay_show_days;
  });
  if (rule) Log::Note("------DailyRv-----匹配到 Rules{0}", rule->Id);  // "has matched rule"
  return rule;
}

void DailyRVModel::TakeForAVideo(const Offer& offer) {
  isTaking_ = true;
  // A skipped video ends the take here; a watched one leaves that to the popup of rewards. The
  // offer is copied, as the list may change while the video plays.
  auto ended = [this, offer](bool watched) {
    if (!watched) return EndTake();
    Grant(offer);
  };
  const Json::Object subject{{"entry", offer.entry->Id}, {"index", offer.index}, {"listOpenedAt", offer.listOpenedAt}};
  AdHooks::Instance().play({.placement = kPlacement, .outer_reward = true, .subject = subject}, ended);
}

void DailyRVModel::TakeForItsPrice(const Offer& offer) {
  const auto price = PriceOf(*offer.entry);
  if (!UserData::Instance().CanAfford(price)) {
    // Nothing has changed yet, so the entry stays on offer while the player gets what is missing.
    BuyResourceManager::Instance().TryShowBuyResource(price.id, price.count, "DailyRvShop");
    return;
  }
  // The analytics have a reason of their own for diamonds alone: coins go under the first one, whatever its name.
  const bool isDiamonds = price.id == ResourceId::Diamond;
  UserData::Instance().ConsumeRes(price, isDiamonds ? ItemChangeReason::RvshopGems : ItemChangeReason::Debug);
  Grant(offer);
}

void DailyRVModel::RVShopFinishItem(const Offer& offer) {
  // Moves on only from the place and the list where the offer was made. A video begun at
  // yesterday's third entry thus doesn't skip today's, and an answer that comes twice moves the
  // list once.
  if (record_.rVShopOpenTime != offer.listOpenedAt || CurRvShopElementIdx() != offer.index) return;
  record_.curRVShopGotRecord.Add(offer.index);
  record_.curRVShopListIndex = offer.index + 1;
  EventDispatcher::DispatchEvent(EventEnum::RV_SHOP_DATA_CHANGE);
}

void DailyRVModel::Grant(const Offer& offer) {
  const auto rewards = RewardsOf(*offer.entry);
  // Set for free and priced entries too, until their popup closes and calls EndTake.
  isTaking_ = true;
  RVShopFinishItem(offer);
  GameBIManager::Instance().SendMergeEvent(rewards, MergeEventType::MergeEventMerge);
  CommonRewardManager::Instance().PopCommonReward(rewards, ReasonOf(*offer.entry, ItemChangeReason::Adv),
                                                  {this, &DailyRVModel::EndTake});
  // Comes last, so that the save already holds the step to the next entry.
  StorageManager::Instance().SaveToLocal();
}
