#pragma once
// Aes enciphers with a key of 16, 24 or 32 bytes. A key, a start or a cipher text that can't be right throws
// std::runtime_error.

#include <string>
#include <string_view>

namespace Aes {

enum Mode { ECB, CBC, CFB };  // CFB with feedback of whole blocks

// Data is filled up to whole blocks as PKCS#7 says, unless padding is off. ECB takes no start.
std::string Encrypt(Mode mode, std::string_view key, std::string_view start, std::string_view data);
std::string Decrypt(Mode mode, std::string_view key, std::string_view start, std::string_view data,
                    bool padding = true);

}  // namespace Aes
