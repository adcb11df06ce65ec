/*
 * Works on messages whose types it learns at run time through protobuf's descriptors and
 * reflection, so no generated header is needed here. Encode and Decode handle the wire form.
 * ToJson and FromJson handle the kept text: they walk the fields and recurse through ValueOf and
 * Put into messages that lie within, and PropertyName gives both the same keys, which is what lets
 * a text be read back. Misfits in JSON end as JsonError, unknown message names and broken bytes as
 * std::runtime_error.
 */
#include "protocol/Protocol.h"

#include <google/protobuf/message.h>

#include "engine/core/Bytes.h"
#include "engine/core/Json.h"
#include "engine/core/Utf8.h"
#include "framework/text/StringUtils.h"

namespace WrenlyU3DSDK::Network::API::Protocol {

namespace {

namespace pb = google::protobuf;
using Field = pb::FieldDescriptor;

bool IsAscii(std::string_view text) {
  return std::ranges::all_of(text, [](unsigned char byte) { return byte < 0x80; });
}

// Goes down into every set field, map entries too, since reflection shows a map as a list of entry
// messages.
void MendTexts(Message& message) {
  const auto& access = *message.GetReflection();
  std::vector<const Field*> fields;
  access.ListFields(message, &fields);
  for (auto* field : fields) {
    const bool many = field->is_repeated();
    for (int i = 0, count = many ? access.FieldSize(message, field) : 1; i < count; ++i) {
      if (field->type() == Field::TYPE_MESSAGE)
        MendTexts(many ? *access.MutableRepeatedMessage(&message, field, i) : *access.MutableMessage(&message, field));
      // Bytes fields have a type of their own and keep whatever they hold.
      if (field->type() != Field::TYPE_STRING) continue;
      const auto text = many ? access.GetRepeatedString(message, field, i) : access.GetString(message, field);
      // ASCII is valid UTF-8 already and needs no round trip.
      if (IsAscii(text)) continue;
      auto valid = ToUtf8(FromUtf8(text));
      many ? access.SetRepeatedString(&message, field, i, valid) : access.SetString(&message, field, valid);
    }
  }
}

// activity_id is activityId to protobuf and becomes ActivityId here.
std::string PropertyName(const Field* field) {
  auto name = field->camelcase_name();
  name[0] = static_cast<char>(std::toupper(name[0]));
  return name;
}

// The field's value, or of a list the one at the index.
Json ValueOf(const Message& message, const Field* field, int index = -1) {
  const auto& access = *message.GetReflection();
#define GET(Kind) (index < 0 ? access.Get##Kind(message, field) : access.GetRepeated##Kind(message, field, index))
  switch (field->cpp_type()) {
    case Field::CPPTYPE_INT32: return GET(Int32);
    case Field::CPPTYPE_INT64: return GET(Int64);
    case Field::CPPTYPE_UINT32: return GET(UInt32);
    case Field::CPPTYPE_UINT64: return GET(UInt64);
    case Field::CPPTYPE_DOUBLE: return GET(Double);
    case Field::CPPTYPE_FLOAT: return GET(Float);
    case Field::CPPTYPE_BOOL: return GET(Bool);
    case Field::CPPTYPE_ENUM: return GET(EnumValue);
    case Field::CPPTYPE_STRING: return field->type() == Field::TYPE_BYTES ? ToBase64(GET(String)) : GET(String);
    // An unset message becomes null, which FromJson skips, so it is still unset after a round
    // trip. Going into it anyway would never end for a type that contains itself.
    case Field::CPPTYPE_MESSAGE: return index >= 0 || access.HasField(message, field) ? ToJson(GET(Message)) : Json();
  }
#undef GET
  return {};
}

Json FieldToJson(const Message& message, const Field* field) {
  if (!field->is_repeated()) return ValueOf(message, field);
  Json::List list;
  for (int i = 0; i < message.GetReflection()->FieldSize(message, field); ++i)
    list.push_back(ValueOf(message, field, i));
  if (!field->is_map()) return list;
  Json::Object map;
  // An entry {"Key": "en", "Value": x} becomes the member "en": x.
  for (auto& entry : list) map.emplace_back(entry["Key"].Get<std::string>(), entry["Value"]);
  return map;
}

[[noreturn]] void Misfit(const Field* field) {
  throw JsonError(PropertyName(field) + " has a value of the wrong kind");
}

template <class T> T Read(const Json& json, const Field* field) {
  if (auto value = json.TryGet<T>()) return *value;
  Misfit(field);
}

std::string ReadText(const Json& json, const Field* field) {
  if (field->type() != Field::TYPE_BYTES)
    return json.IsObject() || json.IsList() ? json.Write() : Read<std::string>(json, field);
  try {
    return FromBase64(Read<std::string>(json, field));
  } catch (const std::invalid_argument&) {
    // Bad Base64 is reported like other misfits, as JsonError.
    Misfit(field);
  }
}

// Sets the field, or adds to it if it is a list.
void Put(const Json& json, Message& message, const Field* field) {
  const auto& access = *message.GetReflection();
  const bool many = field->is_repeated();
#define PUT(Kind, value) (many ? access.Add##Kind(&message, field, value) : access.Set##Kind(&message, field, value))
  switch (field->cpp_type()) {
    case Field::CPPTYPE_INT32: return PUT(Int32, Read<std::int32_t>(json, field));
    case Field::CPPTYPE_INT64: return PUT(Int64, Read<std::int64_t>(json, field));
    case Field::CPPTYPE_UINT32: return PUT(UInt32, Read<std::uint32_t>(json, field));
    case Field::CPPTYPE_UINT64: return PUT(UInt64, Read<std::uint64_t>(json, field));
    case Field::CPPTYPE_DOUBLE: return PUT(Double, Read<double>(json, field));
    case Field::CPPTYPE_FLOAT: return PUT(Float, Read<float>(json, field));
    case Field::CPPTYPE_BOOL: return PUT(Bool, Read<bool>(json, field));
    case Field::CPPTYPE_ENUM: return PUT(EnumValue, Read<int>(json, field));
    case Field::CPPTYPE_STRING: return PUT(String, ReadText(json, field));
    case Field::CPPTYPE_MESSAGE:
      // The message is added before it is filled, so a misfit within leaves it there half read.
      return FromJson(json, many ? *access.AddMessage(&message, field) : *access.MutableMessage(&message, field));
  }
#undef PUT
}

// Elements are added to what the field already holds; nothing is cleared first.
void FieldFromJson(const Json& json, Message& message, const Field* field) {
  if (!field->is_repeated()) return Put(json, message, field);
  if (field->is_map() ? !json.IsObject() : !json.IsList()) Misfit(field);
  for (auto& element : json.Elements()) Put(element, message, field);
  // A pair gets the shape that ToJson gives an entry message, so Put can read it as one.
  for (auto& [key, value] : json.Members()) Put(Json::Object{{"Key", key}, {"Value", value}}, message, field);
}

// What follows the name of the enumeration, if the value's name begins with that and has more.
std::string_view WithoutPrefix(std::string_view name, std::string_view prefix) {
  auto rest = name;
  // Underscores in the name are passed over, so PLATFORM_GOOGLE matches Platform letter by letter
  // and leaves _GOOGLE. COMMON_GAME_EVENT_LAUNCH_APP keeps its whole name under
  // CommonGameEventType, because its L meets the T of Type.
  for (char letter : prefix) {
    while (rest.starts_with('_')) rest.remove_prefix(1);
    if (rest.empty() || std::tolower(rest.front()) != std::tolower(letter)) return name;
    rest.remove_prefix(1);
  }
  // A name that is nothing but the prefix stays, or it would become empty.
  return rest.find_first_not_of('_') == rest.npos ? name : rest;
}

}  // namespace

const std::string& NameOf(const Message& message) { return message.GetDescriptor()->name(); }

std::string Encode(const Message& message) {
  // The caller's message is const, so a copy is mended.
  const std::unique_ptr<Message> copy(message.New());
  copy->CopyFrom(message);
  MendTexts(*copy);
  return copy->SerializeAsString();
}

std::shared_ptr<Message> Decode(std::string_view name, std::string_view bytes) {
  const auto fullName = "WrenlyU3DSDK.Network.API.Protocol." + std::string(name);
  auto* type = pb::DescriptorPool::generated_pool()->FindMessageTypeByName(fullName);
  // A nested message can be found by a dotted name, but only those at the top level are accepted.
  if (!type || type->containing_type()) throw std::runtime_error("no message is called " + std::string(name));
  // The factory owns the prototype; New gives a fresh message that the caller owns.
  std::shared_ptr<Message> message(pb::MessageFactory::generated_factory()->GetPrototype(type)->New());
  if (!message->ParseFromString(std::string(bytes))) throw std::runtime_error("the bytes are no " + std::string(name));
  return message;
}

void SetPayload(Message& record, const Message& event) {
  auto* type = record.GetDescriptor();
  // Descriptors are unique in their pool, so comparing pointers compares types. The first member
  // of a oneof with the type wins, and setting it clears the member set before.
  for (int i = 0; i < type->field_count(); ++i)
    if (auto* field = type->field(i); field->containing_oneof() && field->message_type() == event.GetDescriptor())
      return record.GetReflection()->MutableMessage(&record, field)->CopyFrom(event);
  throw std::invalid_argument(type->name() + " can't hold a " + NameOf(event));
}

std::string MemberName(const pb::EnumDescriptor* enumeration, int value) {
  auto* known = enumeration->FindValueByNumber(value);
  if (!known) return std::to_string(value);
  return StringUtils::UPPER_UNDERLINE_2_UpperCamelCase(WithoutPrefix(known->name(), enumeration->name()));
}

Json ToJson(const Message& message) {
  Json::Object members;
  auto* type = message.GetDescriptor();
  for (int i = 0; i < type->field_count(); ++i)
    members.emplace_back(PropertyName(type->field(i)), FieldToJson(message, type->field(i)));
  return members;
}

// Goes by the message's fields, so JSON members with other names are ignored and absent ones leave
// the field as it was. An exception keeps what was read before it.
void FromJson(const Json& json, Message& message) {
  auto* type = message.GetDescriptor();
  if (!json.IsObject()) throw JsonError(type->name() + " is no object");
  for (int i = 0; i < type->field_count(); ++i)
    if (auto& member = json[PropertyName(type->field(i))]; !member.IsNull())
      FieldFromJson(member, message, type->field(i));
}

}  // namespace WrenlyU3DSDK::Network::API::Protocol
