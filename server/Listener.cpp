/*
 * Connects libwebsockets to the Service on the loopback address. OnEvent finds or makes the
 * Connection of a socket and hands it the event; the Connection gathers what comes in, has
 * Service::Handle answer, and queues the result. Send writes nothing itself: it asks for a
 * writable event, which then takes one entry from the queue. HTTP and web sockets share the
 * buffer, the queue and the timer, and a method that returns kHangUp closes the connection.
 */
#include "Listener.h"

#include <libwebsockets.h>

#include <deque>

#include "Service.h"
#include "framework/text/StringUtils.h"
#include "protocol/SocketIOPacket.h"

namespace {

constexpr int kGoOn = 0, kHangUp = -1;
constexpr int kRequestSeconds = 30, kLoginSeconds = 10, kPingSeconds = 25;
constexpr std::string_view kFiles = "/files/";
// In bytes: a request as it travels, the text of a packet, and what may wait for a peer that doesn't read.
constexpr std::size_t kLargestRequest = 1 << 20, kLongestText = 4096, kMostUnread = 1 << 20;

class Connection {
 public:
  explicit Connection(lws* socket)
      : socket_(socket), service_(*static_cast<Service*>(lws_context_user(lws_get_context(socket)))) {}

  // --- HTTP: one request, one reply ---

  int OnHead(std::string_view uri) {
    // Set once and not renewed by later pieces, so the thirty seconds cover the whole request,
    // however steadily it trickles in.
    lws_set_timer_usecs(socket_, kRequestSeconds * LWS_USEC_PER_SEC);
    if (uri.starts_with(kFiles)) return SendFile(uri.substr(kFiles.size()));
    route_ = service_.routes.Find(Header("x-method"), uri);
    token_ = Header("x-token");
    isGzip_ = !Header("x-gzip").empty();
    acceptsGzip_ = !Header("x-accept-gzip").empty();
    char length[24] = {};
    lws_hdr_copy(socket_, length, sizeof length, WSI_TOKEN_HTTP_CONTENT_LENGTH);
    // A length that is missing, zero or unreadable isn't greater than 0, so the request is
    // answered now with an empty body. With a length of 12 the answer waits until the body is
    // complete.
    return StringUtils::ReadWhole<std::size_t>(length) > 0 ? kGoOn : OnBody();
  }

  // The piece is added before the size is checked: a total of 1048576 bytes still passes, one more
  // hangs up.
  int OnPiece(std::string_view piece) { return (incoming_ += piece).size() <= kLargestRequest ? kGoOn : kHangUp; }

  int OnBody() {
    // A request for a file may carry a body too. Its reply is queued by then, and a second must
    // not follow.
    if (!outgoing_.empty()) return kGoOn;
    const auto answer = service_.Handle(route_, token_, {incoming_, isGzip_}, acceptsGzip_);
    Send({Format("HTTP/1.1 200 OK\r\nconnection: close\r\ncontent-length: {0}\r\nx-server-time: {1}\r\nx-errno: {2}\r\n"
                 "x-errmsg: {3}\r\n{4}\r\n",
                 {answer.body.bytes.size(), answer.time, answer.error, answer.message,
                  answer.body.gzip ? "x-gzip: 1\r\n" : ""}) +
          answer.body.bytes});
    return kGoOn;
  }

  int WriteReply() {
    if (outgoing_.empty()) return kGoOn;
    Write(LWS_WRITE_HTTP_FINAL);
    return kHangUp;
  }

  // --- Socket.IO ---

  int OnUpgrade() {
    char token[256] = {};
    if (auto* found = lws_get_urlarg_by_name(socket_, "x-token=", token, sizeof token)) token_ = found;
    Send({Format(R"(0{{"sid":"local","upgrades":[],"pingInterval":{0},"pingTimeout":{0}}})", {kPingSeconds * 1000})});
    lws_set_timer_usecs(socket_, kLoginSeconds * LWS_USEC_PER_SEC);
    return kGoOn;
  }

