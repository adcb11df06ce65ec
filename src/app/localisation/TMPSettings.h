#pragma once
// How widely each language sets the texts of a style. The built-in asset "Export/Fonts/TMP Settings Jp" holds the
// styles of one language; a text takes its own with LocalizeTMPSetting.

#include "engine/core/Schema.h"

struct TMPSettingParam {
  std::string Name;  // "LocaleFont_Jp SDF Title": the language and the style
  std::string MaterialSuffix;
  bool IsLock = false;
  // In hundredths of the text's size, added to what the font has.
  float CharacterSpacing = 0, WordSpacing = 0, LineSpacing = 0, ParagraphSpacing = 0;
  FIELDS(TMPSettingParam, Name, MaterialSuffix, IsLock, CharacterSpacing, WordSpacing, LineSpacing, ParagraphSpacing)
};

struct TMPSettings {
  std::vector<TMPSettingParam> List;
  FIELDS(TMPSettings, List)
};
