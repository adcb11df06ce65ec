#pragma once
// The day of the local server's rota on which the most events run, for the benchmarks.
//   Trial trial(Trial::Settled, Trial::NotStarted);
//   LaunchOn(Day::Fullest, trial);
//   trial.GoIn();

#include "activity/ActivityManager.h"
#include "app/SceneHooks.h"
#include "testing/Trial.h"

enum class Day { Quiet, Fullest };

// On the fullest day the phone has a store and videos, and the player the level for all that runs.
inline void LaunchOn(Day day, Trial& trial) {
  if (day == Day::Quiet) return trial.Launch();
  trial.UseStandIns();
  trial.Launch();
  SceneHooks::Instance().loading.onServices += [] {
    constexpr double kHoursGone = 24, kHoursLeft = 72;
    for (const std::string type : {"GIFT_BAG_LINK", "TREASURE_HUNT", "FISHPOND_CLEANUP", "COIN_COLLECT",
                                   "LIMIT_TIME_ORDER", "BATTLE_PASS_II", "CARD_COLLECTION"})
      ActivityManager::Instance().StartByHand(ActivityRun::Around("OPS_EVENT_TYPE_" + type, kHoursGone, kHoursLeft));
  };
}
