#pragma once
// Http sends requests without blocking. Everything is told on the main thread, in a later frame than the call.
//   auto request = std::make_shared<HttpRequest>("GET", url);
//   request->onDone += {this, &Updater::OnVersion};
//   Http::Send(request);

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Callback.h"

namespace engine {

struct HttpRequest {
  enum State { Initial, Queued, Processing, Finished, Error, Aborted, ConnectionTimedOut, TimedOut };
  using Headers = std::vector<std::pair<std::string, std::string>>;

  HttpRequest(std::string method, std::string url) : method(std::move(method)), url(std::move(url)) {}

  std::string method, url;                        // http or https
  Headers headers;                                // sent in this order
  std::string body;                               // of any method
  double connectSeconds = 20, totalSeconds = 60;  // 0 waits for ever
  bool followRedirects = true;
  std::size_t longestReply = 32 << 20;  // bytes; a longer one is an error, unless onData takes it

  State state = Initial;
  std::string error;

  // The reply. Redirects have been followed.
  int status = 0;
  Headers replyHeaders;                                  // names in lower case; one may come several times
  std::string reply;                                     // the whole body, or nothing when onData takes it
  std::string Header(std::string_view lowerName) const;  // the last of that name
  bool Succeeded() const { return state == Finished && ((status >= 200 && status < 300) || status == 304); }

  Callback<void(HttpRequest&, std::string_view fragment)> onData;  // takes the body as it comes, an error's too
  Event<HttpRequest&> onDone;                                      // once, however it ended
};

class Http {
 public:
  static void Send(std::shared_ptr<HttpRequest> request);
  static void Abort(const std::shared_ptr<HttpRequest>& request);  // one that has ended stays as it is

  inline static std::string userAgent;  // of requests that name none themselves

  // For tests, which let time pass faster than any network answers.
  inline static bool waitsForReplies = false;  // a frame begins when all that was sent has ended
  inline static Event<HttpRequest&> onSend;    // before it leaves

 private:
  friend class Engine;
  static void Update();
  static void Reset();  // drops all requests without telling
};

}  // namespace engine
