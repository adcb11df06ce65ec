#include "app/localisation/LanguageModel.h"

#include "app/localisation/LocalizationManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

std::string LanguageModel::GetLocale() const {
  auto& record = StorageManager::Instance().GetStorage<StorageCommon>();
  if (record.locale().empty()) record.locale = record.origLocale = "en";
  return record.locale;
}

std::string LanguageModel::GetOrigLLocale() const {
  auto& record = StorageManager::Instance().GetStorage<StorageCommon>();
  if (record.origLocale().empty()) record.origLocale = "en";
  return record.origLocale;
}

std::vector<Language> LanguageModel::GetCfg() {
  std::vector<Language> languages{
      {"en", "English"},  {"fr", "Français"},         {"de", "Deutsch"},      {"pt", "Português"},  {"es", "Español"},
      {"it", "Italiano"}, {"id", "Bahasa Indonesia"}, {"ru", "Русский"},      {"vi", "Tiếng Việt"}, {"tr", "Türkçe"},
      {"th", "ภาษาไทย"},  {"jp", "日本語"},           {"kr", "한국어"},       {"zh", "简体中文"},   {"zht", "繁體中文"},
      {"hi", "हिन्दी"},    {"nl", "Nederlands"},       {"ms", "Bahasa Melayu"}};
  for (auto& language : languages) language.IsEnabled = LocalizationManager::IsSupported(language.LKey);
  return languages;
}
