#pragma once
// OutsideServices holds what the phone offers of other companies' services. Each is there or not for a whole run of the
// game, and whatever needs a missing one is switched off. They are called on the main thread; what they report through
// a std::function may come on any thread, inside the call or long after it. They start with the game: one that sends
// anything has to wait by itself until the player has agreed to the privacy policy.

#include "framework/Singleton.h"

class AnalyticsService;
class AppleSignInService;
class AttributionService;
class Billing;
class MediationService;
class PerformanceTuner;
class RemoteConfigService;
class ReviewService;
class SocialService;

struct OutsideServices : Singleton<OutsideServices> {
  std::shared_ptr<AnalyticsService> analytics;
  std::shared_ptr<AppleSignInService> appleSignIn;
  std::shared_ptr<AttributionService> attribution;
  std::shared_ptr<Billing> billing;
  std::shared_ptr<MediationService> mediation;
  std::shared_ptr<PerformanceTuner> tuner;
  std::shared_ptr<RemoteConfigService> remoteConfig;
  std::shared_ptr<ReviewService> review;
  std::shared_ptr<SocialService> social;
};
