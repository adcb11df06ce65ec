/*
 * Serves all client sockets from one background thread through libwebsockets. Each WebSocket
 * shares a Line with that thread: the owner queues frames and collects news under the line's
 * mutex, while the thread connects, writes and gathers what comes in. Adding a line starts the
 * thread if none is running, and Wake breaks it out of its wait to look at the lines again. It
 * stops once no line is open or waiting.
 */
#include "net/WebSocket.h"

#include <libwebsockets.h>
#include <openssl/x509.h>

#include <atomic>
#include <deque>
#include <mutex>
#include <thread>

#include "protocol/Body.h"

// What the owner and the thread share. The thread may outlive the owner, since looking up a name can't be cut short.
class WebSocket::Line {
 public:
  explicit Line(std::string url) : url_(std::move(url)) {}

  // --- For the owner ---

  void Send(WebSocketFrame frame) {
    std::lock_guard lock(mutex_);
    outgoing_.push_back(std::move(frame));
  }
  void Abandon() { isAbandoned_ = true; }
  News Collect() {
    std::lock_guard lock(mutex_);
    // The frames are handed over once, but the end and its reason stay, so later calls report them
    // again.
    return {std::exchange(news_.frames, {}), news_.ended, news_.reason};
  }

  // --- For the thread ---

  void Connect(lws_context* context, lws_vhost* byProxy, lws_vhost* direct) {
    // The library splits the address in place and returns pointers into url_, so a line can
    // connect only once. The path comes back without its leading slash.
    const char *scheme = nullptr, *host = nullptr, *path = nullptr;
    int port = 0;
    if (!context || lws_parse_uri(url_.data(), &scheme, &host, &port, &path) != 0) return End();
    const auto target = "/" + std::string(path);
    const lws_client_connect_info connection{.context = context,
                                             .address = host,
                                             .port = port,
                                             .ssl_connection = std::string_view(scheme) == "http" ? 0 : LCCSCF_USE_SSL,
                                             .path = target.c_str(),
                                             .host = host,
                                             .vhost = std::string_view(host) == "127.0.0.1" ? direct : byProxy,
                                             .opaque_user_data = this};
    auto* socket = lws_client_connect_via_info(&connection);
    if (!socket) return End();
    // A failure may be reported through OnEvent while the call above is still running. The line
    // has then ended, and socket_ must stay null.
    if (!HasEnded()) socket_ = socket;
  }

  // Does what the owner has asked for since the last time.
  void Tend() {
    if (!socket_) return;
    if (isAbandoned_) {
      // The library closes the socket later by itself. End cuts the tie first, so the events of
      // that closing no longer find this line.
      lws_set_timeout(socket_, PENDING_TIMEOUT_USER_OK, LWS_TO_KILL_ASYNC);
      return End();
    }
    std::lock_guard lock(mutex_);
    // Frames sent before the handshake is done stay queued until then. Writing itself happens only
    // in the callback that this asks for.
    if (isEstablished_ && !outgoing_.empty()) lws_callback_on_writable(socket_);
  }

  // From here on the library no longer knows of this line.
  void End(std::string_view reason = {}) {
    // The line may be freed after it has ended, so the socket must not keep a pointer to it.
    if (socket_) lws_set_opaque_user_data(std::exchange(socket_, nullptr), nullptr);
    std::lock_guard lock(mutex_);
    // Only the first end sets the reason. A certificate's fault goes before the library's own
    // text, as it says more.
    if (!news_.ended) news_.reason = certificateFault_.empty() ? reason : certificateFault_;
    news_.ended = true;
  }

  bool HasEnded() {
    std::lock_guard lock(mutex_);
    return news_.ended;
  }

  static int OnEvent(lws* socket, lws_callback_reasons reason, void* user, void* data, std::size_t size) {
    const auto* bytes = static_cast<const char*>(data);
    auto* line = socket ? static_cast<Line*>(lws_get_opaque_user_data(socket)) : nullptr;
    // Some events come without a socket, others from a socket whose line has ended.
    if (!line) return 0;
    switch (reason) {
      case LWS_CALLBACK_CLIENT_ESTABLISHED: line->isEstablished_ = true; return 0;
      // A result of -1 makes the library close the connection.
      case LWS_CALLBACK_CLIENT_RECEIVE: return line->Receive({bytes, size}) ? 0 : -1;
      case LWS_CALLBACK_CLIENT_WRITEABLE: return line->WriteOne() ? 0 : -1;
      case LWS_CALLBACK_OPENSSL_PERFORM_SERVER_CERT_VERIFICATION:  // only listens; the library's verdict stands
        if (const int error = X509_STORE_CTX_get_error(static_cast<X509_STORE_CTX*>(user)); error != X509_V_OK)
          line->certificateFault_ = X509_verify_cert_error_string(error);
        return 0;
      case LWS_CALLBACK_CLIENT_CONNECTION_ERROR:
        // This can come before Connect has stored the socket, and End needs it to cut the tie.
        line->socket_ = socket;
        line->End(bytes ? bytes : "");
        return 0;
      case LWS_CALLBACK_CLIENT_CLOSED:
      case LWS_CALLBACK_WSI_DESTROY: line->End(); return 0;
      default: return 0;
    }
  }

