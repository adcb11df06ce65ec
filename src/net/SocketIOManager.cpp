/*
 * Drives a Socket.IO connection from the game's Update. Frames collected from the WebSocket become
 * packets, which go to the handler for connects, events or acknowledgements. A request waits in
 * unacknowledged_ under its packet id until its acknowledgement or its time-out takes it out.
 * Every socket ends in OnEnd, which either connects again itself or leaves that to the timer in
 * Update.
 */
#include "net/SocketIOManager.h"

#include "engine/core/Bytes.h"
#include "net/AccountManager.h"
#include "net/BIManager.h"
#include "net/NetHooks.h"
#include "protocol/Body.h"
#include "protocol/error_code.pb.h"
#include "sdk/SDKEvents.h"

namespace {

constexpr float kConnectSeconds = 20;

// Percent-encodes whatever isn't a letter or digit, so that no value can break the query apart: "a
// b" becomes "a%20b".
std::string Escaped(std::string_view text) {
  std::string escaped;
  for (char letter : text)
    escaped += std::isalnum(static_cast<unsigned char>(letter)) ? std::string(1, letter) : "%" + ToHex({&letter, 1});
  return escaped;
}

}  // namespace

// With lastDrop_ empty, OnEnd takes this for a first drop and connects again at once. An attempt
// still under way is left alone.
void SocketIOManager::Disconnect() {
  if (!connected_) return;
  lastDrop_.reset();  // the game itself wants a new connection
  OnEnd();
}

void SocketIOManager::Update() {
  if (socket_) Listen();
  pushes_.RunOne();
  if (!connected_) reconnectTimer_ += Clock::Delta();
  // The waits are 8, 16, 32 and so on up to 256 seconds, until OnConnect puts the delay back to 8.
  // While an earlier attempt is still open Connect does nothing, yet the delay doubles all the
  // same.
  if (!connected_ && reconnectTimer_ > reconnectDelay_) {
    reconnectDelay_ = std::min(reconnectDelay_ * 2, kLongestDelay);
    reconnectTimer_ = 0;
    Connect();
  }
  pingTimer_ += Clock::Delta();
  // connected_ implies a socket, since OnEnd clears both; Emit relies on that.
  if (pingTimer_ > kPingInterval && connected_) {
    pingTimer_ = 0;
    Emit({.data = Json::List{"/ping"}});
  }
}

void SocketIOManager::RegisterPushCallbacks(const std::string& name, APIManager::AnyReceiver receiver) {
  if (!pushReceivers_.insert_or_assign(name, std::move(receiver)).second)
    Log::Note("push callback duplicated, replacing...");
}

// Needs an open socket, as Emit doesn't check for one. The wait runs its full length even if OnAck
// has answered meanwhile, so the last line relies on a second answer to the same call having no
// effect. A call cut off by a drop also stays until then.
Task<> SocketIOManager::Send(APIManager::Call call) {
  // Ids start at 1, which leaves 0 to OnAck as the mark of a packet without one.
  const auto id = ++lastId_;
  unacknowledged_[id] = call;
  auto body = Body::Seal(gateway_.secret_, call->encoded, call->route->gzip);
  SocketIOPacket packet{
      .id = id, .data = Json::List{std::string(call->route->request), SocketIOPacket::Placeholder(), body.gzip}};
  packet.attachments.push_back(std::move(body.bytes));
  Emit(packet);
  co_await Seconds(call->Timeout());
  unacknowledged_.erase(id);
  gateway_.Answer(call, Protocol::HTTP_TIMEOUT_ERROR, "websocket timeout");
}

void SocketIOManager::Connect() {
  auto& account = AccountManager::Instance();
  if (socket_ || !account.HasLogin() || !gateway_.HasNetwork()) return;
  // Kept because the account may get a new token while this socket lives; OnAck reports login
  // errors against the one used here.
  token_ = account.Token();
  auto url = gateway_.host_ + path_ + "?EIO=4&transport=websocket&x-token=" + Escaped(token_) +
             "&x-type=protobuf&x-encrypted=true";
  for (auto& [name, value] : APIManager::Identity()) url += "&" + name + "=" + Escaped(value);
  socket_ = std::make_unique<WebSocket>(std::move(url));
  // A packet left half read by the last socket must not mix with the frames of this one.
  reader_ = {};
  silence_ = 0;
  // Holds until the server's open frame brings its own terms.
  longestSilence_ = kConnectSeconds;
}

void SocketIOManager::Emit(const SocketIOPacket& packet) {
  for (auto& frame : packet.Frames()) socket_->Send(std::move(frame));
}

void SocketIOManager::Listen() {
  auto [frames, ended, reason] = socket_->Collect();
  silence_ = frames.empty() ? silence_ + Clock::UnscaledDelta() : 0;
  for (auto& frame : frames) {
    if (frame.data == "41" || frame.data.starts_with("44") || frame.data == "1")  // sent away, refused, closed
      if (!frame.binary) return OnEnd();
    // A frame that can't be handled is logged, and those after it still get their turn.
    try {
      Take(std::move(frame));
    } catch (const std::exception& error) {
      Log::Error("websocket error: {0}", error.what());
    }
  }
  // Comes after the loop, so frames that arrived before the end are still handled.
  if (ended || silence_ > longestSilence_) OnEnd(reason);
}

