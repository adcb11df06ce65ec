#pragma once
// EncryptDecrypt enciphers texts that ship with the game, such as the settings of its ads, with the key of the build.

#include <string>
#include <string_view>

namespace EncryptDecrypt {

std::string Encrypt(std::string_view text);                        // as Base64; an empty text stays empty
std::string Encrypt(std::string_view text, std::string_view key);  // for the packer, which has no settings loaded
std::string Decrypt(std::string_view text);                        // throws when it was enciphered with another key
std::string EncryptBytes(std::string_view bytes);                  // these two without the Base64
std::string DecryptBytes(std::string_view bytes);

}  // namespace EncryptDecrypt
