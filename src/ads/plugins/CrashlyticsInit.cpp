/*
 * Starts the analytics service in steps and reacts to what it delivers. Begin asks for the
 * dependency check, and only a good answer attaches the listeners, sets the shared Initialized
 * flag and fetches the remote configuration. Tokens, messages and links then arrive on the main
 * thread and are passed on as events. Work that must wait for a player id, a login or the network
 * is left to Update, which watches two flags.
 */
#include "ads/plugins/CrashlyticsInit.h"

#include "ads/plugins/FirebasePlugin.h"
#include "config/ChangeableConfig.h"
#include "net/APIManager.h"
#include "net/AccountManager.h"
#include "platform/OutsideServices.h"
#include "platform/RemoteConfigService.h"
#include "protocol/account.pb.h"
#include "sdk/CommonGameEvent.h"
#include "sdk/SDKEvents.h"
#include "sdk/Utils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

StorageCommon& Common() { return StorageManager::Instance().GetStorage<StorageCommon>(); }

void FetchRemoteConfig() {
  RemoteConfigService::current = OutsideServices::Instance().remoteConfig.get();
  // The pointer is a bare one to an object that OutsideServices holds, so it is cleared at a
  // reset.
  AtReset([] { RemoteConfigService::current = nullptr; });
  ChangeableConfig::Instance().FetchDataAsync(false);
}

}  // namespace

void CrashlyticsInit::Begin(std::shared_ptr<AnalyticsService> service) {
  service_ = std::move(service);
  service_->CheckAndFixDependencies(OnMainThread<const std::string&>({this, &CrashlyticsInit::OnDependenciesChecked}));
}

void CrashlyticsInit::Update() {
  // Both steps are tried again at each Update until their conditions hold, so the token, the login
  // and the network may come in whatever order.
  if (!userIdSet_ && FirebaseState::Instance().Initialized) GiveUserId();
  if (tokenUpdated_ && AccountManager::Instance().HasLogin() && APIManager::Instance().HasNetwork()) SendToken();
}

void CrashlyticsInit::OnDependenciesChecked(const std::string& status) {
  Log::Note("Firebase CheckAndFixDependenciesAsync() : {0}", status);
  // A second answer must not attach the listeners twice.
  if (FirebaseState::Instance().Initialized) return;
  if (status != AnalyticsService::kAvailable) {
    Log::Note("Firebase Plugin.Initialized5");
    Log::Error("Could not resolve all Firebase dependencies: {0}", status);
    return;
  }
  Log::Note("Firebase Plugin.Initialized1");
  Log::Note("Firebase Init Messaging");
  Log::Note("Firebase DynamicLinks Initialize ");
  service_->Listen({
      .onToken = OnMainThread<const std::string&>({this, &CrashlyticsInit::OnTokenReceived}),
      .onMessage = OnMainThread<const std::optional<PushMessage>&>({this, &CrashlyticsInit::OnMessageReceived}),
      .onDynamicLink = OnMainThread<const DynamicLink&>({this, &CrashlyticsInit::OnDynamicLink}),
  });
  Log::Note("Firebase Plugin.Initialized2");
  // From here on Update may hand over the player id, and FirebasePlugin stops dropping its events.
  FirebaseState::Instance().Initialized = true;
  FetchRemoteConfig();
  Log::Note("Firebase Plugin.Initialized4");
}

void CrashlyticsInit::OnTokenReceived(const std::string& token) {
  Log::Note("Firebase Received Registration Token");
  Common().firebaseInstanceId = token;
  // The token isn't sent from here, because login or network may still be lacking. Update sends it
  // once both are there.
  tokenUpdated_ = true;
  SendCommonGameEvent(CommonGameEventType::FirebaseIdUpdated, {token});
  EventBus::Send(FirebaseInstanceIdReceived{token});
}

void CrashlyticsInit::OnMessageReceived(const std::optional<PushMessage>& message) {
  if (message && !message->data.empty()) {
    std::string entries;
    for (auto& [key, value] : message->data) entries += Format("Key:{0} Value: {1}\n", {key, value});
    Log::Note("Firebase Received a new message: {0}", entries);
  }
  // Listeners are told even when there is no message, and then get an empty std::any to check for.
  EventBus::Send(FireBaseOnMessageReceivedEvent{message ? std::any(*message) : std::any()});
}

void CrashlyticsInit::OnDynamicLink(const DynamicLink& link) {
  Log::Note("Received dynamic link {0}", link.address);
  Log::Note("Received dynamic link Host {0}", link.host);
  Log::Note("Received dynamic link HostType {0}", link.hostType);
  Log::Note("Received dynamic link Query {0}", link.query);
  // Only the query travels on, as parsed pairs. The address and host end in the log.
  EventBus::Send(DeepLinkEvent(Utils::ParseQueryString(link.query)));
}

void CrashlyticsInit::GiveUserId() {
  const std::uint64_t player = Common().playerId;
  // The flag stays unset while there is no player id, so Update asks again.
  if (player == 0) return;
  userIdSet_ = true;
  service_->SetUserId(std::to_string(player));
  service_->SetCrashUserId(std::to_string(player));
}

void CrashlyticsInit::SendToken() {
  // Cleared before the request goes out, or each Update would send another one while the answer is
  // pending. A new token that arrives meanwhile sets the flag again and gets its own request.
  tokenUpdated_ = false;
  Protocol::CBindFirebase request;
  request.set_firebase_instance_id(Common().firebaseInstanceId());
  const APIManager::OnError retry{this, [this] { Run(SendTokenAgainLater()); }};
  APIManager::Instance().Send(
      request, [] { Log::Note("new firebase token sent to server"); }, retry);
}

Task<> CrashlyticsInit::SendTokenAgainLater() {
  Log::Note("new firebase token sent to server failed, retrying");
  co_await Seconds(kRetrySeconds);
  // Doesn't send by itself: after the 10 seconds it only raises the flag, so the retry again waits
  // for login and network.
  tokenUpdated_ = true;
}