  // There are only so many places. A request that takes too long makes room, and so does whoever hasn't logged in to a
  // web socket, or hasn't said a word there since the last ping.
  int OnTimer() {
    // HTTP leaves hasLogin_ false, so its timer ends the connection here. On a web socket the
    // frame that logs in also counts as a word, so the check ten seconds after the upgrade passes
    // and sends the first ping.
    if (!hasLogin_ || !hasSpoken_) return kHangUp;
    hasSpoken_ = false;
    Send({{SocketIOPacket::kPing}});
    lws_set_timer_usecs(socket_, kPingSeconds * LWS_USEC_PER_SEC);
    return kGoOn;
  }

  int OnFrame(std::string_view piece) {
    const bool binary = lws_frame_is_binary(socket_);
    // OnPiece has to run first, because the limit for text counts this piece too. A peer with too
    // much unread is dropped when it sends again.
    if (OnPiece(piece) == kHangUp || (!binary && incoming_.size() > kLongestText) || unread_ > kMostUnread)
      return kHangUp;
    hasSpoken_ = true;
    if (!lws_is_final_fragment(socket_)) return kGoOn;
    const auto packet = reader_.Take({std::exchange(incoming_, {}), binary});
    if (packet && packet->type == SocketIOPacket::Connect) LogIn();
    if (packet && packet->type == SocketIOPacket::Event && packet->id) Acknowledge(*packet);
    return kGoOn;
  }

  int WriteFrame() {
    if (outgoing_.empty()) return kGoOn;
    // Each event writes one frame, so the next event is asked for here. Once the queue is empty,
    // that event ends in the line above.
    lws_callback_on_writable(socket_);
    const int result = Write(outgoing_.front().binary ? LWS_WRITE_BINARY : LWS_WRITE_TEXT);
    // Whoever is refused still gets the ConnectError, and loses the connection when the queue has
    // drained.
    return isRefused_ && outgoing_.empty() ? kHangUp : result;
  }

 private:
  // The library wants the colon as part of the name: "x-token" is looked up as "x-token:", 8
  // characters. A missing header leaves the zeroed buffer, thus an empty string.
  std::string Header(const std::string& name) const {
    char value[256] = {};
    lws_hdr_custom_copy(socket_, value, sizeof value, (name + ":").c_str(), static_cast<int>(name.size() + 1));
    return value;
  }

  int SendFile(std::string_view name) {
    const auto file = service_.PublicFile(name);
    const auto content = file.value_or("");
    Send({Format("HTTP/1.1 {0}\r\nconnection: close\r\ncontent-length: {1}\r\n\r\n",
                 {file ? "200 OK" : "404 Not Found", content.size()}) +
          content});
    return kGoOn;
  }

  void LogIn() {
    hasLogin_ = service_.Knows(token_);
    isRefused_ = !hasLogin_;
    Emit({.type = hasLogin_ ? SocketIOPacket::Connect : SocketIOPacket::ConnectError,
          .data = Json::Object{{"sid", "local"}}});
  }

  void Acknowledge(const SocketIOPacket& request) {
    const auto answer = service_.Handle(service_.routes.Find(request.data[0].Get<std::string>()), token_,
                                        {request.Attachment(), request.data[2].Get(false)}, true);
    Emit({SocketIOPacket::Ack,
          request.id,
          Json::List{static_cast<int>(answer.error), answer.message, SocketIOPacket::Placeholder(), answer.body.gzip},
          {answer.body.bytes}});
    // Pushes queue behind the acknowledgement. They go unzipped, since their list has no flag for
    // gzip as the acknowledgement's has.
    for (auto& push : answer.pushes)
      Emit({.data = Json::List{"/push", NameOf(*push), SocketIOPacket::Placeholder()},
            .attachments = {Body::Seal(service_.secret, Encode(*push), false).bytes}});
  }

