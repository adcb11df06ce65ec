#pragma once
// What the game's services tell whoever listens, through the EventBus:
//   EventBus::Register<ProfileConflictEvent>({this, &SDKEventsHandler::OnConflict});
//   EventBus::Send(ProfileConflictEvent{profile});

#include <any>

#include "framework/OrderedMap.h"
#include "framework/events/EventBus.h"
#include "sdk/save/ProfileServer.h"

// The save
struct ProfileFetchedEvent {};
struct ProfileCreatedEvent {};
struct ProfileConflictEvent {
  ::ServerProfile ServerProfile;
};
struct ProfileReplacedEvent {
  bool clear = false;  // the new save has no player id
};
struct ProfileResolvedEvent {
  bool server = false;  // the server's save was taken
};
struct NativeVersionChanged {
  std::string OldVersion, NewVersion;
};

// The account
struct LoginEvent {};
struct AccountLoginOtherDeviceEvent {};
struct ReauthFacebookAccessTokenPopEvent {};
struct ReauthFacebookAccessTokenSuccessEvent {};
struct ReauthFacebookAccessTokenFailureEvent {};
struct ReauthFacebookAccessTokenComfirmEvent {};
struct ReauthFacebookDataAccessPopEvent {};
struct ReauthFacebookDataAccessSuccessEvent {};
struct ReauthFacebookDataAccessFailureEvent {};

// The network
struct SocketIOConnected {};
struct SocketIODisconnected {};
struct SocketIOError {};
struct ConnectResServerSuccessEvent {};
struct ConnectResServerFailEvent {
  std::string Error;
};
struct ABTestRequestFinishEvent {
  bool success = false;
};
struct UserGroupConfigSuccess {};
struct SyncPersonasSuccessEvent {
  std::any Personas;  // the protocol's message
};
struct ConfigHubUpdatedEvent {};
struct FirebaseInstanceIdReceived {
  std::string FirebaseInstanceId;
};
struct FireBaseOnMessageReceivedEvent {
  std::any message;
};
struct AdjustIdUpdatedEvent {};

// A link opened the app.
struct DeepLinkEvent {
  DeepLinkEvent() = default;
  explicit DeepLinkEvent(OrderedMap<std::string, std::string> query)
      : rawData(std::move(query)), route(Value("route")), title(Value("title")), content(Value("content")) {}

  OrderedMap<std::string, std::string> rawData;
  std::string route, title, content;

 private:
  std::string Value(std::string_view key) const { return rawData.contains(key) ? rawData.at(key) : ""; }
};

// Updates and downloads
enum class AppUpdateResult { Newest, Suggested, Force };
struct CheckUpdateEvent {
  enum CheckUpdateEventType {
    CHECK_UPDATE_EVENT_TYPE_START,
    CHECK_UPDATE_EVENT_TYPE_FINISH,
    CHECK_UPDATE_EVENT_TYPE_FAILURE
  };
  CheckUpdateEventType checkUpdateEventType = CHECK_UPDATE_EVENT_TYPE_START;
  AppUpdateResult updateResult = AppUpdateResult::Newest;
  std::string errorNumber;
};
struct DownloadFileEvent {
  std::string name;   // as the file was asked for; a bundle's name ends in ".ab"
  std::string stage;  // "finish" once the file lies checked in its place; "DiskFullException" or "IOException"
  int bytesDownloaded = 0;
  std::string data;
};
struct DiskFullEvent {};
struct AssetCheckClearEvent {};

// Something that the player has to read.
struct ConfirmWindowEvent {
  std::string DescString;
  Callback<void()> OKCallback, CancelCallback;
  std::string OKButtonText, CancelButtonText;
  bool HasOkButton = true, HasCancelButton = false, HasCloseButton = true;
};

// Purchases
struct IAPInitialized {};
struct UnfulfilledPayment;
struct UnfulfilledPaymentPending {
  std::shared_ptr<UnfulfilledPayment> data;
};

// Advertising
struct AdsUnitDefine;
struct AdsLoadFailEvent {};
struct AdsCloseEvent {};
struct OnAdsLoadFinish {
  std::shared_ptr<::AdsUnitDefine> AdsUnitDefine;
};
struct OnAdsPlayStart {
  std::shared_ptr<::AdsUnitDefine> AdsUnitDefine;
};
struct OnAdsPlayFinish {
  std::shared_ptr<::AdsUnitDefine> AdsUnitDefine;
};
struct AdsOnCurrencySpend {
  AdsOnCurrencySpend(std::string name, int cut) : name(std::move(name)), cut(std::max(cut, 0)) {}
  std::string name;
  int cut;
};
