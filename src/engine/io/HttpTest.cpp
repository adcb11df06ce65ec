/*
 * Tests Http over real connections to servers on this machine. Make builds a request whose onDone
 * adds to a shared counter, and Finish steps the engine until the request has ended, because
 * results only arrive in a later frame. Most tests then compare the state, the echoed request and
 * the counter, which shows whether an end was told exactly once.
 */
#include <gtest/gtest.h>

#include <atomic>

#include "engine/io/Http.h"
#include "engine/scene/Engine.h"
#include "engine/testing/EchoServer.h"

namespace engine {
namespace {

struct HttpTest : testing::Test {
  // Runs while the server and the counter still exist, as members are destroyed after this body.
  ~HttpTest() override { Engine::Shutdown(); }

  std::shared_ptr<HttpRequest> Make(std::string method, const std::string& path) {
    auto request = std::make_shared<HttpRequest>(std::move(method), server.url + path);
    request->onDone += [this](HttpRequest&) { ++done; };
    return request;
  }
  // The pause lets real time pass for the network thread, which game time doesn't hurry. After
  // 6000 rounds, at least 30 seconds, it gives up without a failure of its own, and the caller's
  // expectations show it.
  void Finish(const std::shared_ptr<HttpRequest>& request) {
    for (int i = 0; i < 6000 && request->state <= HttpRequest::Processing; ++i) {
      Engine::Step(0.01);
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
  }

  EchoServer server;
  int done = 0;
};

TEST_F(HttpTest, ARequestThatNamesNoUserAgentHasTheGames) {
  Http::userAgent = "Well/1.0";
  auto plain = Make("GET", "/"), named = Make("GET", "/");
  named->headers = {{"User-Agent", "Bucket/2"}};
  for (auto& request : {plain, named}) {
    Http::Send(request);
    Finish(request);
  }
  // It is static and would otherwise reach the tests that follow.
  Http::userAgent.clear();
  EXPECT_NE(plain->reply.find("User-Agent: Well/1.0\r\n"), std::string::npos) << plain->reply;
  EXPECT_NE(named->reply.find("User-Agent: Bucket/2\r\n"), std::string::npos) << named->reply;
  EXPECT_EQ(named->reply.find("Well"), std::string::npos);
}

TEST_F(HttpTest, RequestsOfEveryKindGetTheirReply) {
  for (std::string method : {"GET", "POST", "HEAD", "PUT"}) {
    SCOPED_TRACE(method);
    auto request = Make(method, "/");
    request->headers = {{"X-Second", "2"}, {"X-First", "1"}};
    if (method != "HEAD") request->body = "a";
    done = 0;
    Http::Send(request);
    EXPECT_EQ(done, 0);
    Finish(request);
    EXPECT_TRUE(request->Succeeded()) << request->error;
    EXPECT_EQ(done, 1);
    EXPECT_EQ(request->Header("x-server-time"), "12");
    if (method == "HEAD") continue;
    EXPECT_TRUE(request->reply.starts_with(method + " / ")) << request->reply;
    // X-Second before X-First shows that the order is kept and not sorted. Only Content-Length may
    // follow them, so a Content-Type or Expect added by libcurl would fail here too.
    EXPECT_TRUE(request->reply.ends_with("X-Second: 2\r\nX-First: 1\r\nContent-Length: 1\r\n\r\na")) << request->reply;
  }
}

TEST_F(HttpTest, AStreamedBodyComesInPiecesFromWhereItHasMoved) {
  auto request = Make("GET", "/moved");
  std::string received;
  request->onData = [&](HttpRequest&, std::string_view fragment) { received += fragment; };
  Http::Send(request);
  Finish(request);
  EXPECT_TRUE(received.starts_with("GET / "));
  EXPECT_EQ(request->reply, "");
}

TEST_F(HttpTest, WhatFailsIsToldOnceWithItsReason) {
  auto silent = Make("GET", "/silent"), aborted = Make("GET", "/silent"), forged = Make("GET", "/"),
       nobody = Make("GET", "/");
  silent->totalSeconds = 0.05;
  forged->headers = {{"X-Name", "Jo\r\nX-Admin: 1"}};
  nobody->url = "http://127.0.0.1:1/";
  for (auto& request : {silent, aborted, forged, nobody}) Http::Send(request);
  Http::Abort(aborted);
  EXPECT_EQ(done, 0);
  for (auto& request : {silent, aborted, forged, nobody}) Finish(request);
  // The server was reached and then said nothing, so this is no ConnectionTimedOut.
  EXPECT_EQ(silent->state, HttpRequest::TimedOut);
  EXPECT_EQ(aborted->state, HttpRequest::Aborted);
  EXPECT_EQ(forged->state, HttpRequest::Error);
  EXPECT_EQ(nobody->state, HttpRequest::Error);
  EXPECT_FALSE(nobody->error.empty());
  EXPECT_EQ(done, 4);
}

TEST_F(HttpTest, ARequestThatIsSentAgainHasOneReplyOfALimitedLength) {
  auto request = Make("GET", "/");
  Http::Send(request);
  Finish(request);
  const auto first = request->reply;
  Http::Send(request);
  Http::Send(request);
  Finish(request);
  EXPECT_EQ(request->reply, first);
  // One for the first round and one for the two sends after it: the earlier of those was replaced
  // and is never told.
  EXPECT_EQ(done, 2);

  // One byte less than the reply needs.
  request->longestReply = first.size() - 1;
  Http::Send(request);
  Finish(request);
  EXPECT_EQ(request->state, HttpRequest::Error);
  request->onData = [] {};
  Http::Send(request);
  Finish(request);
  EXPECT_TRUE(request->Succeeded()) << "what is streamed takes no memory";
}

// GET goes first to leave a kept connection behind. If POST used that one, the hang-up would make
// libcurl send it again and the server would count 2 changes.
TEST_F(HttpTest, WhatChangesSomethingOnAServerReachesItOnce) {
  std::atomic<int> changes = 0;
  LocalServer keeping([&](const std::string& request) {
    if (request.starts_with("GET")) return LocalServer::FoundAndKept("hello");
    ++changes;
    return std::string(LocalServer::kHangUp);
  });
  for (auto* method : {"GET", "POST"}) {
    auto request = Make(method, "/");
    request->url = keeping.url;
    Http::Send(request);
    Finish(request);
    EXPECT_EQ(request->Succeeded(), request->method == "GET");
  }
  EXPECT_EQ(changes, 1);
}

}  // namespace
}  // namespace engine
