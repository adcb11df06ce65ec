#pragma once
// The windows that every theme has in its own folder. They are written here as those of the first theme.

#include "engine/core/Format.h"

namespace CardUIName {

inline constexpr int kFirstTheme = 1;
inline constexpr std::string_view kFirstFolder = "CardBook1/";

inline constexpr std::string_view UICardMain = "CardBook1/UICardMain";
inline constexpr std::string_view UICardBook = "CardBook1/UICardBook";
inline constexpr std::string_view UICardRewardTheme = "CardBook1/UICardRewardBook";  // a whole theme is complete
inline constexpr std::string_view UICardRewardBook = "CardBook1/UICardReward";       // one book is
inline constexpr std::string_view UIOpenCard = "CardBook1/UIOpenCard";
inline constexpr std::string_view UIPopupCardStart = "CardBook1/UIPopupCardStart";
inline constexpr std::string_view UICardHelp = "CardBook1/UICardHelp";

// The same template of another theme. A path outside the first theme's folder stays as it is.
inline std::string InTheme(int themeId, std::string_view path) {
  if (!path.starts_with(kFirstFolder)) return std::string(path);
  return Format("CardBook{0}/{1}", {themeId, path.substr(kFirstFolder.size())});
}

}  // namespace CardUIName
