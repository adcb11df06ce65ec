#pragma once
// WebSocket is one connection, kept by a thread of its own. Its owner sends frames and collects what has come.

#include "protocol/SocketIOPacket.h"

class WebSocket {
 public:
  explicit WebSocket(std::string url);  // begins with http or https; certificates are checked
  ~WebSocket();                         // closes it, without waiting

  void Send(WebSocketFrame frame);

  struct News {
    std::vector<WebSocketFrame> frames;
    bool ended = false;  // after these frames; also when it never came about
  };
  News Collect();

 private:
  class Line;
  std::shared_ptr<Line> line_;
};
