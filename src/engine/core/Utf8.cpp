/*
 * Converts between UTF-8 and UTF-32. TakeLetter shortens the view by what it has read, so FromUtf8
 * loops until nothing is left; a broken sequence costs one byte, and decoding tries again at the
 * next.
 */
#include "engine/core/Utf8.h"

namespace engine {

char32_t TakeLetter(std::string_view& text) {
  const auto first = static_cast<unsigned char>(text.front());
  text.remove_prefix(1);
  if (first < 0x80) return first;
  if (first < 0xc2 || first > 0xf4) return 0xfffd;  // begins no letter
  // The number of bytes that follow, which also sets the mask for the first one: 0xe2 gives 2 and
  // the mask 0x0f, so e2 82 ac becomes 0x20ac.
  const std::size_t more = 1 + (first >= 0xe0) + (first >= 0xf0);
  if (text.size() < more) return 0xfffd;
  char32_t letter = first & (0x3f >> more);
  for (std::size_t i = 0; i < more; ++i) {
    const auto byte = static_cast<unsigned char>(text[i]);
    if ((byte & 0xc0) != 0x80) return 0xfffd;
    letter = letter << 6 | (byte & 0x3f);
  }
  constexpr char32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};
  // Refuses values written with more bytes than they need, such as e0 80 80 for 0, and the
  // surrogates.
  if (letter < kSmallest[more] || letter > 0x10ffff || (letter >= 0xd800 && letter < 0xe000)) return 0xfffd;
  text.remove_prefix(more);
  return letter;
}

std::u32string FromUtf8(std::string_view text) {
  std::u32string letters;
  letters.reserve(text.size());
  while (!text.empty()) letters += TakeLetter(text);
  return letters;
}

void AppendUtf8(std::string& text, char32_t letter) {
  auto byte = [&](char32_t value) { text += static_cast<char>(value); };
  if (letter < 0x80) {
    byte(letter);
  } else if (letter < 0x800) {
    byte(0xc0 | letter >> 6);
    byte(0x80 | (letter & 0x3f));
  } else if (letter < 0x10000) {
    byte(0xe0 | letter >> 12);
    byte(0x80 | (letter >> 6 & 0x3f));
    byte(0x80 | (letter & 0x3f));
  } else {
    byte(0xf0 | letter >> 18);
    byte(0x80 | (letter >> 12 & 0x3f));
    byte(0x80 | (letter >> 6 & 0x3f));
    byte(0x80 | (letter & 0x3f));
  }
}

std::string ToUtf8(std::u32string_view letters) {
  std::string text;
  for (char32_t letter : letters) AppendUtf8(text, letter);
  return text;
}

}  // namespace engine
