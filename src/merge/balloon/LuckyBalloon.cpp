/*
 * Decides when a balloon may appear, what it carries, and how it is handed over. Check picks a
 * gift for the player's orders, then decides between that gift and a paid parcel and records the
 * showing. A gift is taken through Take, whether a video or diamonds paid for it, while a parcel
 * goes from Purchase through the shop to PurchaseSuccess. The saved records hold the daily counts,
 * and each is compared with its own last time to tell whether a new day has begun.
 */
#include "merge/balloon/LuckyBalloon.h"

#include "app/CoolingTimeManager.h"
#include "app/ServerDay.h"
#include "app/UserData.h"
#include "config/ad/AdConfigHandle.h"
#include "config/ad/ConsumeExtendManager.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/AdHooks.h"
#include "economy/level/FunctionUnlock.h"
#include "economy/rewards/CommonRewardManager.h"
#include "engine/core/Random.h"
#include "framework/helpers/CommonUtils.h"
#include "merge/MergeManager.h"
#include "merge/MergeNeighbours.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/guide/Guide.h"

using AdConfigExtend::BalloonPack;
using IListExtensions::RandomPickOne;

namespace {

constexpr int kMain = MergeBoardEnum::Main;

StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }

// The counts of parcels begin anew each day.
StorageBalloon& Today() {
  // Resets the stored record itself, so callers can add to the counts at once. showCount is left
  // alone: the rhythm of parcels in Check runs on across days.
  auto& record = Home().balloon;
  if (!PlayersDay::IsToday(record.lastShowTime)) record.payCount = record.payShowCount = 0;
  return record;
}

int TakenToday() {
  auto& record = Home().luckBall;
  // An old count reads as 0 but stays stored until Take overwrites it.
  return PlayersDay::IsToday(record.lastPlayTime) ? record.playCount() : 0;
}

std::vector<const BalloonPack*> Packs() {
  // Where the shop takes no money the list is empty, and that alone switches off every paid offer
  // below.
  return StoreHooks::Instance().TakesMoney() ? AdConfigHandle::Instance().GetBallPack()
                                             : std::vector<const BalloonPack*>();
}

bool IsWithinLimits(const BalloonPack& pack) {
  return Today().payShowCount <= pack.Max_times && Today().payCount <= pack.Pay_times;
}

const BalloonPack* PackFor(const MergeItem& item) {
  // A parcel for the gift's own chain comes first, else a random one. Null means there are no
  // parcels at all.
  const auto packs = Packs();
  const auto fitting = std::ranges::find(packs, item.In_line, &BalloonPack::Merge_line);
  if (fitting != packs.end()) return *fitting;
  return packs.empty() ? nullptr : RandomPickOne(packs);
}

// The parcel that was on offer, or else any that the product stands for.
const BalloonPack* PackOf(int shopId) {
  // Despite its name, shopID holds the Id of a pack, as Purchase stores it. Several packs may
  // share one shop item, so the remembered pack is tried before the table is searched.
  auto* offered = AdConfigHandle::GetBallPack(Home().balloon.shopID);
  if (offered && offered->ShopItem == shopId) return offered;
  for (auto& pack : AdConfigExtendConfigManager::Instance().BalloonPackList)
    if (pack.ShopItem == shopId) return &pack;
  return nullptr;
}

// On the board, in the bag and in the reward box.
int Held(int id) {
  auto& boards = MergeManager::Instance();
  auto& board = *boards.GetStorageBoard(kMain);
  auto count = CommonUtils::GetValue(boards.GetMergeItemCounts(kMain), id);
  for (auto* list : {&board.bags, &board.rewards})
    for (auto& item : *list) count += item->id == id;
  return count;
}

// An odd count leaves one piece without a partner, so one more completes a pair: true for 1 or 3,
// false for 0 or 2.
bool IsOdd(int id) { return Held(id) % 2 == 1; }

