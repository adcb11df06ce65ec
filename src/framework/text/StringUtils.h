#pragma once
// StringUtils reads numbers, points, colours and camera poses from configuration texts. What can't be read is logged
// and gives a fixed answer; a missing (empty) number is 0 without a log line.

#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

namespace StringUtils {

std::vector<std::string_view> Split(std::string_view text, char separator);  // at least one piece, empty ones included
std::string_view Trim(std::string_view text);
bool IsWordLetter(char32_t letter);  // a letter or digit of any script, or "_"
char32_t ToUpper(char32_t letter);

// A whole decimal number, with blanks around it and a sign in front allowed. None when it is anything else or too
// large.
template <class T> std::optional<T> ReadWhole(std::string_view text) {
  text = Trim(text);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  T value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (text.empty() || error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

int StringToInt(std::string_view text);
unsigned StringToUInt(std::string_view text);
std::vector<int> StringToIntList(std::string_view text);  // "1,x,3" is 1, 0, 3
Vec3 StringToVector3(std::string_view text);              // "1,2,3"
Color StringToColor(std::string_view hex);                // "FF8000"; white when it can't be read

struct Pose {
  Vec3 position{1, 1, 1};
  Quat rotation;
  float fieldOfView = 55;
};
std::optional<Pose> ParsePosAndRot(std::string_view text);  // "position;euler angles;field of view"

std::string UPPER_UNDERLINE_2_UpperCamelCase(std::string_view text);  // GAME_EVENT is GameEvent

}  // namespace StringUtils
