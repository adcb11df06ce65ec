#include "ads/pretend/StandIns.h"

#include "ads/pretend/PretendAds.h"
#include "ads/pretend/PretendServices.h"
#include "ads/pretend/PretendSignIn.h"
#include "platform/OutsideServices.h"
#include "sdk/ConfigurationController.h"

void StandIns::Install() {
  auto& services = OutsideServices::Instance();
  services.mediation = ads = std::make_shared<PretendAds>();
  services.analytics = analytics = std::make_shared<PretendAnalytics>();
  services.attribution = attribution = std::make_shared<PretendAttribution>();
  services.remoteConfig = remoteConfig = std::make_shared<PretendRemoteConfig>();
  services.review = review = std::make_shared<PretendReview>();
  services.social = signIn = std::make_shared<PretendSignIn>();
  services.tuner = tuner = std::make_shared<PretendTuner>();
}

void RegisterStandIns() {
  PretendAds::RegisterWindow();
  PretendSignIn::RegisterWindow();
  if (ConfigurationController::MayPretend()) StandIns::Instance().Install();
}
