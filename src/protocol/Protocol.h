#pragma once
// What the game and its server say to each other. The messages are the .proto files of this folder. Their generated
// headers are heavy, so only .cpp files include them; this one names every request and reply for other headers.
//   #include "protocol/others.pb.h"
//   Protocol::CGetConfig request;
//   request.set_route("config_faq");

#include <memory>
#include <string>
#include <string_view>

namespace engine {
class Json;
}

namespace google::protobuf {
class EnumDescriptor;
class Message;
template <typename E> const EnumDescriptor* GetEnumDescriptor();
}  // namespace google::protobuf

namespace WrenlyU3DSDK::Network::API::Protocol {

using Message = google::protobuf::Message;
enum ErrorCode : int;

#define ROUTE_GROUP(group)
#define ROUTE(name, ...) \
  class C##name;         \
  class S##name;         \
  S##name* ReplyTo(C##name*);
#include "protocol/Routes.inc"
#undef ROUTE
#undef ROUTE_GROUP

template <class Request> using ReplyOf = std::remove_pointer_t<decltype(ReplyTo(static_cast<Request*>(nullptr)))>;

const std::string& NameOf(const Message& message);  // "CLogin"
inline std::string ReplyName(std::string_view request) { return "S" + std::string(request.substr(1)); }

// Bytes of a text that aren't UTF-8 are replaced, since a reader would refuse the whole message for them.
std::string Encode(const Message& message);
// Throws std::runtime_error when no message has that name, or the bytes aren't one.
std::shared_ptr<Message> Decode(std::string_view name, std::string_view bytes);

// Copies an event into the member of the record that has its type. Throws std::invalid_argument when there is none.
void SetPayload(Message& record, const Message& event);

// A value as it travels in texts: PLATFORM_GOOGLE of Platform is "Google". A number without a name gives its digits.
std::string MemberName(const google::protobuf::EnumDescriptor* enumeration, int value);
template <class E> std::string MemberName(E value) {
  return MemberName(google::protobuf::GetEnumDescriptor<E>(), value);
}

// A message where it is kept or edited as text: every field under its name in PascalCase, enumerations as numbers,
// bytes as Base64. A text that holds JSON may be written as that object. What doesn't fit throws JsonError.
engine::Json ToJson(const Message& message);
void FromJson(const engine::Json& json, Message& message);

}  // namespace WrenlyU3DSDK::Network::API::Protocol

namespace Protocol = WrenlyU3DSDK::Network::API::Protocol;
