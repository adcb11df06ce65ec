/*
 * Finds help entries and translates their texts. A Faq row holds text keys, so a caller takes rows
 * from GetQuestions and hands their Question or Answer to GetI18n.
 */
#include "config/tables/FaqConfigManager.h"

#include "config/tables/TableLoading.h"

FaqConfigManager::FaqConfigManager() : TableTrimSingleton("configs/global/faqconfig") {}
FaqConfigManager::~FaqConfigManager() = default;

// Keeps the order of the column and skips ids without a row; an unknown entry gives an empty list.
std::vector<const Faq::Faq*> FaqConfigManager::GetQuestions(int id) const {
  std::vector<const Faq::Faq*> questions;
  auto* entry = GetFaq(id);
  for (int question : entry ? entry->AndroidQuestionList : ListColumn<int>()) {
    if (auto* row = GetFaq(question)) questions.push_back(row);
  }
  return questions;
}

std::string FaqConfigManager::GetI18n(std::string_view key, std::string_view locale) const {
  using Faq::I18n;
  // Codes have to match exactly, so "en-US" finds nothing. The code "id" leads to Ind, as Id is
  // the row number.
  static const std::map<std::string_view, std::string I18n::*> languages{
      {"en", &I18n::En}, {"fr", &I18n::Fr}, {"de", &I18n::De},  {"pt", &I18n::Pt},
      {"jp", &I18n::Jp}, {"kr", &I18n::Kr}, {"zh", &I18n::Zh},  {"zht", &I18n::Zht},
      {"es", &I18n::Es}, {"it", &I18n::It}, {"id", &I18n::Ind}, {"ru", &I18n::Ru},
      {"vi", &I18n::Vi}, {"tr", &I18n::Tr}, {"th", &I18n::Th},  {"nl", &I18n::Nl}};
  auto language = languages.find(locale);
  auto* row = I18nList.First([&](auto& text) { return text.Key == key; });
  return row && language != languages.end() ? row->*language->second : "";
}
