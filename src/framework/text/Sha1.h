#pragma once
// Sha1 makes the SHA-1 sum of a text.

#include <string>
#include <string_view>

namespace Sha1 {

std::string Hash(std::string_view text);    // as Base64
std::string HashEx(std::string_view text);  // 40 hexadecimal digits in lower case

}  // namespace Sha1
