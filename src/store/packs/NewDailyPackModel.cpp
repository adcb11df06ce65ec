/*
 * Keeps a daily list of packs in the player's save and sells from it. The list is rebuilt lazily:
 * the checks before its window call RefreshPack, which takes the goods from the row of the
 * player's pay level when the day has changed. The list's start time serves as its id and travels
 * with each purchase, so that PurchaseSuccess can tell today's list from an older one. Bought shop
 * ids are gathered until the list is finished.
 */
#include "store/packs/NewDailyPackModel.h"

#include "app/CoolingTimeManager.h"
#include "config/ad/AdConfigHandle.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/level/ExperenceModel.h"
#include "economy/level/FunctionUnlock.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/events/EventDispatcher.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/Utils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "store/PayLevelModel.h"
#include "ui/UIManager.h"

namespace {

constexpr auto kCoolTimeKey = "NewDailyPack";
constexpr std::int64_t kDay = 86'400;  // seconds

GlobalConfigManager& Tables() { return GlobalConfigManager::Instance(); }
std::int64_t Now() { return CommonUtils::GetTimeStamp() / 1000; }

void Report(GameEventType type, const std::string& first = {}, const std::string& second = {}) {
  GameBIManager::Instance().SendGameEvent(type, first, second);
}

// The player's settings; none where there is no daily pack for them.
const Ad::Common* Settings() {
  // None in three cases: no ad configuration, a negative NewDailyPackPrice, or a store that takes
  // no money. Check the result before using it, or call IsUnlocked first.
  auto* common = AdConfigHandle::Instance().GetCommon();
  return common && common->NewDailyPackPrice >= 0 && StoreHooks::Instance().TakesMoney() ? common : nullptr;
}

bool IsUnlocked() { return FunctionUnlock::IsOpen(FuncUnlockType::NewDailyPack) && Settings(); }

// A purchase carries it, so that one which comes late doesn't count for another day's list.
std::string ListId() { return std::to_string(NewDailyPackModel::packData().startTime); }

}  // namespace

StorageDailyPack& NewDailyPackModel::packData() {
  return StorageManager::Instance().GetStorage<StorageHome>().dailyBundleData;
}

std::vector<ResData> NewDailyPackModel::GoodsOf(const StorageDailyPackItem& package) {
  return CommonUtils::FormatReward(package.id(), package.count());
}

// --- The day's list ---

bool NewDailyPackModel::IsHaveConifg() const { return !packData().packInfo.empty() && Settings(); }

// Needs at least one package that can still be bought, even if the list isn't marked as finished.
bool NewDailyPackModel::IsOpen() const {
  auto& record = packData();
  return !record.isFinish && record.startTime > 0 && IsHaveConifg() &&
         std::ranges::any_of(record.packInfo, [this](auto& package) { return IsCanBuyItem(package->shopid); });
}

// Counts down to the next multiple of 86,400 seconds: 400 are left at second 86,000 of a day. At
// the boundary itself it gives a full day, not 0.
int NewDailyPackModel::GetShowPackCoolTime() { return static_cast<int>(kDay - Now() % kDay); }

int NewDailyPackModel::GetCurPackageLevel() const {
  auto* group = Settings() ? Tables().NewDailyPackGroupConfigList.Find(Settings()->NewDailyPackPrice) : nullptr;
  // A negative step becomes a huge unsigned number, so the one comparison with the size covers
  // both ends and gives 0.
  const auto step = static_cast<std::size_t>(packData().currentPrice());
  return group && step < group->LevelList.size() ? group->LevelList[step] : 0;
}

bool NewDailyPackModel::IsCanRefreshPack() const {
  // A list is due if none was ever built, if it is empty, or if it was built on another day.
  auto& record = packData();
  return IsUnlocked() &&
         (record.startTime < 1 || record.packInfo.empty() || !Utils::IsSameDay(record.startTime, Now()));
}

void NewDailyPackModel::RefreshPack() {
  if (!IsCanRefreshPack()) return;
  // Without a row for the pay level the old list stays as it is.
  if (auto* level = PayLevelModel::Instance().GetCurPayLevelConfig()) Rebuild(level->NewDailyPackGroupId);
}

// Skips the checks for the day and the unlock, so a list can be replaced at once.
void NewDailyPackModel::DebugRefresh(int levelId) { Rebuild(levelId); }

void NewDailyPackModel::Rebuild(int levelId) {
  auto* level = Tables().NewDailyPackLevelConfigList.Find(levelId);
  // Checked before anything is cleared: an unknown or empty level leaves the present list intact.
  if (!level || level->PackageList.empty()) return;
  auto& record = packData();
  record.packInfo.Clear();
  for (const int id : level->PackageList) {
    auto& row = Tables().NewDailyPackPackageConfigList.Get(id);
    auto& package = *record.packInfo.AddNew();
    package.id = row.Contain;
    package.count = row.ContainCount;
    package.shopid = row.ShopId;
    package.packId = level->Id;
    package.packInfoId = row.Id;
    package.labelNum = row.LabelNum;
  }
  // Also gives the list its new id. Purchases begun under the old one no longer match it.
  record.startTime = Now();
  record.gotShopItem.Clear();
  record.isFinish = false;
  // Sent last, so that listeners find the complete list with nothing bought yet.
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::NewDaily_Pack_Time_REFRESH);
}

void NewDailyPackModel::ClearPack() {
  ClearStorage(packData());
  // The cooling is kept outside the record and has to go too, or it would hold back the window of
  // the next list.
  CoolingTimeManager::Instance().RemoveCooling(CoolingTimeManager::LossTime, kCoolTimeKey);
}

// --- Buying ---

