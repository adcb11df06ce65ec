/*
 * Sends protocol messages to the server and hands back the answers frame by frame. SendMessage
 * looks up the route, wraps the request in an APICall and gives it to a socket channel or to
 * Exchange. Answer takes the first result of a call and queues its callback, and Update runs at
 * most one callback of each queue per frame. Pushed notifications wait in a queue of their own.
 * Update also polls the network state and paces the heart beat.
 */
#include "net/APIManager.h"

#include "engine/core/ServerClock.h"
#include "net/AccountManager.h"
#include "net/BIManager.h"
#include "net/NetHooks.h"
#include "net/SocketIOManager.h"
#include "protocol/error_code.pb.h"
#include "protocol/notification_api.pb.h"
#include "protocol/others.pb.h"
#include "sdk/ConfigurationController.h"
#include "sdk/device/DeviceHelper.h"
#include "sdk/device/WrenlyNativeBridge.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {
constexpr float kHeartBeatInterval = 60, kNetworkInterval = 1;
constexpr float kHurriedHeartBeatInterval = 10;  // after a long sleep, while all countdowns stand still
}  // namespace

std::string APIError::Name() const { return Protocol::MemberName(code); }

int APICall::Timeout() const {
  // The longer one wins: 5 seconds in the route and 10 in the settings give 10.
  return std::max(route->timeout, ConfigurationController::Instance().APIServerTimeout());
}

// Both are defined here because the header only declares SocketIOManager, and a unique_ptr needs
// the whole type to destroy it.
APIManager::APIManager() = default;
APIManager::~APIManager() = default;

void APIManager::InitImmediately() {
  const auto& settings = ConfigurationController::Instance();
  host_ = settings.APIServerURL();
  // An empty URL passes through unchanged, and HasServer then says that there is no server.
  if (host_.ends_with('/')) host_.pop_back();
  secret_ = settings.APIServerSecret();
  routes_ = APIConfig(settings.API_Config_Class_Name);
  // Without this first reading HasNetwork would say no until the first poll, a second later.
  networkStatus_ = Device::Get().reachability;
  AtReset(&ServerClock::Forget);
  Log::Note("api server host = {0}", host_);

  if (settings.Socket_IO_Enabled) requestChannel_ = std::make_unique<SocketIOManager>(*this, "/socket.io/");
  if (!settings.Server_Notification_Enabled) return;
  notificationChannel_ = std::make_unique<SocketIOManager>(*this, "/api/notification/socket.io/");
  notificationChannel_->RegisterPushCallbacks("PNotificationMessage", {this, &APIManager::OnNotification});
}

void APIManager::Update() {
  networkTimer_ += Clock::Delta();
  if (networkTimer_ >= kNetworkInterval) {
    networkTimer_ = 0;
    networkStatus_ = Device::Get().reachability;
  }
  heartBeatTimer_ += Clock::Delta();
  // The limit can shrink while the timer runs: if the clock comes to stand still at 25 seconds,
  // the next frame already sends, as 25 is more than 10.
  const bool isInHurry = HasNetwork() && ServerClock::StandsStill();
  if (heartBeatTimer_ > (isInHurry ? kHurriedHeartBeatInterval : kHeartBeatInterval)) {
    // The timer restarts even without a server, so the check is made once per interval and not in
    // each frame.
    heartBeatTimer_ = 0;
    if (HasServer()) HeartBeat();
  }
  if (requestChannel_) requestChannel_->Update();
  if (notificationChannel_) notificationChannel_->Update();
  // Ten waiting replies take ten frames, but a long queue of replies doesn't hold back errors or
  // notifications.
  for (auto* queue : {&responses_, &errors_, &notifications_}) queue->RunOne();
}

void APIManager::HeartBeat(Callback<void(bool)> onFinish) {
  Send(
      Protocol::CHeartBeat(),
      [this, onFinish](const Protocol::SHeartBeat& reply) {
        // If the headers already carry the time, they have set the clock, and the body is left
        // alone.
        if (!hasTimeInHeaders_) ServerClock::Synchronise(static_cast<std::int64_t>(reply.timestamp()));
        onFinish(true);
      },
      [onFinish](const APIError& error) {
        onFinish(false);
        // Before the first login, while the player reads the terms, say, there is nothing to keep alive.
        if (AccountManager::Instance().Status() == LoginStatus::LOGOUT) return;
        Log::Warning("heart beat errno = {0} errmsg = {1}", error.Name(), error.message);
      });
  // Counts the heart beats sent, whatever becomes of the reply.
  NetHooks::Instance().trackers.adjust("heart_beat", Json::Object{});
}

void APIManager::JoinNotificationChannel(const std::string& channelId) {
  if (!notificationChannel_ || !notificationChannel_->Connected())
    return Log::Error("serverNotificaitonManager null or disconnected");
  Protocol::CJoinNotificationChannel request;
  request.set_channel_id(channelId);
  // The reply is named by hand here, and SendMessage checks it against the request. Naming the
  // channel keeps the request off the other transports, since the join concerns this very
  // connection.
  SendMessage(
      request, "SJoinNotificationChannel", [channelId] { Log::Note("joined channel {0}", channelId); },
      [channelId] { Log::Error("failed to join channel {0}", channelId); }, notificationChannel_.get());
}

