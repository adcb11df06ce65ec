#pragma once
// APIManager is the one way to the game's server. Each request is answered once, in a later frame, and never repeated.
//   APIManager::Instance().Send(Protocol::CListMail(), {this, &MailModel::OnList}, {this, &MailModel::OnError});
//   void MailModel::OnList(const Protocol::SListMail& reply);
//   void MailModel::OnError(const APIError& error);
// A request that needs the login waits for one that is under way. Every reply sets Clock::ServerMs.

#include <deque>

#include "engine/io/Device.h"
#include "framework/Singleton.h"
#include "protocol/APIConfig.h"
#include "protocol/Protocol.h"

namespace engine {
struct HttpRequest;
}
class SocketIOManager;

struct APIError {
  Protocol::ErrorCode code;  // the values are in protocol/error_code.pb.h
  std::string message;
  std::shared_ptr<const Protocol::Message> reply;  // what the server has sent along; none for a failure on this side

  std::string Name() const;  // "HttpTimeoutError"
};

// A request on its way, by either transport.
struct APICall {
  const APIEntry* route = nullptr;
  std::string encoded;
  Callback<void(const Protocol::Message&)> onResponse;
  Callback<void(const APIError&)> onError;
  bool answered = false;

  int Timeout() const;  // seconds
};

class APIManager : public Manager<APIManager> {
 public:
  using OnError = Callback<void(const APIError&)>;
  template <class T> using Receiver = Callback<void(const std::type_identity_t<T>&)>;

  APIManager();
  ~APIManager() override;

  // Only a request without a route, or with another's reply, fails inside this call.
  template <class Request, class Reply = Protocol::ReplyOf<Request>>
  void Send(const Request& request, Receiver<Reply> onResponse = {}, OnError onError = {}) {
    SendMessage(request, Reply::descriptor()->name(), Untyped<Reply>(std::move(onResponse)), std::move(onError));
  }

  bool isSilent = false;                             // while the player hasn't agreed to the privacy policy
  bool HasServer() const { return !host_.empty(); }  // the settings name one
  bool HasNetwork() const { return HasServer() && !isSilent && networkStatus_ != Reachability::None; }
  Reachability GetNetworkStatus() const { return networkStatus_; }

  // Goes by itself once a minute, and more often while the server's clock stands still.
  void HeartBeat(Callback<void(bool)> onFinish = {});

  // What the server pushes, if the settings open the socket channels. A second receiver of a type replaces the first.
  template <class T> void RegisterNotification(Receiver<T> receiver) {
    Register(T::descriptor()->name(), Untyped<T>(std::move(receiver)));
  }
  template <class T> void OnPush(Receiver<T> receiver) {
    OnPush(T::descriptor()->name(), Untyped<T>(std::move(receiver)));
  }
  void JoinNotificationChannel(const std::string& channelId);
  void CloseWebsockets();  // they connect again, with the token as it is then

 protected:
  void InitImmediately() override;
  void Update() override;

 private:
  friend class SocketIOManager;
  using Call = std::shared_ptr<APICall>;
  using AnyReceiver = Receiver<Protocol::Message>;

  // Callbacks that wait for their frame. One that throws is reported with the name of its message.
  class Queue {
   public:
    void Add(std::string name, std::function<void()> callback) {
      waiting_.emplace_back(std::move(name), std::move(callback));
    }
    void RunOne();

   private:
    std::deque<std::pair<std::string, std::function<void()>>> waiting_;
  };

  template <class T> static AnyReceiver Untyped(Receiver<T> receiver) {
    return [receiver = std::move(receiver)](const Protocol::Message& message) {
      receiver(static_cast<const T&>(message));
    };
  }
  void SendMessage(const Protocol::Message& request, std::string_view replyName, AnyReceiver onResponse,
                   OnError onError, SocketIOManager* channel = nullptr);
  void Register(const std::string& name, AnyReceiver receiver);
  void OnPush(const std::string& name, AnyReceiver receiver);
  void OnNotification(const Protocol::Message& pushed);

  // The first answer to a call counts.
  void Answer(const Call& call, int error, std::string message, std::shared_ptr<const Protocol::Message> reply = {});
  static void HeedLoginError(int error, const std::string& sentToken);
  static std::vector<std::pair<std::string, std::string>> Identity();

  // In HttpExchange.cpp.
  Task<> Exchange(Call call);
  std::shared_ptr<HttpRequest> BuildRequest(const APICall& call) const;
  void ReadResult(const Call& call, const HttpRequest& request, const std::string& sentToken);
  void ReadReply(const Call& call, const HttpRequest& request, const std::string& sentToken);

  std::string host_, secret_;
  APIConfig routes_;
  Reachability networkStatus_ = Reachability::None;
  float networkTimer_ = 0, heartBeatTimer_ = 0;
  bool hasTimeInHeaders_ = false;  // the server tells it with every reply, and a heart beat tells it no second time
  std::unique_ptr<SocketIOManager> requestChannel_, notificationChannel_;
  std::map<std::string, AnyReceiver> notificationReceivers_;
  Queue responses_, errors_, notifications_;
};