 private:
  bool Receive(std::string_view piece) {
    incoming_ += piece;
    // Pieces add up until the final one. A message that is still unfinished beyond the limit
    // closes the connection, so it can't grow without end.
    if (!lws_is_final_fragment(socket_)) return incoming_.size() <= Body::kLargest;
    std::lock_guard lock(mutex_);
    news_.frames.push_back({std::exchange(incoming_, {}), lws_frame_is_binary(socket_) != 0});
    return true;
  }

  // Writes one frame per callback; Tend asks for the next callback while any are left.
  bool WriteOne() {
    std::lock_guard lock(mutex_);
    if (outgoing_.empty()) return true;
    const auto frame = std::move(outgoing_.front());
    outgoing_.pop_front();
    // The library writes the frame's header into the LWS_PRE bytes before the data, so they must
    // belong to the buffer.
    auto padded = std::string(LWS_PRE, '\0') + frame.data;
    return lws_write(socket_, reinterpret_cast<unsigned char*>(padded.data()) + LWS_PRE, frame.data.size(),
                     frame.binary ? LWS_WRITE_BINARY : LWS_WRITE_TEXT) >= 0;
  }

  // Once the line is handed over, the members from here to certificateFault_ belong to the thread
  // alone and need no lock.
  std::string url_;
  lws* socket_ = nullptr;
  bool isEstablished_ = false;
  std::string incoming_, certificateFault_;
  std::atomic<bool> isAbandoned_ = false;
  std::mutex mutex_;  // for what follows
  std::deque<WebSocketFrame> outgoing_;
  News news_;
};

// The one thread that serves all lines, for as long as there are any. They share one context of the library, since a
// second one would set up TLS anew and spoil the handshakes of the first.
class WebSocket::Exchange {
 public:
  static Exchange& Get() {
    static auto& exchange = *new Exchange;  // never destroyed, since its thread may outlive the game
    return exchange;
  }

  void Add(std::shared_ptr<Line> line) {
    std::lock_guard lock(mutex_);
    waiting_.push_back(std::move(line));
    // Without a context the thread is starting up or between two, and takes the line from waiting_
    // by itself.
    if (context_) lws_cancel_service(context_);
    if (!isRunning_) std::thread(&Exchange::Run, this).detach();
    isRunning_ = true;
  }

  void Wake() {
    std::lock_guard lock(mutex_);
    if (context_) lws_cancel_service(context_);
  }

 private:
  using Lines = std::vector<std::shared_ptr<Line>>;

  void Run() {
    lws_set_log_level(0, nullptr);  // the library would log the address, which holds the token
    while (KeepsRunning()) Serve();
  }

  bool KeepsRunning() {
    std::lock_guard lock(mutex_);
    // Looking and marking happen under one lock. Otherwise a line added in between would count on
    // a thread that is about to stop.
    isRunning_ = !waiting_.empty();
    return isRunning_;
  }

  void Serve() {
    // Static because the context goes on using the list; the empty entry marks its end.
    static const lws_protocols protocols[] = {{.name = "socket", .callback = &Line::OnEvent}, {}};
    constexpr int kMostFiles = 64;
    lws_context_creation_info settings{};
    settings.port = CONTEXT_PORT_NO_LISTEN;
    settings.protocols = protocols;
    settings.options = LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT | LWS_SERVER_OPTION_EXPLICIT_VHOSTS;
    settings.gid = settings.uid = -1;
    settings.fd_limit_per_thread = kMostFiles;
    auto* context = lws_create_context(&settings);
    auto* byProxy = context ? lws_create_vhost(context, &settings) : nullptr;  // if the environment names one
    settings.vhost_name = "direct";
    settings.http_proxy_address = "";
    auto* direct = context ? lws_create_vhost(context, &settings) : nullptr;

    // Published before the waiting lines are taken, so a line added after that can interrupt
    // lws_service and is picked up in the next round.
    SetContext(context);
    Lines lines;
    do {
      for (auto& line : TakeWaiting()) {
        // A null context makes the line end at once, so its owner hears of the failure.
        line->Connect(byProxy && direct ? context : nullptr, byProxy, direct);
        lines.push_back(line);
      }
      for (auto& line : lines) line->Tend();
      // Comes after Tend, which ends abandoned lines, so that the loop doesn't wait on their
      // account.
      std::erase_if(lines, [](auto& line) { return line->HasEnded(); });
    } while (!lines.empty() && lws_service(context, 0) >= 0);
    // Lines are left only if the service failed. They must be cut off before the context is
    // destroyed, since that raises events for its sockets.
    for (auto& line : lines) line->End();
    // Cleared first, so that Add and Wake can't reach a context that is being destroyed.
    SetContext(nullptr);
    if (context) lws_context_destroy(context);
  }

  Lines TakeWaiting() {
    std::lock_guard lock(mutex_);
    return std::exchange(waiting_, {});
  }

  void SetContext(lws_context* context) {
    std::lock_guard lock(mutex_);
    context_ = context;
  }

  std::mutex mutex_;
  Lines waiting_;
  lws_context* context_ = nullptr;
  bool isRunning_ = false;
};

WebSocket::WebSocket(std::string url) : line_(std::make_shared<Line>(std::move(url))) { Exchange::Get().Add(line_); }

WebSocket::~WebSocket() {
  line_->Abandon();
  Exchange::Get().Wake();
}

void WebSocket::Send(WebSocketFrame frame) {
  line_->Send(std::move(frame));
  Exchange::Get().Wake();
}

WebSocket::News WebSocket::Collect() { return line_->Collect(); }
