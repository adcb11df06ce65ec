/*
 * Keeps the life of a one-time offer in a saved record. PopUp starts the clock at the first
 * showing, EndWhenTimeIsUp closes the offer once the seconds of its row have run out, and
 * PurchaseSuccess hands over the goods and closes it too. The two models further down supply the
 * table row, the conditions for a popup and the analytics events. Their checks that may open a
 * window call EndWhenTimeIsUp first, because HasEnded only reads the record and knows nothing of
 * time that ran out unnoticed.
 */
#include "store/packs/PackOffer.h"

#include "app/CoolingTimeManager.h"
#include "config/ABTestManager.h"
#include "config/ad/AdConfigHandle.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/energy/EnergyModel.h"
#include "economy/level/ExperenceModel.h"
#include "economy/level/FunctionUnlock.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/events/EventDispatcher.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"

namespace {

constexpr int kOfferedType = 1;  // of the ice-breaking pack's rows
constexpr int kLowEnergy = 5;

StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }
// In seconds, like startTime and finishTime. lastPopUpTime and the cool-down take the raw time
// stamp in milliseconds, so the two must not be compared.
std::int64_t Now() { return CommonUtils::GetTimeStamp() / 1000; }

void Report(GameEventType type, const std::string& data = {}) { GameBIManager::Instance().SendGameEvent(type, data); }

// Equal, not "at least": a player who has passed the level no longer matches.
bool IsAtLevel(const std::string& key) {
  return ExperenceModel::Instance().GetLevel() == GlobalConfigManager::Instance().GetNumValue(key);
}

// The two tables have row types of their own with the same column names, hence the template. A
// null row becomes nullopt, so a failed lookup can be passed straight in.
template <class Row> std::optional<PackOffer::Terms> TermsIn(const Row* row) {
  if (!row) return std::nullopt;
  return PackOffer::Terms{.id = row->Id,
                          .shopId = row->ShopItem,
                          .seconds = row->Duration,
                          .discount = row->Discount,
                          .title = row->Description,
                          .goods = CommonUtils::FormatReward(row->Content, row->Count)};
}

template <class Row> const Row* SoldAs(const Table<Row>& table, int shopId) {
  return table.First([shopId](const Row& row) { return row.ShopItem == shopId; });
}

}  // namespace

void PackOffer::EndWhenTimeIsUp() {
  // Without a row GetPackCoolTime gives 0 as well, and the offer would be finished for good merely
  // because its row is absent. So the row is checked first.
  if (!IsOpen() || !Current()) return;
  // With a start at 1000, 600 seconds to run and a clock set back to 400, 1200 seconds would be
  // left. Moving the start to 400 brings that back to 600.
  if (record_.startTime > Now()) record_.startTime = Now();  // the clock was ahead
  if (GetPackCoolTime() == 0) Finish();
}

int PackOffer::GetPackCoolTime() const {
  const auto terms = Current();
  if (!IsOpen() || !terms) return 0;
  // Never negative: a start at 1000 with 600 seconds gives 0 at 1700, not -100. Since 0 also
  // stands for an offer that hasn't begun, use IsOpen to tell the two apart.
  return static_cast<int>(std::max<std::int64_t>(0, record_.startTime + terms->seconds - Now()));
}

void PackOffer::Buy() const {
  if (const auto terms = Current()) StoreHooks::Instance().purchase(terms->shopId, {});
}

std::vector<ResData> PackOffer::GoodsOf(int shopId) const {
  const auto terms = TermsOf(shopId);
  return terms ? terms->goods : std::vector<ResData>();
}

// The goods come from the purchase itself, not from today's table, so a row that has changed or
// gone since doesn't alter what is delivered. The offer is recorded as bought before the reward
// popup opens.
Delivery PackOffer::PurchaseSuccess(const Purchase& paid) {
  const auto& goods = paid.origin.pack.goods;
  GameBIManager::Instance().SendMergeEvent(goods, kind.itemsEvent);
  // A product that no row names any more gives empty Terms with id 0; only the report suffers, not
  // the delivery.
  ReportSuccess(TermsOf(paid.row.Id).value_or(Terms()));
  RecordBuyItem(paid.row.Id);
  CommonRewardManager::Instance().PopCommonReward(goods, kind.reason);
  return Delivery::Done;
}

// The cool-down has to go along with the record, or WasShownToday would still hold for an offer
// that is new again.
void PackOffer::ClearPack() {
  record_.clear();
  CoolingTimeManager::Instance().RemoveCooling(CoolingTimeManager::OtherDay, kind.coolTimeKey);
}

// Doesn't ask whether the offer has begun, since the first showing needs this to hold beforehand.
bool PackOffer::CanBeSold() const { return StoreHooks::Instance().TakesMoney() && !HasEnded() && Current(); }

bool PackOffer::WasShownToday() const {
  return CoolingTimeManager::Instance().IsCooling(CoolingTimeManager::OtherDay, kind.coolTimeKey);
}

// The state is recorded before the window opens, because the window asks for the time left, and
// that is 0 until startTime is set.
void PackOffer::PopUp() {
  RecordOpenState();
  CoolingTimeManager::Instance().UpdateCoolTime(CoolingTimeManager::OtherDay, kind.coolTimeKey,
                                                CommonUtils::GetTimeStamp());
  OpenWindow();
}

void PackOffer::OpenWindow() const { UIManager::Instance().OpenWindow(kind.window, {"auto_main"}); }

void PackOffer::RecordOpenState() {
  // Only the first showing has no lastPopUpTime yet. Later ones leave startTime alone, so
  // repeating the popup doesn't prolong the offer.
  if (record_.lastPopUpTime < 1) {
    record_.startTime = Now();
    EventDispatcher::DispatchEvent(kind.onBegin);
  }
  record_.lastPopUpTime = CommonUtils::GetTimeStamp();
  ++record_.popTimes;
}