// A piece of a chain that an order needs, worth between two prices. Needs that the player can't meet yet come first.
const MergeItem* PieceForOrders(const std::vector<int>& prices, std::pair<int, int> usual, bool onlyOdd) {
  auto& rows = MergeConfigManager::Instance();
  // The table's range counts only if it has both ends; otherwise the caller's usual range is used.
  const auto [least, most] = prices.size() >= 2 ? std::pair(prices[0], prices[1]) : usual;
  std::vector<const MergeItem*> wanted, met;
  // The whole chain of a needed item is searched, not just the item. A piece that serves two
  // orders enters the list twice and is twice as likely to be drawn.
  for (auto& need : MergeNeighbours::Instance().orderNeeds()) {
    auto* line = rows.GetMergeLineByOutput(need.id);
    if (!line) continue;
    for (int id : line->Output)
      if (auto* row = rows.GetItemConfig(id);
          row && row->Price >= least && row->Price <= most && (!onlyOdd || IsOdd(id)))
        (Held(need.id) >= need.count ? met : wanted).push_back(row);
  }
  auto& pieces = wanted.empty() ? met : wanted;
  return pieces.empty() ? nullptr : RandomPickOne(pieces);
}

// One that makes a pair for an order; else, by chance, one that makes a pair of resources; else some cheap ones.
std::optional<ResData> ChooseGift(const Ad::Common& common) {
  if (auto* twin = PieceForOrders(common.LuckyBalloonValue1, {3, 16}, true)) return ResData{twin->Id, 1};
  // The ratio works as a percentage: 30 lets about 30 of 100 rolls through. If no listed resource
  // is odd, the cheap pieces below still get their turn.
  if (Random::Range(0, 100) < common.LuckBalloonResRatio) {
    std::vector<int> odd = common.LuckBalloonResIds;
    std::erase_if(odd, [](int id) { return !MergeConfigManager::Instance().GetItemConfig(id) || !IsOdd(id); });
    if (!odd.empty()) return ResData{RandomPickOne(odd), 1};
  }
  auto* cheap = PieceForOrders(common.LuckyBalloonValue2, {3, 12}, false);
  if (!cheap) return {};
  // The count spends a fixed value on the piece: 20 at a price of 6 gives 3 pieces, and at 25 the
  // 0 is raised to 1. A price of 0 gives one piece and avoids the division.
  return ResData{cheap->Id, cheap->Price > 0 ? std::max(1, common.LuckyBalloonPrice / cheap->Price) : 1};
}

}  // namespace

// The offer keeps a pointer to the pack, so the pack must outlive it. An offer without a pack is a
// free one.
BalloonOffer BalloonOffer::Of(const BalloonPack& pack) {
  return {CommonUtils::FormatReward(pack.Content, pack.Count), &pack};
}

// Only the rewards are written, not the pack, so what OfSubject reads back is always a free offer.
Json BalloonOffer::AsSubject() const {
  Json::List subject;
  for (auto& reward : rewards) subject.push_back(Json::Object{{"id", reward.id}, {"count", reward.count}});
  return subject;
}

BalloonOffer BalloonOffer::OfSubject(const Json& subject) {
  BalloonOffer offer;
  for (auto& reward : subject.Elements())
    offer.rewards.push_back({.id = reward["id"].Get<int>(), .count = reward["count"].Get<int>()});
  return offer;
}

std::optional<BalloonOffer> LuckyBalloon::Check(bool isDebug) {
  // CanShowUI is asked first even in debug, so its cooldown starts there too. It has also begun
  // when no gift is found below.
  if (!CanShowUI() && !isDebug) return {};
  auto* common = AdConfigHandle::Instance().GetCommon();
  const auto gift = common ? ChooseGift(*common) : std::nullopt;
  if (!gift) return {};

  auto& record = Today();
  // The row can be used unchecked because every way through ChooseGift gives an id that has one.
  auto* pack = PackFor(*MergeConfigManager::Instance().GetItemConfig(gift->id));
  // An interval of 2 makes every third showing a parcel: showCount 0, 3, 6. Zero or less makes it
  // every showing. A parcel also steps in when no free offer is possible.
  const bool isTurnOfPack = pack && record.showCount % (std::max(0, pack->Interval) + 1) == 0 && IsWithinLimits(*pack);
  const bool isPaid = isTurnOfPack || (pack && !IsFreeOfferPossible());
  if (isPaid) ++record.payShowCount;
  ++record.showCount;
  // Written after Today() has looked at the old time. Set any earlier, it would make yesterday's
  // parcel counts pass for today's.
  record.lastShowTime = Clock::ServerMs();
  return isPaid ? BalloonOffer::Of(*pack) : BalloonOffer{{*gift}};
}

