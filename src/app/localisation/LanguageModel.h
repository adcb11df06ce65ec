#pragma once
// LanguageModel is the list of languages that the player chooses from, each called by its own name.

#include "framework/Singleton.h"

struct Language {
  std::string LKey;    // its code
  std::string DisStr;  // "Deutsch"
  bool IsEnabled = false;
};

class LanguageModel : public Singleton<LanguageModel> {
 public:
  // The saved code. English stands in until LocalizationManager::MatchLanguage has saved one.
  std::string GetLocale() const;
  std::string GetOrigLLocale() const;  // the code of the first start, likewise
  static std::vector<Language> GetCfg();
};