// A product already on the list is neither added nor announced again, but the offer is finished in
// either case.
void PackOffer::RecordBuyItem(int shopId) {
  if (IsCanBuyItem(shopId)) {
    record_.gotShopItem.Add(shopId);
    EventDispatcher::DispatchEvent(kind.onRefresh, {shopId});
  }
  Finish();
}

void PackOffer::Finish() {
  record_.isFinish = true;
  record_.finishTime = Now();
  EventDispatcher::DispatchEvent(kind.onFinish);
}

// --- The ice-breaking pack ---

IcebreakingPackModel::IcebreakingPackModel()
    : PackOffer({.coolTimeKey = "IceBreakPack",
                 .name = "IceBreak",
                 .window = UINameConst::UIPopupIcebreakingPack,
                 .slots = 4,
                 .onBegin = EventEnum::IceBreak_Pack_Begin,
                 .onRefresh = EventEnum::IceBreak_Pack_REFRESH,
                 .onFinish = EventEnum::IceBreak_Pack_Finish,
                 .itemsEvent = MergeEventType::MergeChangeReasonIceBreakerBuy,
                 .reason = ItemChangeReason::IceBreakerBuy},
                Record(Home().iceBreakPackData)) {}

// The first row of the offered type wins, so the order of the rows matters.
std::optional<PackOffer::Terms> IcebreakingPackModel::Current() const {
  for (auto* row : AdConfigHandle::Instance().GetIceBreakPacks())
    if (row->Type == kOfferedType) return TermsIn(row);
  return std::nullopt;
}

bool IcebreakingPackModel::CanShowUI() {
  EndWhenTimeIsUp();
  if (!CanShowUIWithOutOpenWindow() || WasShownToday()) return false;
  PopUp();
  Report(GameEventType::GameEventIcebreakPop);
  return true;
}

bool IcebreakingPackModel::CanShowUILevelUp() {
  EndWhenTimeIsUp();
  if (!IsAtLevel("icebreak_pack_unlock") || WasShownToday() || !CanBeSold()) return false;
  PopUp();
  return true;
}

bool IcebreakingPackModel::CanShowUIWithOutOpenWindow() const {
  return FunctionUnlock::IsOpen(FuncUnlockType::IceBreak) && CanBeSold();
}

bool IcebreakingPackModel::CanShowUIWithOpenWindow() {
  EndWhenTimeIsUp();
  if (!CanShowUIWithOutOpenWindow()) return false;
  OpenWindow();
  return true;
}

void IcebreakingPackModel::ResetPack() {
  ClearPack();
  CoolingTimeManager::Instance().ClearCoolTime();
}

// The player's own row, unless the product has left their group since it was paid.
std::optional<PackOffer::Terms> IcebreakingPackModel::TermsOf(int shopId) const {
  auto* own = AdConfigHandle::Instance().GetIceBreakPackByShopID(shopId);
  return TermsIn(own ? own : SoldAs(AdConfigExtendConfigManager::Instance().IceBreakPackList, shopId));
}

void IcebreakingPackModel::ReportSuccess(const Terms&) const { Report(GameEventType::GameEventIcebreakSuccess); }

// --- The newbie gift ---

NewbieGiftkModel::NewbieGiftkModel()
    : PackOffer({.coolTimeKey = "NewbiePack",
                 .name = "Newbie",
                 .window = UINameConst::UIPopupNewbieGift,
                 .slots = 3,
                 .onBegin = EventEnum::Newbie_Pack_Begin,
                 .onRefresh = EventEnum::Newbie_Pack_REFRESH,
                 .onFinish = EventEnum::Newbie_Pack_Finish,
                 .itemsEvent = MergeEventType::MergeChangeReasonNewbiebenefits,
                 .reason = ItemChangeReason::NewbiebenefitsGet},
                Record(Home().newbieGift)) {}

std::optional<PackOffer::Terms> NewbieGiftkModel::Current() const {
  auto& table = GlobalConfigManager::Instance().NewbieGiftList;
  return TermsIn(table.empty() ? nullptr : &table[0]);
}

// Works once per record: after PopUp, HasBegun holds and repeats are left to CanShowUIBackHome.
// The A/B test is asked last, only for players who have the feature and 5 energy or less.
bool NewbieGiftkModel::CanShowUI() {
  EndWhenTimeIsUp();
  const bool isDue = FunctionUnlock::IsOpen(FuncUnlockType::NewbieGift) &&
                     EnergyModel::Instance().EnergyNumber() <= kLowEnergy &&
                     ABTestManager::Instance().IsOpenNewbieGift();
  if (!isDue || HasBegun() || !CanBeSold()) return false;
  PopUp();
  Report(GameEventType::GameEventNewbiebenefitsPop);
  return true;
}

bool NewbieGiftkModel::CanShowUIBackHome() {
  EndWhenTimeIsUp();
  if (!IsAtLevel("Newbie_pack_unlock") || WasShownToday() || !HasBegun() || !CanBeSold()) return false;
  PopUp();
  Report(GameEventType::GameEventNewbiebenefitsPop);
  return true;
}

// Searches every row, while Current looks at the first alone, so a payment for another row still
// finds its terms.
std::optional<PackOffer::Terms> NewbieGiftkModel::TermsOf(int shopId) const {
  return TermsIn(SoldAs(GlobalConfigManager::Instance().NewbieGiftList, shopId));
}

void NewbieGiftkModel::ReportSuccess(const Terms& bought) const {
  Report(GameEventType::GameEventNewbiebenefitsSuccess, std::to_string(bought.id));
}
