/*
 * Tests Http against a real server on the loopback address. Each test makes requests through the
 * fixture, sends them, and has Finish step the engine until they reach a final state. The server
 * repeats what it received, so a reply shows exactly what went over the wire, and the fixture's
 * done counts the onDone calls.
 */
#include "engine/Http.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "engine/Engine.h"

namespace engine {
namespace {

// Answers on 127.0.0.1: "/moved" leads to "/", "/silent" never says a word, all else repeats what came.
class EchoServer {
 public:
  EchoServer() {
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof address;
    bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
    // The system picked the port, so tests running side by side do not collide.
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    listen(listener_, 8);
    url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    thread_ = std::thread([this] { Serve(); });
  }
  ~EchoServer() {
    // Wakes the thread out of accept, so that join can return; the socket is closed only after the
    // thread has stopped using it.
    shutdown(listener_, SHUT_RDWR);
    thread_.join();
    close(listener_);
  }
  std::string url;

 private:
  void Serve() {
    std::vector<int> silent;
    for (int peer; (peer = accept(listener_, nullptr, nullptr)) >= 0;) {
      std::string asked;
      char part[4096];
      auto complete = [&] {
        const auto end = asked.find("\r\n\r\n");
        const auto length = asked.find("Content-Length: ");
        // The 4 is the blank line's own length and the 16 that of "Content-Length: ".
        return end != asked.npos && (length == asked.npos || asked.size() >= end + 4 + std::stoul(asked.substr(length + 16)));
      };
      while (!complete()) {
        const auto count = read(peer, part, sizeof part);
        if (count <= 0) break;
        asked.append(part, static_cast<std::size_t>(count));
      }
      if (asked.find(" /silent") != asked.npos) {
        // Held open without an answer, so that the request can end only by the client's doing.
        silent.push_back(peer);
        continue;
      }
      // A HEAD reply carries headers alone; other methods get their own request back as the body.
      const std::string answer =
          asked.find(" /moved") != asked.npos
              ? "HTTP/1.1 302 Found\r\nLocation: /\r\nContent-Length: 0\r\nConnection: close\r\n\r\n"
              : "HTTP/1.1 200 OK\r\nX-Server-Time: 12\r\nConnection: close\r\n\r\n" + (asked.starts_with("HEAD") ? "" : asked);
      if (write(peer, answer.data(), answer.size()) < 0) break;
      close(peer);
    }
    for (int peer : silent) close(peer);
  }

  int listener_ = socket(AF_INET, SOCK_STREAM, 0);
  std::thread thread_;
};

// The destructor's body runs before the members are destroyed, so the engine shuts down while
// server and done, which the onDone callbacks use, still exist.
struct HttpTest : testing::Test {
  ~HttpTest() override { Engine::Shutdown(); }

  std::shared_ptr<HttpRequest> Make(std::string method, const std::string& path) {
    auto request = std::make_shared<HttpRequest>(std::move(method), server.url + path);
    request->onDone += [this](HttpRequest&) { ++done; };
    return request;
  }
  void Finish(const std::shared_ptr<HttpRequest>& request) {
    // Relies on the states after Processing being the final ones. Gives up after 500 rounds, which
    // is 5 seconds of engine time and at least 2.5 real ones; the sleep lets the server's thread
    // work.
    for (int i = 0; i < 500 && request->state <= HttpRequest::Processing; ++i) {
      Engine::Step(0.01);
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
  }

  EchoServer server;
  int done = 0;
};

TEST_F(HttpTest, RequestsOfEveryKindGetTheirReply) {
  for (std::string method : {"GET", "POST", "HEAD", "PUT"}) {
    SCOPED_TRACE(method);
    auto request = Make(method, "/");
    // Deliberately not in alphabetical order: the echo below must show them as they were given.
    request->headers = {{"X-Second", "2"}, {"X-First", "1"}};
    if (method != "HEAD") request->body = "a";
    // The four methods share one fixture, so the count starts anew for each.
    done = 0;
    Http::Send(request);
    // Send must not call onDone itself; that comes with a later step.
    EXPECT_EQ(done, 0);
    Finish(request);
    EXPECT_TRUE(request->Succeeded()) << request->error;
    EXPECT_EQ(done, 1);
    // Asked for in lower case although the server writes X-Server-Time: case must not matter.
    EXPECT_EQ(request->Header("x-server-time"), "12");
    if (method == "HEAD") continue;
    EXPECT_TRUE(request->reply.starts_with(method + " / ")) << request->reply;
    EXPECT_TRUE(request->reply.ends_with("X-Second: 2\r\nX-First: 1\r\nContent-Length: 1\r\n\r\na")) << request->reply;
  }
}

TEST_F(HttpTest, AStreamedBodyComesInPiecesFromWhereItHasMoved) {
  auto request = Make("GET", "/moved");
  std::string received;
  // With onData set the body goes to the listener in pieces, and reply is expected to stay empty.
  request->onData = [&](HttpRequest&, std::string_view fragment) { received += fragment; };
  Http::Send(request);
  Finish(request);
  // The echo names the path "/", which shows that the redirect was followed.
  EXPECT_TRUE(received.starts_with("GET / "));
  EXPECT_EQ(request->reply, "");
}

TEST_F(HttpTest, WhatFailsIsToldOnceWithItsReason) {
  auto silent = Make("GET", "/silent"), aborted = Make("GET", "/silent"), forged = Make("GET", "/"), nobody = Make("GET", "/");
  silent->totalSeconds = 0.05;
  // Sent as it is, the line break would turn the rest of the value into a header of its own, so
  // the request must end in Error.
  forged->headers = {{"X-Name", "Jo\r\nX-Admin: 1"}};
  // Counts on nothing listening on port 1, so that the connection is refused.
  nobody->url = "http://127.0.0.1:1/";
  for (auto& request : {silent, aborted, forged, nobody}) Http::Send(request);
  Http::Abort(aborted);
  // Abort, like Send, must leave onDone to a later step.
  EXPECT_EQ(done, 0);
  for (auto& request : {silent, aborted, forged, nobody}) Finish(request);
  EXPECT_EQ(silent->state, HttpRequest::TimedOut);
  EXPECT_EQ(aborted->state, HttpRequest::Aborted);
  EXPECT_EQ(forged->state, HttpRequest::Error);
  EXPECT_EQ(nobody->state, HttpRequest::Error);
  EXPECT_FALSE(nobody->error.empty());
  // Four requests, one call each, however they ended.
  EXPECT_EQ(done, 4);
}

}  // namespace
}  // namespace engine