void SocketIOManager::Take(WebSocketFrame frame) {
  if (!frame.binary && frame.data.starts_with(SocketIOPacket::kPing)) return socket_->Send({{SocketIOPacket::kPong}});
  if (!frame.binary && frame.data.starts_with(SocketIOPacket::kOpen)) {
    const auto terms = Json::Parse(frame.data.substr(1));
    // The terms are in milliseconds: the defaults give (25000 + 20000) / 1000 = 45 seconds of
    // allowed silence.
    longestSilence_ = (terms["pingInterval"].Get(25000.f) + terms["pingTimeout"].Get(20000.f)) / 1000;
    return Emit({.type = SocketIOPacket::Connect});
  }
  const auto packet = reader_.Take(std::move(frame));
  // Nothing yet, for instance while a packet still waits for its attachment.
  if (!packet) return;
  if (packet->type == SocketIOPacket::Connect) OnConnect();
  if (packet->type == SocketIOPacket::Event) OnEvent(*packet);
  if (packet->type == SocketIOPacket::Ack) OnAck(*packet);
}

void SocketIOManager::OnConnect() {
  connected_ = true;
  reconnectDelay_ = kFirstDelay;
  reconnectTimer_ = 0;
  Log::Note("SocketIO Connected");
  SendCommonGameEvent(CommonGameEventType::SocketIoConnected);
  EventBus::Send(SocketIOConnected{});
}

// An attempt that has failed waits for the timer. A connection that has dropped is made again at once, unless the
// server has just hung up once before.
void SocketIOManager::OnEnd(std::string_view reason) {
  socket_ = nullptr;
  const bool wasConnected = connected_;
  connected_ = false;
  if (!wasConnected) {
    Log::Error(reason.empty() ? "SocketIO Error" : "SocketIO Error: {0}", reason);
    SendCommonGameEvent(CommonGameEventType::SocketIoError);
    return EventBus::Send(SocketIOError{});
  }
  Log::Note("SocketIO Disconnect");
  SendCommonGameEvent(CommonGameEventType::SocketIoDisconnected);
  EventBus::Send(SocketIODisconnected{});
  // Dropped at 100 s, it connects at once. Dropped again at 105 s, it is under 8 seconds later, so
  // the timer in Update takes over; at 120 s it would connect at once again.
  const auto before = std::exchange(lastDrop_, Clock::Time());
  const bool hangsUpAgain = before && Clock::Time() - *before < kFirstDelay;
  if (!hangsUpAgain) Connect();
}

void SocketIOManager::OnEvent(const SocketIOPacket& packet) {
  const auto event = packet.data[0].Get<std::string>();
  if (event == "/debug") Log::Note("websocket debug: {0}", packet.data.Write());
  if (event == "/error") Log::Error("websocket error: {0}", packet.data.Write());
  if (event != "/push" || packet.data[1].IsNull()) return;

  const auto name = packet.data[1].Get<std::string>();
  const auto found = pushReceivers_.find(name);
  if (found == pushReceivers_.end()) return Log::Error("websocket push {0} no callbacks", name);
  const auto message = Protocol::Decode(name, Body{packet.Attachment()}.Open(gateway_.secret_));
  // Runs later from Update, so it holds its own copy of the receiver and doesn't refer to the
  // packet.
  pushes_.Add(name, [receiver = found->second, message] { receiver(*message); });
}

// Its arguments are the error's number and text, the body, and whether that is compressed.
void SocketIOManager::OnAck(const SocketIOPacket& packet) {
  // Taken out of the map, so a repeated acknowledgement, or one after the time-out, finds nothing
  // and is dropped.
  const auto waiting = unacknowledged_.extract(packet.id.value_or(0));
  if (!waiting) return;
  auto& call = waiting.mapped();
  try {
    const Body body{packet.Attachment(), packet.data[3].Get(false)};
    // Decoded before the error number is looked at, so that an error too can hand its reply to the
    // caller.
    auto reply = Protocol::Decode(Protocol::ReplyName(call->route->request), body.Open(gateway_.secret_));
    const auto error = packet.data[0].TryGet<int>();
    if (!error) throw std::runtime_error("the acknowledgement has no error number");
    APIManager::HeedLoginError(*error, token_);
    if (error == Protocol::FACEBOOK_AUTH_EXPIRE_ERROR) NetHooks::Instance().signIn.onFacebookAuthExpire();
    gateway_.Answer(call, *error, packet.data[1].Get<std::string>(), std::move(reply));
  } catch (const std::exception& error) {
    // The call is answered here at once with the failure, not left to its time-out.
    gateway_.Answer(call, Protocol::UNKNOWN_ERROR, error.what());
    Log::Note("APIManager Exception {0} ", error.what());
    BIManager::Instance().SendException(std::current_exception(), call->route->request);
  }
}