void APIManager::CloseWebsockets() {
  if (requestChannel_) requestChannel_->Disconnect();
  if (notificationChannel_) notificationChannel_->Disconnect();
}

void APIManager::Queue::RunOne() {
  if (waiting_.empty()) return;
  // Taken out of the queue before it runs, so a callback that throws isn't run again, and one that
  // adds to the queue doesn't disturb its own entry.
  const auto [name, callback] = std::move(waiting_.front());
  waiting_.pop_front();
  try {
    // Whatever is thrown stops here, so one bad callback can't keep the other queues or the next
    // frames from their turn.
    callback();
  } catch (...) {
    BIManager::Instance().SendException(std::current_exception(), name);
  }
}

void APIManager::SendMessage(const Protocol::Message& request, std::string_view replyName, AnyReceiver onResponse,
                             OnError onError, SocketIOManager* channel) {
  const auto& name = Protocol::NameOf(request);
  // The names must pair up, as CListMail does with SListMail, because Untyped later casts the
  // reply to the expected type without a check.
  if (!name.starts_with('C') || Protocol::ReplyName(name) != replyName) {
    Log::Error("request type {0} response type {1} not match", name, replyName);
    return onError({Protocol::PARAMETER_ERROR, "request and response type not match"});
  }
  auto* route = routes_.Find(name);
  if (!route) return onError({Protocol::API_NOT_EXISTS_ERROR, "api mapping dosen't contain the " + name});

  auto call =
      std::make_shared<APICall>(APICall{route, Protocol::Encode(request), std::move(onResponse), std::move(onError)});
  // A channel given by the caller goes first. Otherwise a route whose scheme starts with ws takes
  // the request channel while that is connected, and falls back to Exchange when it isn't.
  if (!channel && route->scheme.starts_with("ws") && requestChannel_ && requestChannel_->Connected())
    channel = requestChannel_.get();
  Run(channel ? channel->Send(call) : Exchange(call));
}

void APIManager::Register(const std::string& name, AnyReceiver receiver) {
  // The second value is false when the name was there already, and the new receiver has then taken
  // its place.
  if (!notificationReceivers_.insert_or_assign(name, std::move(receiver)).second)
    Log::Note("push callback duplicated, replacing...");
}

void APIManager::OnPush(const std::string& name, AnyReceiver receiver) {
  if (requestChannel_) requestChannel_->RegisterPushCallbacks(name, std::move(receiver));
}

void APIManager::OnNotification(const Protocol::Message& pushed) {
  // The cast holds because InitImmediately registers this method for PNotificationMessage alone.
  // That message is an envelope with the name and the encoded bytes of the real one.
  auto& notification = static_cast<const Protocol::PNotificationMessage&>(pushed);
  auto& name = notification.notification_type();
  const auto found = notificationReceivers_.find(name);
  if (found == notificationReceivers_.end()) return Log::Note("notification callback for {0} not found", name);
  const auto message = Protocol::Decode(name, notification.notification_data());
  // The receiver is copied into the queue, so replacing it meanwhile doesn't change who gets this
  // message.
  notifications_.Add(name, [receiver = found->second, message] { receiver(*message); });
}

void APIManager::Answer(const Call& call, int error, std::string message,
                        std::shared_ptr<const Protocol::Message> reply) {
  if (call->answered) return;
  // Set now and not when the callback runs, so a second answer is dropped even while the first
  // still waits in its queue.
  call->answered = true;
  const std::string name(call->route->request);
  // The lambda holds the call and the reply, which keeps both alive until their frame.
  if (error == Protocol::SUCCESS) return responses_.Add(name, [call, reply] { call->onResponse(*reply); });
  const APIError failure{static_cast<Protocol::ErrorCode>(error), std::move(message), std::move(reply)};
  errors_.Add(name, [call, failure] { call->onError(failure); });
}

// A late refusal of an old token says nothing of the one that has replaced it.
void APIManager::HeedLoginError(int error, const std::string& sentToken) {
  auto& account = AccountManager::Instance();
  // Heeded whichever token was sent, unlike the next case, which needs the token still in use.
  if (error == Protocol::REFRESH_TOKEN_EXPIRE_ERROR) account.OnRefreshTokenExpire();
  if (error == Protocol::TOKEN_EXPIRE_ERROR && sentToken == account.Token()) account.OnTokenExpire();
}

// Put together anew at each call, so a changed user group goes along with the next request.
std::vector<std::pair<std::string, std::string>> APIManager::Identity() {
  return {{"x-accept-gzip", "1"},
          {"x-platform", DeviceHelper::GetPlatformString()},
          {"x-client-version-name", DeviceHelper::GetAppVersion()},
          {"x-client-version-code", std::to_string(WrenlyNativeBridge::GetVersionCode())},
          {"User-Agent", DeviceHelper::GetUserAgent()},
          {"x-device-id", DeviceHelper::GetDeviceId()},
          {"x-user-group", std::to_string(StorageManager::Instance().GetStorage<StorageCommon>().adsPredictUserGroup)}};
}
