#pragma once
// DaysManager paces the building in days: each day is a number of building points that cost coins, and some of its
// steps pay a reward. Days and steps count from 0; step -1 is a day on which nothing is built yet.

#include "decoration/DecorationTables.h"
#include "framework/ResData.h"

struct StorageDays;

class DaysManager : public Singleton<DaysManager> {
 public:
  StorageDays& Storage() const;
  static const Table<Decoration::Days>& DaysConfigs();
  int DayNum() const;
  int DayStep() const;  // the last one that was built
  int TotalNodeNum() const;
  bool InitDays() const;
  const Decoration::Days* GetDayConfig() const;  // none after the last day
  int GetDayTotalNodes() const;                  // of the days before this one

  // A building, in the order of the calls: it is counted, its step pays, and the day may be over.
  void OwnNode();
  std::vector<ResData> GetDayStepReward(bool autoAdd);  // pays only once
  bool NewDay();
  static std::vector<ResData> GetDayStepRewardByIndex(const Decoration::Days& day, int step);

  // Once for a save: finds the day that so many built points have reached, and pays for the days and the step that
  // were passed before there were any.
  std::vector<ResData> HaveRetrieveReward(int builtNodes);

 private:
  void StartNextDay();
  void CalculationDays();
  std::vector<ResData> CalculationRetrieveReward() const;
};
