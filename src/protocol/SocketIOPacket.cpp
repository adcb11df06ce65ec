/*
 * Turns packets into websocket frames and frames back into packets. Frames writes one text frame
 * and then a binary one for each attachment. On the way back SocketIOReader::Take gives a
 * message's text to Begin, which sets missing_ to the number of attachments announced, and then
 * counts it down with each binary frame until the packet can be returned. The frames of a
 * connection must go through one reader in the order of their arrival.
 */
#include "protocol/SocketIOPacket.h"

#include <charconv>

namespace {

constexpr int kBinary = 3;  // what attachments add to the type of an event or an acknowledgement
constexpr std::uint64_t kMostAttachments = 8;

// Moves text past the digits it has read: "12-[" gives 12 and leaves "-[". Without a digit, or
// when the number overflows 64 bits, text stays as it was.
std::optional<std::uint64_t> TakeNumber(std::string_view& text) {
  std::uint64_t number = 0;
  const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
  if (error != std::errc()) return std::nullopt;
  text = {end, text.end()};
  return number;
}

}  // namespace

std::vector<WebSocketFrame> SocketIOPacket::Frames() const {
  // An event with id 7 becomes "427[...]"; with one attachment its type 2 becomes 5 and the text
  // is "451-7[...]".
  auto text =
      kMessage + (attachments.empty() ? std::to_string(type) : Format("{0}{1}-", {type + kBinary, attachments.size()}));
  if (id) text += std::to_string(*id);
  if (!data.IsNull()) text += data.Write();
  std::vector<WebSocketFrame> frames{{text}};
  for (auto& attachment : attachments) frames.push_back({attachment, true});
  return frames;
}

std::optional<SocketIOPacket> SocketIOReader::Take(WebSocketFrame frame) {
  if (!frame.binary) {
    // Any text frame, even one that is no message, gives up a packet that still waits for
    // attachments.
    missing_ = 0;
    if (!frame.data.starts_with(SocketIOPacket::kMessage)) return std::nullopt;
    Begin(std::string_view(frame.data).substr(1));
  } else if (missing_ > 0) {
    packet_.attachments.push_back(std::move(frame.data));
    --missing_;
  } else {
    throw std::runtime_error("an attachment came without its packet");
  }
  return missing_ == 0 ? std::optional(std::move(packet_)) : std::nullopt;
}

void SocketIOReader::Begin(std::string_view text) {
  int type = text.empty() ? -1 : text.front() - '0';
  if (type < 0 || type > SocketIOPacket::Ack + kBinary) throw std::runtime_error("the packet has no type");
  text.remove_prefix(1);
  std::uint64_t attachments = 0;
  // Types 5 and 6 are 2 and 3 with attachments. The count may be left out, as in "5-[...]", but
  // the dash may not.
  if (type > SocketIOPacket::ConnectError) {
    type -= kBinary;
    attachments = TakeNumber(text).value_or(0);
    if (!text.starts_with('-') || attachments > kMostAttachments)
      throw std::runtime_error("the packet's attachments can't be counted");
    text.remove_prefix(1);
  }
  packet_ = {.type = static_cast<SocketIOPacket::Type>(type), .id = TakeNumber(text)};
  if (!text.empty()) packet_.data = Json::Parse(text);
  // Set last, so that after a failed parse no attachments are awaited.
  missing_ = attachments;
}
