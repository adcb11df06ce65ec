#pragma once
// StandIns are the outside services of a desktop. They exist only while ConfigurationController::MayPretend holds.

#include "framework/Singleton.h"

class PretendAds;
class PretendAnalytics;
class PretendAttribution;
class PretendRemoteConfig;
class PretendReview;
class PretendSignIn;
class PretendTuner;

struct StandIns : Singleton<StandIns> {
  std::shared_ptr<PretendAds> ads;
  std::shared_ptr<PretendAnalytics> analytics;
  std::shared_ptr<PretendAttribution> attribution;
  std::shared_ptr<PretendRemoteConfig> remoteConfig;
  std::shared_ptr<PretendReview> review;
  std::shared_ptr<PretendSignIn> signIn;
  std::shared_ptr<PretendTuner> tuner;

  void Install();  // makes them, as the OutsideServices of this run
};

void RegisterStandIns();  // their windows, and themselves where they may be
