/*
 * Enciphers bytes with RC4, and texts by way of UTF-16 and Base64. The cipher's state is built
 * anew in each call, so the key stream starts over and a message has to be passed whole.
 */
#include "sdk/ciphers/RC4.h"

#include <array>
#include <cstdint>
#include <numeric>
#include <stdexcept>

#include "engine/core/Bytes.h"
#include "engine/core/Utf8.h"

namespace RC4 {

namespace {

// The lower byte first.
std::string ToUtf16(std::string_view text) {
  std::string bytes;
  auto add = [&bytes](char32_t unit) { bytes += {static_cast<char>(unit & 0xFF), static_cast<char>(unit >> 8)}; };
  for (auto letter : FromUtf8(text)) {
    // Letters beyond 16 bits become two units: U+1F331 gives 0xD83C, then 0xDC00 + 0x331 = 0xDF31.
    if (letter >= 0x10000) add(0xD800 + ((letter - 0x10000) >> 10));
    add(letter < 0x10000 ? letter : 0xDC00 + (letter & 0x3FF));
  }
  return bytes;
}

std::string FromUtf16(std::string_view bytes) {
  std::u32string letters;
  // An odd last byte is dropped.
  for (std::size_t i = 0; i + 1 < bytes.size(); i += 2) {
    char32_t unit = static_cast<unsigned char>(bytes[i]) | static_cast<unsigned char>(bytes[i + 1]) << 8;
    bool second =
        unit >= 0xDC00 && unit < 0xE000 && !letters.empty() && letters.back() >= 0xD800 && letters.back() < 0xDC00;
    // Joins a second unit with the first one before it; a unit without its partner stays as it is.
    if (second)
      letters.back() = 0x10000 + ((letters.back() - 0xD800) << 10) + (unit - 0xDC00);
    else
      letters += unit;
  }
  return ToUtf8(letters);
}

}  // namespace

std::string Encrypt(std::string_view key, std::string_view data) {
  if (key.empty()) throw std::invalid_argument("RC4 needs a key");
  std::array<std::uint8_t, 256> state;
  std::iota(state.begin(), state.end(), 0);
  std::uint8_t j = 0;
  for (int i = 0; i < 256; ++i) {
    // The key is repeated over all 256 places, and the sum wraps within the byte. The remainder is
    // why an empty key is refused above.
    j += state[i] + static_cast<std::uint8_t>(key[i % key.size()]);
    std::swap(state[i], state[j]);
  }
  std::string result(data);
  std::uint8_t i = j = 0;
  for (auto& byte : result) {
    j += state[++i];
    std::swap(state[i], state[j]);
    // XOR with the same stream undoes itself, which lets Decrypt call this function.
    byte ^= static_cast<char>(state[static_cast<std::uint8_t>(state[i] + state[j])]);
  }
  return result;
}

std::string EncryptText(std::string_view key, std::string_view text) {
  return ToBase64(Encrypt(ToUtf16(key), ToUtf16(text)));
}
std::string DecryptText(std::string_view key, std::string_view encrypted) {
  return FromUtf16(Encrypt(ToUtf16(key), FromBase64(encrypted)));
}

}  // namespace RC4
