#include "net/WebSocket.h"

#include <libwebsockets.h>

#include <atomic>
#include <deque>
#include <mutex>
#include <thread>

#include "protocol/Body.h"

// What the owner and the thread share. The thread may outlive the owner, since looking up a name can't be cut short.
class WebSocket::Line {
 public:
  void Run(std::string url) {
    static const lws_protocols protocols[] = {{.name = "socket", .callback = &Line::OnEvent}, {}};
    const char *scheme = nullptr, *host = nullptr, *path = nullptr;
    int port = 0;
    const bool readable = lws_parse_uri(url.data(), &scheme, &host, &port, &path) == 0;
    const bool secure = std::string_view(scheme) != "http";

    lws_context_creation_info settings{};
    settings.port = CONTEXT_PORT_NO_LISTEN;
    settings.protocols = protocols;
    settings.options = secure ? LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT : 0;
    settings.gid = settings.uid = -1;
    settings.fd_limit_per_thread = 4;
    settings.user = this;
    auto* context = readable ? lws_create_context(&settings) : nullptr;
    if (context) {
      SetContext(context);
      const auto target = "/" + std::string(path);
      const lws_client_connect_info connection{.context = context,
                                               .address = host,
                                               .port = port,
                                               .ssl_connection = secure ? LCCSCF_USE_SSL : 0,
                                               .path = target.c_str(),
                                               .host = host};
      if (!lws_client_connect_via_info(&connection)) ending_ = true;
      while (!ending_ && lws_service(context, 0) >= 0) continue;
      SetContext(nullptr);
      lws_context_destroy(context);
    }
    std::lock_guard lock(mutex_);
    news_.ended = true;
  }

  void Send(WebSocketFrame frame) {
    std::lock_guard lock(mutex_);
    outgoing_.push_back(std::move(frame));
    if (context_) lws_cancel_service(context_);
  }
  void End() {
    std::lock_guard lock(mutex_);
    ending_ = true;
    if (context_) lws_cancel_service(context_);
  }
  News Collect() {
    std::lock_guard lock(mutex_);
    return {std::exchange(news_.frames, {}), news_.ended};
  }

 private:
  void SetContext(lws_context* context) {
    std::lock_guard lock(mutex_);
    context_ = context;
  }

  static int OnEvent(lws* socket, lws_callback_reasons reason, void*, void* data, std::size_t size) {
    auto self = [socket]() -> Line& { return *static_cast<Line*>(lws_context_user(lws_get_context(socket))); };
    switch (reason) {
      case LWS_CALLBACK_CLIENT_ESTABLISHED: self().socket_ = socket; [[fallthrough]];
      case LWS_CALLBACK_EVENT_WAIT_CANCELLED:
        if (self().socket_) lws_callback_on_writable(self().socket_);
        return 0;
      case LWS_CALLBACK_CLIENT_RECEIVE: return self().Receive({static_cast<char*>(data), size}) ? 0 : -1;
      case LWS_CALLBACK_CLIENT_WRITEABLE: return self().WriteOne() ? 0 : -1;
      case LWS_CALLBACK_CLIENT_CONNECTION_ERROR:
      case LWS_CALLBACK_CLIENT_CLOSED:
        self().socket_ = nullptr;
        self().End();
        return 0;
      default: return 0;
    }
  }

  bool Receive(std::string_view piece) {
    incoming_ += piece;
    if (!lws_is_final_fragment(socket_)) return incoming_.size() <= Body::kLargest;
    std::lock_guard lock(mutex_);
    news_.frames.push_back({std::exchange(incoming_, {}), lws_frame_is_binary(socket_) != 0});
    return true;
  }

  bool WriteOne() {
    std::lock_guard lock(mutex_);
    if (outgoing_.empty()) return true;
    const auto frame = std::move(outgoing_.front());
    outgoing_.pop_front();
    lws_callback_on_writable(socket_);
    auto padded = std::string(LWS_PRE, '\0') + frame.data;
    return lws_write(socket_, reinterpret_cast<unsigned char*>(padded.data()) + LWS_PRE, frame.data.size(),
                     frame.binary ? LWS_WRITE_BINARY : LWS_WRITE_TEXT) >= 0;
  }

  lws* socket_ = nullptr;
  std::string incoming_;
  std::atomic<bool> ending_ = false;
  std::mutex mutex_;  // for what follows
  lws_context* context_ = nullptr;
  std::deque<WebSocketFrame> outgoing_;
  News news_;
};

WebSocket::WebSocket(std::string url) : line_(std::make_shared<Line>()) {
  static std::once_flag quiet;  // the library would log the address, which holds the token
  std::call_once(quiet, [] { lws_set_log_level(0, nullptr); });
  std::thread(&Line::Run, line_, std::move(url)).detach();
}

WebSocket::~WebSocket() { line_->End(); }
void WebSocket::Send(WebSocketFrame frame) { line_->Send(std::move(frame)); }
WebSocket::News WebSocket::Collect() { return line_->Collect(); }
