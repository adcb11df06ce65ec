/*
 * Reads the player's language codes from the saved StorageCommon and builds the list of languages
 * to choose from.
 */
#include "app/localisation/LanguageModel.h"

#include "app/localisation/LocalizationManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

const StorageCommon& Record() { return StorageManager::Instance().GetStorage<StorageCommon>(); }
std::string OrEnglish(const std::string& code) { return code.empty() ? "en" : code; }

}  // namespace

std::string LanguageModel::GetLocale() const { return OrEnglish(Record().locale()); }
std::string LanguageModel::GetOrigLLocale() const { return OrEnglish(Record().origLocale()); }

std::vector<Language> LanguageModel::GetCfg() {
  // The codes are the game's own, "jp" and "kr" where ISO 639-1 has "ja" and "ko". IsSupported is
  // asked with them, so they must be spelled as it knows them.
  std::vector<Language> languages{
      {"en", "English"},  {"fr", "Français"},         {"de", "Deutsch"},      {"pt", "Português"},  {"es", "Español"},
      {"it", "Italiano"}, {"id", "Bahasa Indonesia"}, {"ru", "Русский"},      {"vi", "Tiếng Việt"}, {"tr", "Türkçe"},
      {"th", "ภาษาไทย"},  {"jp", "日本語"},           {"kr", "한국어"},       {"zh", "简体中文"},   {"zht", "繁體中文"},
      {"hi", "हिन्दी"},    {"nl", "Nederlands"},       {"ms", "Bahasa Melayu"}};
  // A language that isn't supported stays in the list with IsEnabled false, so whoever shows the
  // list has to look at it.
  for (auto& language : languages) language.IsEnabled = LocalizationManager::IsSupported(language.LKey);
  return languages;
}
