#pragma once
// PayLevelModel keeps how much the player tends to pay: a small number that rises after a day of large payments or a
// run of paying days, and falls after a run of days without. Offers take their groups from its row.
//   if (auto* level = PayLevelModel::Instance().GetCurPayLevelConfig()) group = level->ThreeGiftGroupId;
// Days are the server's, in UTC. A new day is applied when somebody asks.

#include "config/tables/StoreTables.h"
#include "framework/Singleton.h"

struct StoragePayLevel;

class PayLevelModel : public Manager<PayLevelModel> {
 public:
  static int CurDayId();
  static StoragePayLevel& Storage();
  static const Global::PayLevelGlobalConfig* GlobalConfig();  // of the player's group

  const Global::PayLevelConfig* GetCurPayLevelConfig();  // none when the table lacks the level
  void UpdateState();
  void OnPaySuccess(const Global::Shop& product);
  static void ChangePayLevel(int level);  // another level begins its counts anew

 private:
  void Begin();
  void TakeRemoteGroup();
  void StopWaitingForRemoteGroup();
  static void CloseDay(const Global::PayLevelConfig& rules);
};

void AddPayLevelDebugRows();
