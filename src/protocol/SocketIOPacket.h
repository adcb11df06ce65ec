#pragma once
// SocketIOPacket is what Socket.IO (version 5, root namespace) says over a websocket: one text frame, and after it a
// binary frame for each attachment. Frames that begin with another digit than 4 belong to Engine.IO below it.

#include "engine/core/Json.h"

struct WebSocketFrame {
  std::string data;
  bool binary = false;
};

struct SocketIOPacket {
  enum Type { Connect, Disconnect, Event, Ack, ConnectError };
  static constexpr char kOpen = '0', kClose = '1', kPing = '2', kPong = '3', kMessage = '4';

  Type type = Event;
  std::optional<std::uint64_t> id;  // an event with one asks for the acknowledgement of the same number
  Json data;                        // of an event its name and arguments, of an acknowledgement its arguments
  std::vector<std::string> attachments;

  // Stands among the arguments for the first attachment.
  static Json Placeholder() { return Json::Object{{"_placeholder", true}, {"num", 0}}; }
  std::string Attachment() const { return attachments.empty() ? "" : attachments.front(); }
  std::vector<WebSocketFrame> Frames() const;
};

// Puts packets together from their frames.
class SocketIOReader {
 public:
  // The packet that is complete with this frame. A frame that makes no sense throws std::runtime_error.
  std::optional<SocketIOPacket> Take(WebSocketFrame frame);

 private:
  void Begin(std::string_view text);

  SocketIOPacket packet_;
  std::size_t missing_ = 0;  // attachments
};
