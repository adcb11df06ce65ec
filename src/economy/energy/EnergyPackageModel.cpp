/*
 * Times the offers of energy for money, opens their window and hands out what was paid for. The
 * saved start of the last offer is the one clock: how long an offer runs and how long each break
 * lasts are both counted from it. CanShow() moves the record from phase to phase, and BeginOffer()
 * restarts the clock. A purchase sets a mark that ends the offer and picks the break that follows.
 */
#include "economy/energy/EnergyPackageModel.h"

#include "app/ServerDay.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/level/FunctionUnlock.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"

namespace {

StorageEnergyPackage& Record() { return StorageManager::Instance().GetStorage<StorageHome>().energyPackage; }

const Global::EnergyPackage* Timing() { return GlobalConfigManager::Instance().GetEnergyPackage(); }

// Of so many minutes since the last offer began. A clock that was ahead then doesn't add to them.
std::int64_t TimeLeft(int minutes) {
  auto& began = Record().lastInCdTime;
  const auto now = Clock::ServerMs();
  if (began > now) began = now;
  // Below zero once the time is over. The LL matters: from 35,792 minutes on, the product no
  // longer fits an int.
  return began + minutes * 60'000LL - now;
}

void Report(GameEventType type, int first, const std::string& second = {}) {
  GameBIManager::Instance().SendGameEvent(type, std::to_string(first), second);
}

}  // namespace

bool EnergyPackageModel::IsUnlock() const {
  // Timing() comes first, so whoever has passed IsUnlock() may dereference it, as CanShow() does.
  return Timing() && StoreHooks::Instance().TakesMoney() && FunctionUnlock::IsOpen(FuncUnlockType::EnergyPack);
}

bool EnergyPackageModel::IsCanShow() const { return IsUnlock() && !Record().isPurchase && GetPackageLeftTime() > 0; }

std::int64_t EnergyPackageModel::GetPackageLeftTime() const {
  return Timing() ? std::max<std::int64_t>(0, TimeLeft(Timing()->PackageCD)) : 0;
}

std::string EnergyPackageModel::GetGetPackageLeftTimeString() const {
  return CommonUtils::FormatLongToTimeStr(GetPackageLeftTime());
}

bool EnergyPackageModel::CanShow() {
  if (!IsUnlock()) return false;
  auto& record = Record();
  const auto& timing = *Timing();
  if (record.isPurchase || record.popTimes >= timing.DayPop) {
    // Both breaks count from the start of the last offer, not from its end or the purchase. With
    // DayPop 3, the third offer brings popTimes to 3, and LongCd decides from then on.
    if (TimeLeft(record.isPurchase ? timing.PayCd : timing.LongCd) > 0) return false;
    record.popTimes = 0;
    record.isPurchase = false;
    BeginOffer();
  } else {
    // A cycle left unfinished on an earlier day starts over at 0.
    if (!PlayersDay::IsToday(record.lastInCdTime)) record.popTimes = 0;
    if (GetPackageLeftTime() == 0) {
      // With PackageCD 30 and ShortCd 60, an offer runs for 30 minutes and the next can begin 30
      // minutes after its end.
      if (TimeLeft(timing.ShortCd) > 0) return false;
      BeginOffer();
    }
  }
  Show();
  return true;
}

void EnergyPackageModel::BeginOffer() {
  auto& record = Record();
  record.lastInCdTime = Clock::ServerMs();
  record.onPackPopTimes = 0;
  ++record.popTimes;
  Report(GameEventType::GameEventEnergyPackageFirstPopRound, record.popTimes);
}

void EnergyPackageModel::Show() {
  UIManager::Instance().OpenWindow(UINameConst::UIPopupEnergyBuy);
  ++Record().onPackPopTimes;
  Report(GameEventType::GameEventEnergyPackageFirstPopTimes, Record().onPackPopTimes);
}

void EnergyPackageModel::Purchase(int shopId) {
  Report(GameEventType::GameEventEnergyPackagePurchase, shopId, std::to_string(Record().popTimes));
  StoreHooks::Instance().purchase(shopId, {.source = "energy_package"});
}

std::vector<ResData> EnergyPackageModel::GoodsOf(int shopId) {
  const auto* row = GlobalConfigManager::Instance().EnergyPackageList.Find(shopId);
  return row ? CommonUtils::FormatReward(row->ItemId, row->ItemNum) : std::vector<ResData>();
}

Delivery EnergyPackageModel::PurchaseSuccess(const ::Purchase& paid) {
  const int product = paid.row.Id;
  Record().isPurchase = true;
  Report(GameEventType::GameEventEnergyPackageSuccess, product, std::to_string(Record().popTimes));
  // The window may be closed already; the goods come all the same.
  if (auto* window = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIPopupEnergyBuy))
    window->AnimCloseWindow();
  CommonRewardManager::Instance().PopCommonReward(paid.origin.pack.goods, ItemChangeReason::EnergyPackageBuy);
  return Delivery::Done;
}
