#pragma once
// MaskWord finds and hides listed words in what players write, whatever their case.

#include <string>
#include <vector>

namespace MaskWord {

void SetWord(std::string_view word);
void SetWords(const std::vector<std::string>& words);
bool Check(std::string_view text);  // true when there is no listed word
std::string Format(std::string_view text, char mask = '*');

}  // namespace MaskWord
