#include "ads/pretend/StandIns.h"

#include "ads/pretend/PretendAds.h"
#include "ads/pretend/PretendServices.h"
#include "ads/pretend/PretendSignIn.h"
#include "framework/DebugRows.h"
#include "platform/OutsideServices.h"
#include "sdk/ConfigurationController.h"

namespace {

void AddDebugRow(std::string_view name, const StandIn& service) {
  // The row holds a reference and reads the calls each time it is asked, so the service has to
  // outlive the row.
  auto lastCalls = [&service] {
    constexpr std::size_t kCallsShown = 8;
    std::string text;
    // Starts at the eighth call from the end: 292 of 300, or 0 when there are only 3. Taking the
    // smaller number first keeps the unsigned subtraction from wrapping.
    for (auto index = service.calls.size() - std::min(service.calls.size(), kCallsShown); index < service.calls.size();
         ++index)
      text += service.calls[index] + "\n";
    return text;
  };
  const DebugRows::Category page{"广告"};                  // "ads"
  page.Value<std::string>(name, "最近的调用", lastCalls);  // "the last calls"
}

}  // namespace

void StandIns::Install() {
  auto& services = OutsideServices::Instance();
  // Both places share one object, so what a test sets through StandIns is what the game meets.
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
  if (!ConfigurationController::MayPretend()) return;
  auto& services = StandIns::Instance();
  services.Install();
  AddDebugRow("TestAds", *services.ads);
  AddDebugRow("TestAnalytics", *services.analytics);
  AddDebugRow("TestAttribution", *services.attribution);
  AddDebugRow("TestSignIn", *services.signIn);
  AddDebugRow("TestTuner", *services.tuner);
}
