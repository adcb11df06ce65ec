#pragma once
// ConfigServer hands out the server's settings documents by their routes. The API manager offers it; tests script one
// of their own. Without it every question fails.

#include "framework/Singleton.h"

struct ConfigReply {
  std::string error, message;  // no error is success
  std::string json;
};

struct ConfigServer : Singleton<ConfigServer> {
  using Answer = std::function<void(const ConfigReply&)>;  // called once, on the main thread
  std::function<void(const std::string& route, Answer answer)> ask;

  static void Ask(const std::string& route, Answer answer) {
    if (auto& ask = Instance().ask)
      ask(route, std::move(answer));
    else
      answer({.error = "NO_SERVER", .message = "there is no server to ask", .json = {}});
  }
};
