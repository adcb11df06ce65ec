#pragma once
// Letters of UTF-8 texts.

#include <string>
#include <string_view>

namespace engine {

// The first letter of a text that isn't empty, which it is taken from; U+FFFD for bytes that are none.
char32_t TakeLetter(std::string_view& text);
std::u32string FromUtf8(std::string_view text);
void AppendUtf8(std::string& text, char32_t letter);
std::string ToUtf8(std::u32string_view letters);

}  // namespace engine