// More than a question: a yes starts the cooldown, so asking again straight away gives no. A
// refusal for want of an offer leaves the cooldown untouched, and the balloon can come as soon as
// one is possible.
bool LuckyBalloon::CanShowUI() {
  auto& cooling = CoolingTimeManager::Instance();
  const std::string key(ADConstDefine::RV_BALLOON);
  if (!FunctionUnlock::IsOpen(FuncUnlockType::Balloon) || Tutorial().IsShowingGuide() ||
      cooling.IsCooling(CoolingTimeManager::LossTime, key))
    return false;
  const auto packs = Packs();
  const bool mayOfferPack = !packs.empty() && IsWithinLimits(*RandomPickOne(packs));
  if (!mayOfferPack && !IsFreeOfferPossible()) return false;
  cooling.UpdateCoolTime(CoolingTimeManager::LossTime, key, CommonUtils::GetTimeStamp(),
                         GlobalConfigManager::Instance().GetNumValue("ballon_cd") * 1000LL);
  return true;
}

// While a video is on its way the balloon waits for it.
bool LuckyBalloon::IsFreeOfferPossible() const {
  auto* common = AdConfigHandle::Instance().GetCommon();
  auto& ads = AdHooks::Instance();
  return common && TakenToday() < common->LuckyBalloonLimit &&
         (ads.canPlay(ADConstDefine::RV_BALLOON) || (DiamondPrice() && !ads.isLoading(ADConstDefine::RV_BALLOON)));
}

// Gives no price when the row is missing, asks for something other than diamonds, or may not be
// shown now. Callers take that as "diamonds can't buy this".
std::optional<int> LuckyBalloon::DiamondPrice() const {
  auto& config = AdConfigHandle::Instance();
  auto* row = config.GetConsumeExtendID(config.GetLuckBalloonData());
  if (!row || row->ConsumeType != ResourceId::Diamond ||
      !ConsumeExtendManager::Instance().CanShowConsumeExtend(row->Id))
    return {};
  return row->ConsumeValue;
}

bool LuckyBalloon::TakeForDiamonds(const BalloonOffer& offer) {
  // The price is looked up again at the tap, since it may have gone since the balloon appeared. On
  // false nothing has been spent or given.
  const auto price = DiamondPrice();
  if (!price || !UserData::Instance().CanAfford(ResourceId::Diamond, *price)) return false;
  UserData::Instance().ConsumeRes(ResourceId::Diamond, *price, ItemChangeReason::BalloonGems);
  ConsumeExtendManager::Instance().ADConsumeRecord(AdConfigHandle::Instance().GetLuckBalloonData());
  Take(offer);
  return true;
}

void LuckyBalloon::Take(const BalloonOffer& offer) {
  auto& record = Home().luckBall;
  // The count must be written before the time. After five balloons yesterday TakenToday() gives 0
  // and this stores 1; with the time set first it would store 6.
  record.playCount = TakenToday() + 1;
  record.lastPlayTime = Clock::ServerMs();
  GameBIManager::Instance().SendMergeEvent(offer.rewards, MergeEventType::MergeItemChangeBalloon);
  onTaken();
  CommonRewardManager::Instance().PopCommonReward(offer.rewards, {});
}

void LuckyBalloon::Purchase(const BalloonPack& pack) {
  // PackOf reads this when the payment comes back, perhaps after a restart, to tell apart packs
  // that share a shop item.
  Home().balloon.shopID = pack.Id;
  StorageManager::Instance().SaveToLocal();  // the payment may outlast the game
  StoreHooks::Instance().purchase(pack.ShopItem, {.source = "balloon"});
}

std::vector<ResData> LuckyBalloon::GoodsOf(int shopId) {
  auto* pack = PackOf(shopId);
  return pack ? BalloonOffer::Of(*pack).rewards : std::vector<ResData>();
}

// Gives the goods recorded with the purchase, so a changed table can't alter what was paid for.
// The pack is looked up only for analytics, with 0 if none is found. Take isn't involved, so a
// parcel doesn't use up one of the day's free balloons.
Delivery LuckyBalloon::PurchaseSuccess(const ::Purchase& paid) {
  ++Home().balloon.payCount;
  onTaken();
  CommonRewardManager::Instance().PopCommonReward(paid.origin.pack.goods, ItemChangeReason::Iap);
  auto* pack = PackOf(paid.row.Id);
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventBalloonGain, std::to_string(pack ? pack->Id : 0));
  return Delivery::Done;
}
