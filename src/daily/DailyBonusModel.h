#pragma once
// DailyBonusModel pays one of seven rewards on each of the server's days on which the player comes, and a chest when
// the total of those days reaches one. Days that are missed cost nothing.
//   if (model.GetDailyBonusState(day) == DailyBonusModel::CanClaim) model.ClaimBonus(day, 1, {this, &UIDaily::Close});

#include "config/tables/AdTables.h"
#include "sdk/storage/StorageDailyBonus.h"

class DailyBonusModel : public Manager<DailyBonusModel> {
 public:
  using Chest = AdConfigExtend::DailyBonusChest;
  static constexpr int DailyDays = 7;
  enum BonusState { NotCanClaim, CanClaim, NextDayCanClaim, Claimed };

  bool IsOpen() const;
  BonusState GetDailyBonusState(int day) const;  // of day 1 to 7 of the current week
  bool CheckIsHaveCanClaim() const;
  // Pays the day, `ratio` times, and the chest that it reaches. `shown` runs when their popups have gone. A day that
  // can't be claimed changes nothing: the answer is false, and `shown` runs at once.
  bool ClaimBonus(int day, int ratio, Callback<void()> shown = {});

  // The chests come again in rounds, each as long as the day of the last one.
  int TotalDays() const { return record_.totalClaimDailyBonusDay; }
  static int RoundLength();                              // 0 without chests
  static const Chest* GetDailyBonusChest(int totalDay);  // that opens at exactly this total
  static const Chest* GetDailyBoxConfig(int totalDay);   // the next one of the round, from this total on

  int CheckConsecutiveLoginDays();  // counts today, by the device's clock

 protected:
  void InitImmediately() override { Every(1, &DailyBonusModel::ForgetClaimOfTheFuture); }

 private:
  static StorageDailyBonus& Record();
  void ForgetClaimOfTheFuture();

  StorageDailyBonus& record_ = Record();
};
