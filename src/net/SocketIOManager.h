#pragma once
// SocketIOManager is one lasting channel of the APIManager: it carries requests and the server's pushes while the
// player is logged in, and after a drop connects again, ever more rarely.

#include "net/APIManager.h"
#include "net/WebSocket.h"

class SocketIOManager {
 public:
  SocketIOManager(APIManager& gateway, std::string path) : gateway_(gateway), path_(std::move(path)) {}

  bool Connected() const { return connected_; }
  void Disconnect();
  void Update();

  void RegisterPushCallbacks(const std::string& name, APIManager::AnyReceiver receiver);
  Task<> Send(APIManager::Call call);

 private:
  static constexpr float kFirstDelay = 8, kLongestDelay = 256, kPingInterval = 30;

  void Connect();
  void Emit(const SocketIOPacket& packet);
  void Listen();
  void Take(WebSocketFrame frame);
  void OnConnect();
  void OnEnd(std::string_view reason = {});
  void OnEvent(const SocketIOPacket& packet);
  void OnAck(const SocketIOPacket& packet);

  APIManager& gateway_;
  std::string path_, token_;
  std::unique_ptr<WebSocket> socket_;  // from the start of an attempt until it ends
  SocketIOReader reader_;
  bool connected_ = false;
  float reconnectTimer_ = 0, reconnectDelay_ = kFirstDelay, pingTimer_ = 0;
  std::optional<double> lastDrop_;          // in game time
  float silence_ = 0, longestSilence_ = 0;  // after which the server counts as gone

  std::uint64_t lastId_ = 0;
  std::map<std::uint64_t, APIManager::Call> unacknowledged_;
  std::map<std::string, APIManager::AnyReceiver> pushReceivers_;
  APIManager::Queue pushes_;
};
