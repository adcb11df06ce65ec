#pragma once
// LocalizationManager speaks the player's language: it turns keys into texts.
//   LocalizationManager::Instance().GetLocalizedString("UI_button_ok")
// In data a key carries the mark "&key." before it, so that a field may hold a key or a plain text.

#include <set>

#include "app/localisation/TMPSettings.h"
#include "engine/core/Args.h"
#include "framework/Singleton.h"

class LocalizationManager : public Singleton<LocalizationManager> {
 public:
  static constexpr std::array<std::string_view, 10> supportedLocale{"en", "de", "fr", "jp", "zh",
                                                                    "kr", "es", "pt", "ru", "tr"};
  static bool IsSupported(std::string_view locale);

  const std::string& GetCurrentLocale() const { return currentLocale_; }
  // At start: the saved language, else the device's, else English.
  void MatchLanguage();
  // False, and nothing changes, for the current language and for one that the game doesn't speak. All texts on the
  // screen follow; LANGUAGE_CHNAGE tells those who put texts together themselves.
  bool SetCurrentLocale(std::string_view locale);
  static std::string GetSystemLanguage();
  static int GetLocaleBIValue(std::string_view locale);  // the language's number in analytics; 0 for none

  // A key that the language doesn't have shows itself, and is logged once.
  std::string GetLocalizedString(std::string_view key) { return GetLocalizedString(key, currentLocale_); }
  std::string GetLocalizedString(std::string_view key, std::string_view locale);
  std::optional<std::string> TryGetLocalizedString(std::string_view key) const;
  // With values in the text's places "{0}", "{1}", ... A text that they don't fit comes back as it is.
  std::string GetLocalizedStringWithFormats(std::string_view key, const Args& values);
  static std::string FormatCSharp(const std::string& text, const Args& values);
  static std::string Format(std::string_view text, const Args& values);  // the same for the places "%s"
  void ForceShowKey() { isForceShowKey_ = true; }                        // from now on every text is its key

  // The spacing of a style in the current language; all 0 for a style without settings.
  TMPSettingParam GetLocaleParam(std::string_view style);

 private:
  void LoadTMPSettings();
  void Speak(std::string_view locale);
  std::optional<std::string> Find(std::string_view normalisedKey, std::string_view locale) const;

  std::string currentLocale_ = "en";
  bool isForceShowKey_ = false;
  std::set<std::string> reported_;                                  // language and key
  std::optional<std::map<std::string, TMPSettingParam>> spacings_;  // by name, once they are loaded
};
extern template class Singleton<LocalizationManager>;
