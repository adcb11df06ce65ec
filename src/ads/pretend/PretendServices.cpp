/*
 * Each service here writes its calls down through Note and answers through Report, so the delay,
 * repetition and thread set in StandIn apply to its callbacks. The answers come from public fields
 * that a test can set, or from ids derived from the device. The review is different: its two steps
 * are coroutines that return their result to the caller.
 */
#include "ads/pretend/PretendServices.h"

#include "engine/io/Device.h"
#include "framework/text/Sha1.h"
#include "ui/popups/UIPopupNoticeController.h"

namespace {

std::string IdOfDevice(const std::string& purpose) {
  // Hashing the purpose together with the device's id gives push and adid different values that
  // stay the same from run to run while the device's id does.
  return "test-" + purpose + "-" + Sha1::HashEx(purpose + Device::Get().uniqueId).substr(0, 16);
}

std::string Listed(const AttributionService::Parameters& parameters) {
  std::string text;
  for (auto& [key, value] : parameters) text += " " + key + "=" + value;
  return text;
}

}  // namespace

// --- Analytics ---

std::string PretendAnalytics::PushToken() { return IdOfDevice("push"); }

void PretendAnalytics::CheckAndFixDependencies(std::function<void(const std::string&)> done) {
  Note("CheckAndFixDependencies");
  // The status is copied at the time of asking, so changing it later doesn't alter an answer still
  // under way.
  Report([done, answer = status] { done(answer); });
}

void PretendAnalytics::Listen(Listener given) {
  listener = std::move(given);
  Report([onToken = listener.onToken, token = PushToken()] { onToken(token); });
}

void PretendAnalytics::LogEvent(const std::string& name, const Json::Object& parameters) {
  Note("LogEvent " + name + " " + Json(parameters).Write());
}

void PretendAnalytics::RecordException(const std::string& type, const std::string& message) {
  Note("RecordException " + type + ": " + message);
}

// --- Attribution ---

void PretendAttribution::Start(Setup setup) {
  Note("Start");
  setup_ = std::move(setup);
  Report([onSession = setup_.onSession] { onSession({.succeeded = true}); });
}

// The campaign is known once the device is.
void PretendAttribution::GetAdid(std::function<void(const std::string&)> done) {
  Report([done, id = IdOfDevice("adid")] { done(id); });
  // The handler comes from the Setup that Start stored, so Start has to run before this.
  Report([onAttribution = setup_.onAttribution, found = attribution] { onAttribution(found); });
}

void PretendAttribution::GetIdfa(std::function<void(const std::string&)> done) {
  Report([done, id = Device::Get().advertisingId] { done(id); });
}

void PretendAttribution::TrackEvent(const Event& event) {
  auto call = "TrackEvent " + event.token + Listed(event.partnerParameters) + Listed(event.callbackParameters);
  // Only an event with a revenue gets this tail: 4.99 in USD for transaction T1 is added as ",
  // 4.99 USD by T1".
  if (event.revenue) call += Format(", {0} {1} by {2}", {*event.revenue, event.currency, event.transactionId});
  Note(std::move(call));
  Report([onEvent = setup_.onEvent] { onEvent({.succeeded = true}); });
}

void PretendAttribution::TrackAdRevenue(const AdRevenue& ad) {
  Note(Format("TrackAdRevenue {0} {1} from {2} {3} {4} {5}",
              {ad.revenue, ad.currency, ad.source, ad.network, ad.unit, ad.placement}));
}

void PretendAttribution::AddGlobalPartnerParameter(const std::string& key, const std::string& value) {
  Note("AddGlobalPartnerParameter " + key + "=" + value);
}

void PretendAttribution::AddGlobalCallbackParameter(const std::string& key, const std::string& value) {
  Note("AddGlobalCallbackParameter " + key + "=" + value);
}

// --- The others ---

void PretendRemoteConfig::Fetch(int cacheSeconds, std::function<void(FetchStatus)> done) {
  Note(Format("Fetch what is older than {0} s", {cacheSeconds}));
  // What is fetched waits here until Activate; GetString goes on giving the old values. The cache
  // time is only noted, so each fetch takes all that is published at that moment.
  fetched_ = published;
  Report([done] { done(Success); });
}

Task<ReviewService::Prepared> PretendReview::RequestReviewFlow() {
  Note("RequestReviewFlow");
  // The result is returned and not reported, so of the settings in reports only the delay counts
  // here.
  co_await RealSeconds(reports.delay);
  co_return Prepared{.error = error, .info = "test"};
}

Task<std::string> PretendReview::LaunchReviewFlow(std::string) {
  Note("LaunchReviewFlow");
  // With an error set, the notice isn't opened and the caller gets the error at once. An empty
  // string, returned after the notice has been answered, means success.
  if (!error.empty()) co_return error;
  auto telling = UIPopupNoticeController::Ask({.DescString = "&key.UI_test_review", .HasCloseButton = false});
  co_await telling;
  co_return "";
}

std::string PretendTuner::Start() {
  Note("Start");
  return "Ok";
}

void PretendTuner::OnUpload(std::function<void(const std::string&)> handler) {
  // The handler isn't kept; registering it is what brings the report of an upload named "test".
  Report([handler] { handler("test"); });
}
