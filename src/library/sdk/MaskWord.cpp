/*
 * Listed words are kept in lower case in one map, together with each of their beginnings, so a
 * search can stop at the first letter that continues no listed word. SetWord fills the map, Format
 * hides the longest word found at each position, and Check only asks whether Format would change
 * the text.
 */
#include "library/sdk/MaskWord.h"

#include <cwctype>

#include "engine/core/Utf8.h"

namespace MaskWord {

namespace {

std::map<std::u32string, bool, std::less<>> words;  // true for a word, false for the beginning of one

std::u32string Lower(std::u32string text) {
  for (auto& letter : text) letter = std::towlower(static_cast<std::wint_t>(letter));
  return text;
}

// The length of the longest word that stands at the beginning of the text.
std::size_t WordLength(std::u32string_view text) {
  std::size_t longest = 0;
  for (std::size_t length = 1; length <= text.size(); ++length) {
    auto found = words.find(text.substr(0, length));
    if (found == words.end()) break;
    if (found->second) longest = length;
  }
  return longest;
}

}  // namespace

void SetWord(std::string_view word) {
  auto lower = Lower(FromUtf8(word));
  // try_emplace leaves an existing entry alone: with "cat" listed, adding "cats" must not turn
  // "cat" back into a mere beginning. The assignment below does the opposite and raises a
  // beginning to a word.
  for (std::size_t length = 1; length < lower.size(); ++length) words.try_emplace(lower.substr(0, length), false);
  words[lower] = true;
}
void SetWords(const std::vector<std::string>& list) {
  for (auto& word : list) SetWord(word);
}

bool Check(std::string_view text) { return Format(text, '\0') == text; }

std::string Format(std::string_view text, char mask) {
  auto letters = FromUtf8(text);
  auto lower = Lower(letters);
  for (std::size_t start = 0; start < letters.size();) {
    auto length = WordLength(std::u32string_view(lower).substr(start));
    std::fill_n(letters.begin() + static_cast<std::ptrdiff_t>(start), length, static_cast<char32_t>(mask));
    // A hidden word is skipped whole, and a length of 0 still moves on by one letter, without
    // which the loop would never end.
    start += std::max<std::size_t>(length, 1);
  }
  return ToUtf8(letters);
}

}  // namespace MaskWord
