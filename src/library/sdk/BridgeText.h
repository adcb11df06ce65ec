#pragma once
// Records that cross to the phone's side of the app travel as text: their fields, joined by control characters.
//   const auto text = Util::EncodeStructString(product.Encode());
// A field that should be a number and isn't throws std::invalid_argument.

#include <optional>

#include "ads/hub/HubRecords.h"

using BridgeFields = std::vector<std::string>;

namespace Util {

BridgeFields DecodeTessaryMessage(std::string_view message);  // the records of one message
BridgeFields DecodeStructString(std::string_view text);       // the fields of one record, empty ones too
std::string EncodeStructString(const BridgeFields& fields);
std::optional<UserInfo> DecodeUserInfo(const BridgeFields& fields, std::size_t start);

std::string RemoveEmojiFromString(std::string_view text);  // and all else beyond the basic plane
int Float01MapToInteger(float value01, int a, int b);      // rounds up

}  // namespace Util

struct ProductInfo {
  std::string productId, description, title, localePrice;
  int productType = Constants::kProductTypeConsume;
  int price = 0;

  BridgeFields Encode() const;  // without localePrice
  static std::optional<ProductInfo> Decode(const BridgeFields& fields, std::size_t start);
  static std::vector<ProductInfo> DecodeMany(const BridgeFields& fields, std::size_t start);
  std::string ToString() const;
};