void NewDailyPackModel::Buy(const StorageDailyPackItem& package, const std::string& source) const {
  // The list's id goes along as the activityId. The reports below count the attempt; success is
  // reported when the delivery arrives.
  StoreHooks::Instance().purchase(package.shopid, {.source = source, .activityId = ListId()});
  Report(GameEventType::GameEventPackBuy, source);
  Report(GameEventType::GameEventNewDailyDealsPurchase, source, std::to_string(package.packInfoId));
}

// By the day's list, whose goods are drawn for the player, or else by the table.
std::vector<ResData> NewDailyPackModel::GoodsOf(int shopId) {
  for (auto& package : packData().packInfo)
    if (package->shopid == shopId) return GoodsOf(*package);
  auto* row = Tables().NewDailyPackPackageConfigList.First([shopId](auto& any) { return any.ShopId == shopId; });
  return row ? CommonUtils::FormatReward(row->Contain, row->ContainCount) : std::vector<ResData>();
}

Delivery NewDailyPackModel::PurchaseSuccess(const Purchase& paid) {
  auto& record = packData();
  const int shopId = paid.row.Id;
  const auto listed =
      std::ranges::find_if(record.packInfo, [shopId](auto& package) { return package->shopid == shopId; });
  // A list started at 1,000 has the id "1000". If a purchase with that id arrives when the list is
  // "87400", it isn't marked as bought there, though its goods are still given. A purchase without
  // an id counts for the present list.
  const bool isOfThisList =
      listed != record.packInfo.end() && (paid.origin.activityId.empty() || paid.origin.activityId == ListId());
  auto* row = Tables().NewDailyPackPackageConfigList.First([shopId](auto& any) { return any.ShopId == shopId; });
  // The goods come from the purchase itself, so a change of list doesn't alter what was paid for.
  const auto& goods = paid.origin.pack.goods;
  int packageId = row ? row->Id : 0;
  // The list's own entry goes before the table's row, as the same shop id may stand in both.
  // isOfThisList also ensures that listed points to an entry.
  if (isOfThisList) packageId = (*listed)->packInfoId();

  record.buyFlag = true;
  if (isOfThisList) RecordBuyItem(shopId);
  GameBIManager::Instance().SendMergeEvent(goods, MergeEventType::MergeChangeReasonDailePackageBuy);
  Report(GameEventType::GameEventNewDailyDealsSuccess, paid.origin.source, std::to_string(packageId));
  CommonRewardManager::Instance().PopCommonReward(goods, ItemChangeReason::DailePackageBuy);
  return Delivery::Done;
}

void NewDailyPackModel::RecordBuyItem(int shopId) {
  auto& record = packData();
  if (IsCanBuyItem(shopId)) {
    record.gotShopItem.Add(shopId);
    EventDispatcher::DispatchEvent(EventEnum::NewDaily_Pack_REFRESH, {shopId});
  }
  // Compares counts only, so each bought pack must be entered once: two of three go on, three of
  // three finish the list.
  if (record.gotShopItem.size() < record.packInfo.size()) return;
  record.isFinish = true;
  EventDispatcher::DispatchEvent(EventEnum::NewDaily_Pack_Finish);
}

// --- Its window ---

bool NewDailyPackModel::CanShowUI() {
  auto& cooling = CoolingTimeManager::Instance();
  // The order matters: the second check may rebuild the list, and it ensures that Settings() below
  // isn't null.
  if (cooling.IsCooling(CoolingTimeManager::LossTime, kCoolTimeKey) || !CanShowUIWithOutOpenWindow()) return false;
  if (GetPopTimes() >= Settings()->DailyPackTimes) return false;
  const auto now = CommonUtils::GetTimeStamp();
  // Minutes become milliseconds, in 64 bits: 30 gives 1,800,000.
  cooling.UpdateCoolTime(CoolingTimeManager::LossTime, kCoolTimeKey, now, Settings()->NewDailyPackInterval * 60'000LL);
  // Written only after GetPopTimes has compared the old time with today. The showing is counted
  // before the window opens, so it counts even if opening fails.
  packData().lastPopUpTime = now;
  ++packData().popTimes;
  EventDispatcher::DispatchEvent(EventEnum::NewDaily_Pack_Begin);
  Report(GameEventType::GameEventNewDailyDealsPop);
  return ContinuePopupUI();
}

bool NewDailyPackModel::CanShowUIWithOutOpenWindow() {
  if (!IsUnlocked()) return false;
  // Comes before the check for a finished list, or yesterday's sold-out list would hide today's.
  RefreshPack();
  return IsHaveConifg() && !packData().isFinish;
}

bool NewDailyPackModel::CanShowUIWithOpenWindow() { return CanShowUIWithOutOpenWindow() && ContinuePopupUI(); }

bool NewDailyPackModel::CanShowUILevelUp() {
  // Tests for equality, so a player who is already past the unlocking level gets no list from
  // here.
  if (ExperenceModel::Instance().GetLevel() != Tables().GetNumValue("new_daily_pack_unlock") || !Settings())
    return false;
  RefreshPack();
  Report(GameEventType::GameEventNewDailyDealsPop);
  return false;
}

bool NewDailyPackModel::ContinuePopupUI() {
  return UIManager::Instance().OpenWindow(UINameConst::UINewDailyGift, {"pack"});
}

int NewDailyPackModel::GetPopTimes() {
  auto& record = packData();
  // The stored time is in milliseconds and Now() in seconds. Asking also resets the count in the
  // save: three showings yesterday read as 0 today.
  if (!Utils::IsSameDay(record.lastPopUpTime / 1000, Now())) record.popTimes = 0;
  return record.popTimes;
}
