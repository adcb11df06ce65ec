#pragma once
// Bytes travel as texts in two forms: Base64 where they are stored, hexadecimal where people read them.

#include <string>
#include <string_view>

namespace engine {

std::string ToBase64(std::string_view bytes);
std::string FromBase64(std::string_view text);  // throws std::invalid_argument

std::string ToHex(std::string_view bytes);   // two digits in lower case for each byte
std::string FromHex(std::string_view text);  // throws std::invalid_argument

}  // namespace engine
