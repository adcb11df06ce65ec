#pragma once
// EchoServer repeats what it is asked. "/moved" leads to "/", "/missing" is not there, "/silent" never says a word.

#include "engine/testing/LocalServer.h"

namespace engine {

struct EchoServer : LocalServer {
  EchoServer() : LocalServer(Echo) {}

 private:
  static std::string Echo(const std::string& request) {
    const auto path = PathOf(request);
    if (path == "/silent") return {};
    if (path == "/moved") return Moved("/");
    if (path == "/missing") return Missing();
    return Found(request.starts_with("HEAD") ? "" : request, "X-Server-Time: 12\r\n");
  }
};

}  // namespace engine
