#pragma once
// TestServer runs the real server as a process of its own, in a folder of its own. A game that starts while it exists
// is online: the server's clock follows the game's, and each frame waits for the replies to what the one before has
// sent, so that nothing depends on the machine's speed. It hears every request and can spoil it.
//   TestServer server;
//   server.Enter("activities/cards.json", R"({"ActivityType": "OPS_EVENT_TYPE_CARD_COLLECTION", ...})");
//   Trial trial;
//   EXPECT_EQ(server.Heard("CLogin").size(), 1);

#include "engine/io/Http.h"
#include "protocol/Protocol.h"

class TestServer {
 public:
  TestServer();
  ~TestServer();
  TestServer(const TestServer&) = delete;

  void Enter(const std::string& file, std::string_view content);  // into its data folder: see server/README.md
  std::int64_t aheadMs = 0;                                       // of the device's clock

  struct Request {
    std::string name;  // "CLogin"
    double at = 0;     // Clock::Time
    std::shared_ptr<Protocol::Message> message;
    std::string url;
    HttpRequest::Headers headers;

    template <class T> const T& As() const { return dynamic_cast<const T&>(*message); }
    std::string Header(std::string_view header) const;
  };
  std::vector<Request> Heard(std::string_view name = {}) const;  // all that was sent, or that of one name
  void Forget() { heard_.clear(); }

  // Of the next requests with that name, the game gets something else than the server's reply.
  void LoseRequests(const std::string& name, int count = 1);  // they never arrive
  void LoseReplies(const std::string& name, int count = 1);   // they arrive, and time out
  void SpoilReplies(const std::string& name, int count, std::function<void(HttpRequest&)> change);

  bool isOutOfReach = false;  // nothing arrives, and nothing is heard

  void Restart();  // kills it; it comes back with its data on another port, which a game finds when it starts
  const std::string& Url() const { return url_; }
  const std::string& Folder() const { return folder_; }
  const std::string& Secret() const { return secret_; }

 private:
  struct Fault {
    int count = 0;
    bool arrives = true;
    std::function<void(HttpRequest&)> change;
  };

  void Start();
  void Stop();
  void OnSend(HttpRequest& request);

  std::string folder_, url_, secret_ = "a secret of the tests";
  int process_ = 0;
  std::vector<Request> heard_;
  std::map<std::string, Fault> faults_;
};
