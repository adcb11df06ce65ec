#pragma once
// RC4 enciphers the bodies of requests and replies. Deciphering is the same again. The key has at least one byte.

#include <string>
#include <string_view>

namespace RC4 {

std::string Encrypt(std::string_view key, std::string_view data);
inline std::string Decrypt(std::string_view key, std::string_view data) { return Encrypt(key, data); }

}  // namespace RC4