  void Emit(const SocketIOPacket& packet) {
    for (auto& frame : packet.Frames()) Send(std::move(frame));
  }

  void Send(WebSocketFrame frame) {
    unread_ += frame.data.size();
    outgoing_.push_back(std::move(frame));
    lws_callback_on_writable(socket_);
  }

  // The queue must not be empty. The library puts its own frame header into the LWS_PRE bytes
  // before the payload, so the data is copied behind that much padding.
  int Write(lws_write_protocol kind) {
    auto padded = std::string(LWS_PRE, '\0') + outgoing_.front().data;
    unread_ -= outgoing_.front().data.size();
    outgoing_.pop_front();
    return lws_write(socket_, reinterpret_cast<unsigned char*>(padded.data()) + LWS_PRE, padded.size() - LWS_PRE,
                     kind) < 0
               ? kHangUp
               : kGoOn;
  }

  lws* socket_;
  Service& service_;
  const APIEntry* route_ = nullptr;
  std::string token_, incoming_;
  bool isGzip_ = false, acceptsGzip_ = false;
  bool hasLogin_ = false, isRefused_ = false, hasSpoken_ = false;  // of a web socket
  SocketIOReader reader_;
  std::deque<WebSocketFrame> outgoing_;
  std::size_t unread_ = 0;  // their bytes
};

// An exception must not pass through the C library that calls this, so it ends the one connection
// instead.
int OnEvent(lws* socket, lws_callback_reasons reason, void*, void* data, std::size_t size) try {
  static std::map<lws*, Connection> connections;
  auto connection = [socket]() -> Connection& { return connections.try_emplace(socket, socket).first->second; };
  auto bytes = [=] { return std::string_view(static_cast<char*>(data), size); };
  switch (reason) {
    case LWS_CALLBACK_HTTP: return connection().OnHead(bytes());
    case LWS_CALLBACK_HTTP_BODY: return connection().OnPiece(bytes());
    case LWS_CALLBACK_HTTP_BODY_COMPLETION: return connection().OnBody();
    case LWS_CALLBACK_HTTP_WRITEABLE: return connection().WriteReply();
    case LWS_CALLBACK_ESTABLISHED: return connection().OnUpgrade();
    case LWS_CALLBACK_RECEIVE: return connection().OnFrame(bytes());
    case LWS_CALLBACK_SERVER_WRITEABLE: return connection().WriteFrame();
    case LWS_CALLBACK_TIMER: return connection().OnTimer();
    // A later socket may get the same address, and would otherwise inherit this one's token and
    // login.
    case LWS_CALLBACK_WSI_DESTROY: connections.erase(socket); return kGoOn;
    default: return kGoOn;
  }
} catch (const std::exception& error) {
  Log::Error("A connection is closed: {0}", error.what());
  return kHangUp;
}

}  // namespace

Listener::Listener(Service& service, int port) : context_(nullptr, &lws_context_destroy) {
  // The library keeps the pointer while the context lives, hence static. The empty entry ends the
  // list.
  static const lws_protocols protocols[] = {{.name = "game", .callback = &OnEvent}, {}};
  lws_set_log_level(0, nullptr);
  lws_context_creation_info settings{};
  settings.port = port;
  settings.iface = "127.0.0.1";
  settings.protocols = protocols;
  settings.options = LWS_SERVER_OPTION_DISABLE_IPV6;
  settings.gid = settings.uid = -1;
  settings.fd_limit_per_thread = 256;
  settings.user = &service;
  context_.reset(lws_create_context(&settings));
  if (!context_) throw std::runtime_error("its port is taken or not allowed");
  service.url = Url();
}

// The port is asked of the library, because a port of 0 becomes a real one when the context opens.
std::string Listener::Url() const {
  return Format("http://127.0.0.1:{0}", {lws_get_vhost_listen_port(lws_get_vhost_by_name(context_.get(), "default"))});
}

void Listener::Run() {
  while (lws_service(context_.get(), 0) >= 0) continue;
}
