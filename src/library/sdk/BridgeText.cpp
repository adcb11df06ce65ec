#include "library/sdk/BridgeText.h"

#include "ads/hub/SDK.h"
#include "framework/text/StringUtils.h"
#include "library/sdk/HubCollections.h"
#include "sdk/Utils.h"

namespace {

constexpr char kStructDelimiter = '\x01', kMessageDelimiter = '\x02';
constexpr std::size_t kProductFields = 5;

BridgeFields Split(std::string_view text, char delimiter) {
  if (text.empty()) return {};
  const auto pieces = StringUtils::Split(text, delimiter);
  return {pieces.begin(), pieces.end()};
}

int Number(std::string_view field) {
  const auto number = StringUtils::ReadWhole<int>(field);
  if (!number) throw std::invalid_argument(Format("\"{0}\" is no whole number", {field}));
  return *number;
}

std::vector<int> ReadPermissions(std::string_view field) {
  std::vector<int> permissions;
  for (auto& entry : Split(field, ',')) {
    try {
      permissions.push_back(Number(entry));
    } catch (const std::invalid_argument& error) {
      SDK::FormatError("UserInfo.Create ----> {0} is not a valid permission number:{1}", {entry, error.what()});
    }
  }
  return permissions;
}

}  // namespace

BridgeFields Util::DecodeTessaryMessage(std::string_view message) { return Split(message, kMessageDelimiter); }
BridgeFields Util::DecodeStructString(std::string_view text) { return Split(text, kStructDelimiter); }

std::string Util::EncodeStructString(const BridgeFields& fields) {
  Log::Note("EncodeStructString:{0}", ToStringEx(fields, "struct"));
  std::string text;
  for (auto& field : fields) text += field + kStructDelimiter;
  if (!text.empty()) text.pop_back();
  Log::Note("After EncodeStructString:{0}", ToStringEx(fields, "struct"));
  return text;
}

std::optional<UserInfo> Util::DecodeUserInfo(const BridgeFields& fields, std::size_t start) {
  if (fields.empty()) return std::nullopt;
  auto has = [&](std::size_t place) { return start + place < fields.size(); };
  auto field = [&](std::size_t place) { return has(place) ? fields[start + place] : ""; };
  return UserInfo{.userId = field(0),
                  .userName = field(1),
                  .userToken = field(2),
                  .email = field(3),
                  .status = has(4) ? Number(field(4)) : 0,
                  .userPermissions = ReadPermissions(field(5))};
}

std::string Util::RemoveEmojiFromString(std::string_view text) {
  return Utils::RemoveEmoji(text, [](char32_t letter) { return letter > 0xffff; });
}

int Util::Float01MapToInteger(float value01, int a, int b) {
  const auto [low, high] = std::minmax(a, b);
  return std::min(high, low + static_cast<int>(std::ceil(static_cast<float>(high - low) * value01)));
}

BridgeFields ProductInfo::Encode() const {
  return {productId, std::to_string(productType), std::to_string(price), description, title};
}

std::optional<ProductInfo> ProductInfo::Decode(const BridgeFields& fields, std::size_t start) {
  if (fields.size() < start + kProductFields) return std::nullopt;
  return ProductInfo{.productId = fields[start],
                     .description = fields[start + 3],
                     .title = fields[start + 4],
                     .productType = Number(fields[start + 1]),
                     .price = Number(fields[start + 2])};
}

std::vector<ProductInfo> ProductInfo::DecodeMany(const BridgeFields& fields, std::size_t start) {
  std::vector<ProductInfo> products;
  for (; start + kProductFields <= fields.size(); start += kProductFields) products.push_back(*Decode(fields, start));
  return products;
}

std::string ProductInfo::ToString() const {
  return Format("[ProductInfo id:{0} title:{1} price:{2} localePrice:{3} type:{4} description:{5}]",
                {productId, title, price, localePrice, productType, description});
}
