#pragma once
// EnergyModel keeps the energy that generators spend: it comes back with time, up to a cap, and costs nothing while an
// unlimited period runs.
//   if (!EnergyModel::Instance().CostEnergy(1, ItemChangeReason::UseBuilding)) OfferEnergy();
// Refilling begins once somebody has asked for the cap. Times are milliseconds of the server's clock.

#include "framework/Singleton.h"
#include "net/GameBIManager.h"

struct StorageHome;

class EnergyModel : public Manager<EnergyModel> {
 public:
  int MaxEnergyNum();  // a battle pass raises it until the game is started again
  int EnergyNumber() const;
  bool IsEnergyFull() { return EnergyNumber() >= MaxEnergyNum(); }
  bool IsEnergyEmpty() const { return EnergyNumber() < 1 && !IsEnergyUnlimited(); }

  std::int64_t LeftAutoAddEnergyTime() const;  // until the next refill
  std::int64_t MilisecondsBeforeEnergyFull();

  // All answer whether they did anything. Energy may be added beyond the cap.
  bool SetEnergy(int num, bool isEvent);
  bool AddEnergy(int addNum, const ItemChangeReasonArgs& reason, bool ignoreBi = false, bool isEvent = true);
  bool CostEnergy(int costNum, const ItemChangeReasonArgs& reason);
  void SetEnergyFull();

  bool IsEnergyUnlimited() const { return EnergyUnlimitedLeftTime() > 0; }
  std::int64_t EnergyUnlimitedLeftTime() const;
  std::int64_t EnergyUnlimitedLeftShowTime() const;  // what the bar shows while more is flying in
  void AddEnergyUnlimitedTime(std::int64_t milliseconds, const ItemChangeReasonArgs& reason, bool ignoreBi = false);
  void SetEnergyUnlimitedTimeDirectly(std::int64_t milliseconds);
  void SetEnergyUnlimitedTimeDelay(int milliseconds) { unlimitedDelayShowTime_ = milliseconds; }

  // The battle passes that raise the cap while they are bought.
  std::vector<Callback<bool()>> isPassBought;

 protected:
  void Update() override;

 private:
  void AutoAddEnergy();
  StorageHome& Home() const;

  int maxEnergyNum_ = 0;  // 0 until somebody asks
  int unlimitedDelayShowTime_ = 0;
  bool unlimitedState_ = false;  // as last told
};
