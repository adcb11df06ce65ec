#pragma once
// WebSocket is one connection, kept by the thread of all sockets. Its owner sends frames and collects what has come.

#include "protocol/SocketIOPacket.h"

class WebSocket {
 public:
  explicit WebSocket(std::string url);  // begins with http or https; certificates are checked
  ~WebSocket();                         // closes it, without waiting

  void Send(WebSocketFrame frame);

  struct News {
    std::vector<WebSocketFrame> frames;
    bool ended = false;  // after these frames; also when it never came about
    std::string reason;  // why it never came about, if that is known
  };
  News Collect();

 private:
  class Line;
  class Exchange;
  std::shared_ptr<Line> line_;
};
