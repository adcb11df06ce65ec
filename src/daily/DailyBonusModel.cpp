/*
 * Keeps the daily bonus on four stored numbers: the day of the last claim, the place in the week,
 * the total of claims, and the run of login days. GetDailyBonusState compares a day with the place
 * in the week and then asks ServerDay whether the last claim's day is over. ClaimBonus relies on
 * that answer, moves the record on, pays through Pay and saves. The chest lookups fold the total
 * into a round, while login days go by the device's clock.
 */
#include "daily/DailyBonusModel.h"

#include "app/ServerDay.h"
#include "app/UserData.h"
#include "config/ad/AdConfigHandle.h"
#include "economy/level/FunctionUnlock.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {

void Pay(const std::vector<ResData>& rewards, ItemChangeReason reason, Callback<void()> shown) {
  GameBIManager::Instance().SendMergeEvent(rewards, MergeEventType::MergeChangeReasonSignInDaily);
  CommonRewardManager::Instance().PopCommonReward(rewards, reason, std::move(shown));
}

}  // namespace

bool DailyBonusModel::IsOpen() const { return FunctionUnlock::IsOpen(FuncUnlockType::DailyBonus); }

DailyBonusModel::BonusState DailyBonusModel::GetDailyBonusState(int day) const {
  // After two claims, days 1 and 2 are Claimed, 3 is the due one and 4 to 7 must wait. After the
  // seventh the stored place is 0, so day 1 is due again.
  const int next = record_.alreadyClaimDailyBonusDay + 1;
  if (day < next) return Claimed;
  if (day > next) return NotCanClaim;
  return ServerDay::IsOver(record_.lastClaimDailyBonusDay) ? CanClaim : NextDayCanClaim;
}

bool DailyBonusModel::CheckIsHaveCanClaim() const {
  return IsOpen() && GetDailyBonusState(record_.alreadyClaimDailyBonusDay + 1) == CanClaim;
}

bool DailyBonusModel::ClaimBonus(int day, int ratio, Callback<void()> shown) {
  const bool isDue = day >= 1 && day <= DailyDays && GetDailyBonusState(day) == CanClaim;
  const auto* row = isDue ? AdConfigHandle::GetDailyBonus(day) : nullptr;  // the total tells which week it is
  if (!row) {
    shown();
    return false;
  }
  auto rewards = CommonUtils::FormatReward(row->ItemId, row->ItemNum);
  // The ratio counts for the day's rewards alone; a chest is paid once.
  for (auto& reward : rewards) reward.count *= ratio;
  // Looked up before the total is raised below, hence the + 1.
  const auto* chest = GetDailyBonusChest(TotalDays() + 1);

  record_.lastClaimDailyBonusDay = ServerDay::Today();
  ++record_.totalClaimDailyBonusDay;
  record_.alreadyClaimDailyBonusDay = day % DailyDays;
  // With a chest there are two popups, and `shown` goes with the second, so that it runs once.
  Pay(rewards, ItemChangeReason::SignInDailyGet, chest ? nullptr : shown);
  if (chest)
    Pay(CommonUtils::FormatReward(chest->ItemId, chest->ItemNum), ItemChangeReason::SignInDailyChestGet, shown);
  StorageManager::Instance().SaveToLocal();
  EventDispatcher::DispatchEvent(EventEnum::UpdateDailyBonus);
  return true;
}

int DailyBonusModel::RoundLength() {
  int length = 0;
  // Takes the day of the last row, so the table must be sorted by day.
  for (auto& chest : AdConfigHandle::GetDailyBonusChest()) length = chest.Day;
  return length;
}

const DailyBonusModel::Chest* DailyBonusModel::GetDailyBonusChest(int totalDay) {
  const int length = RoundLength();
  // With rounds of 30, total 30 stays 30 and 31 becomes 1; a plain remainder would turn 30 into 0
  // and miss the last chest.
  const int day = length == 0 ? totalDay : (totalDay - 1) % length + 1;
  return AdConfigHandle::GetDailyBonusChest().First([day](const Chest& chest) { return chest.Day == day; });
}

const DailyBonusModel::Chest* DailyBonusModel::GetDailyBoxConfig(int totalDay) {
  const int length = RoundLength();
  // Here total 30 of 30 becomes 0 on purpose: that round is finished, and the first chest of the
  // next one is wanted.
  const int day = length == 0 ? 0 : totalDay % length;
  return AdConfigHandle::GetDailyBonusChest().First([day](const Chest& chest) { return chest.Day >= day; });
}

int DailyBonusModel::CheckConsecutiveLoginDays() {
  const int today = CommonUtils::GetTotalDays(Clock::UtcMs());
  const int gap = today - record_.lastLoginDay;
  record_.lastLoginDay = today;
  // A gap of 0 or less, from a second call on a day or a clock put back, leaves the count alone.
  if (gap == 1) ++record_.consecutiveLoginDays;
  if (gap > 1) record_.consecutiveLoginDays = 1;
  return record_.consecutiveLoginDays;
}

StorageDailyBonus& DailyBonusModel::Record() { return StorageManager::Instance().GetStorage<StorageHome>().dailyBonus; }

void DailyBonusModel::ForgetClaimOfTheFuture() {
  // Moving the claim to today locks today alone, instead of every day until the far one arrives.
  if (ServerDay::IsImpossible(record_.lastClaimDailyBonusDay)) record_.lastClaimDailyBonusDay = ServerDay::Today();
}
