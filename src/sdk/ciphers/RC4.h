#pragma once
// RC4 enciphers the bodies of requests and replies. Deciphering is the same again. The key has at least one byte.

#include <string>
#include <string_view>

namespace RC4 {

std::string Encrypt(std::string_view key, std::string_view data);
inline std::string Decrypt(std::string_view key, std::string_view data) { return Encrypt(key, data); }

// Of texts: both count as UTF-16, and the result is Base64.
std::string EncryptText(std::string_view key, std::string_view text);
std::string DecryptText(std::string_view key, std::string_view encrypted);

}  // namespace RC4
