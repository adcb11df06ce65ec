#pragma once
// AESUtils enciphers with the key of the settings and a start of its own for each text, which the result carries.

#include <string>
#include <string_view>

namespace AESUtils {

std::string AESEncrypt(std::string_view data);
std::string AESDecryptBytes(std::string_view encrypted);  // with the bytes that filled up the last block
std::string AESDecrypt(std::string_view encrypted);       // the text as it was

}  // namespace AESUtils
