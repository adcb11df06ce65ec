#pragma once
// LocaleConfigManager keeps the texts of every language. Added texts win over the tables among the game's assets, and
// those over the copies that came with the app for its first screens. A language is read when it is first spoken.
// "%{key}" inside a text stands for another text of the same language.

#include "engine/core/Schema.h"
#include "framework/Singleton.h"

// One text in all languages, as it is added while the game runs.
struct AddedI18nConfig {
  std::string Key, En, De, Fr, Kr, Jp, Pt, Es, It, Id, Ru, Vi, Tr, Th, Nl, Zh, Zht, Ms, Ar, Hi;
  FIELDS(AddedI18nConfig, Key, En, De, Fr, Kr, Jp, Pt, Es, It, Id, Ru, Vi, Tr, Th, Nl, Zh, Zht, Ms, Ar, Hi)
  const std::string& GetI18nString(std::string_view locale) const;  // English for a language that isn't there
};

class LocaleConfigManager : public Singleton<LocaleConfigManager> {
 public:
  // None for a key that the language doesn't have.
  std::optional<std::string> TryGetLocalString(std::string_view key, std::string_view locale);
  // Reads the tables anew, after others were downloaded.
  void InitConfigs() { tables_.clear(); }
  void AddedI18nConfigs(const std::vector<AddedI18nConfig>& texts);
  // For developers: one of `total` slices of the player's table, counted from 1, as lines of "key = text".
  std::string AllConfigs(int index, int total);

 private:
  using Table = std::map<std::string, std::string, std::less<>>;
  using Layer = std::map<std::string, Table, std::less<>>;    // by language
  using Loader = std::string (*)(const std::string& locale);  // gives a table's document, empty for none
  const Table& Read(Layer& layer, std::string_view locale, Loader load);
  const std::string* Find(std::string_view key, std::string_view locale);

  Layer added_, tables_, builtIn_;
  std::vector<std::string> expanding_;  // the keys whose texts are being put together, so that a circle ends
};
