#pragma once
// FaqConfigManager holds the questions and answers of the help screens, with texts of their own.

#include "config/tables/FaqTables.h"

class FaqConfigManager : public TableTrimSingleton<FaqConfigManager> {
 public:
  FaqConfigManager();
  ~FaqConfigManager() override;

  Table<Faq::Faq> FaqList{this, "faq"};
  Table<Faq::I18n> I18nList{this, "i18n"};

  const Faq::Faq* GetFaq(int id) const { return FaqList.Find(id); }
  std::vector<const Faq::Faq*> GetQuestions(int id) const;  // that are listed below the entry
  // The text in the language of a locale code such as "en"; empty for a language or a key that it lacks.
  std::string GetI18n(std::string_view key, std::string_view locale) const;
};
