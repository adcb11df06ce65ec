/*
 * Turns bytes into Base64 or hexadecimal text and back, with OpenSSL's block coder doing the
 * Base64. Both decoders take an empty text as no bytes and throw at malformed input instead of
 * returning a part.
 */
#include "engine/core/Bytes.h"

#include <openssl/evp.h>

#include <stdexcept>

namespace engine {

namespace {

const unsigned char* Input(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
unsigned char* Output(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

}  // namespace

std::string ToBase64(std::string_view bytes) {
  // Each started group of three bytes takes four letters, and EVP_EncodeBlock adds a zero: 4 bytes
  // need 6 / 3 * 4 + 1 = 9. The resize then drops that zero.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
  text.resize(EVP_EncodeBlock(Output(text), Input(bytes), static_cast<int>(bytes.size())));
  return text;
}

std::string FromBase64(std::string_view text) {
  std::string bytes(text.size() / 4 * 3, '\0');
  auto letters = text.find_last_not_of('=') + 1, filling = text.size() - letters;
  // EVP_DecodeBlock skips white space at the ends, so its count must match the full size too.
  bool whole =
      text.size() % 4 == 0 && filling <= 2 && text.find('=') >= letters &&
      EVP_DecodeBlock(Output(bytes), Input(text), static_cast<int>(text.size())) == static_cast<int>(bytes.size());
  if (!whole) throw std::invalid_argument("this is no Base64");
  // Padding was decoded as zero bytes: "QQ==" gives three bytes, of which one stays.
  bytes.erase(bytes.size() - filling);
  return bytes;
}

std::string ToHex(std::string_view bytes) {
  std::string text;
  text.reserve(bytes.size() * 2);
  for (unsigned char byte : bytes) text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
  return text;
}

std::string FromHex(std::string_view text) {
  auto digit = [](char letter) {
    if (letter >= '0' && letter <= '9') return letter - '0';
    // This bit turns "A" to "F" into lower case.
    letter |= 0x20;
    if (letter >= 'a' && letter <= 'f') return letter - 'a' + 10;
    throw std::invalid_argument("this is no hexadecimal text");
  };
  std::string bytes;
  for (std::size_t i = 0; i + 1 < text.size(); i += 2)
    bytes += static_cast<char>(digit(text[i]) << 4 | digit(text[i + 1]));
  if (text.size() % 2) throw std::invalid_argument("half a byte is missing");
  return bytes;
}

}  // namespace engine
