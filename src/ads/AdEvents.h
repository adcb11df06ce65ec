/*
 * Names the ad events and the reasons for refusing an ad, and declares the one call that reports
 * them.
 */
#pragma once
// What the analytics hear of ads. The numbers are those of BiEventCommon in protocol/bi.proto.

#include "framework/text/Enum.h"

// A reason's place is the number that is sent, and also the order in which AdLogicManager asks its
// checks. Moving one changes both.
NAMED_ENUM(enum class, AdFailReason, AdNone, AdConfigDisable, AdPaid, AdNewuserlevel, AdOverdisplay, AdCommonCooldown,
           AdSeperateCooldown, AdNofill, AdMysteryPower, AdRvTaskReward, AdShopCloseTimesUnderLimit,
           AdDailyStartCooldown, AdCustom)

enum class AdEvent {
  RewardVideoShouldDisplay = 1,
  RewardVideoDisplay = 2,
  RewardVideoShouldNotDisplay = 3,
  RewardVideoDisplaySuccess = 4,
  InterstitialAdDisplay = 5,
  InterstitialAdShouldNotDisplay = 6,
  InterstitialAdDisplaySuccess = 11,
  OfferwallAdShouldDisplay = 17,
  OfferwallAdDisplay = 19,
  OfferwallAdDisplaySuccess = 20,
  RewardVideoUserCanceled = 21,
};

void SendAdEvent(AdEvent event, const std::string& placement, const std::vector<std::string>& parameters = {},
                 AdFailReason reason = AdFailReason::AdNone);
