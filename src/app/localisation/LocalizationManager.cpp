/*
 * Picks the language at start, switches it on request and turns keys into texts. MatchLanguage and
 * SetCurrentLocale settle the saved record first and then go through Speak, the one place that
 * changes currentLocale_ and brings the screen up to date. A lookup trims the key, strips its mark
 * and asks LocaleConfigManager; values are put into the text only after it is found. Spacings are
 * loaded for all supported languages together, at the first request for one.
 */
#include "app/localisation/LocalizationManager.h"

#include "app/localisation/LocaleConfigManager.h"
#include "app/localisation/LocalizeText.h"
#include "engine/core/Format.h"
#include "engine/core/Json.h"
#include "engine/draw/Glyphs.h"
#include "engine/io/Assets.h"
#include "engine/io/Device.h"
#include "framework/events/EventDispatcher.h"
#include "framework/text/StringUtils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

// --- Languages ---

bool LocalizationManager::IsSupported(std::string_view locale) {
  return std::ranges::find(supportedLocale, locale) != supportedLocale.end();
}

void LocalizationManager::MatchLanguage() {
  auto& record = StorageManager::Instance().GetStorage<StorageCommon>();
  // A saved language that is no longer in supportedLocale is replaced in the same way as one that
  // was never set.
  if (!IsSupported(record.locale())) record.locale = record.origLocale = GetSystemLanguage();
  Speak(record.locale());
}

bool LocalizationManager::SetCurrentLocale(std::string_view locale) {
  if (locale == currentLocale_ || !IsSupported(locale)) return false;
  StorageManager::Instance().GetStorage<StorageCommon>().locale = std::string(locale);
  Speak(locale);
  return true;
}

void LocalizationManager::Speak(std::string_view locale) {
  // currentLocale_ begins as "en", so a start in English ends here and sends no LANGUAGE_CHNAGE.
  if (locale == currentLocale_) return;
  // This must come before the loop, because Localize reads the current language from here. Texts
  // that the loop passes over because they are inactive catch up in their OnEnable.
  currentLocale_ = locale;
  Glyphs::SetLanguage(locale);
  for (auto* root : Engine::Roots())
    if (root->Active())
      for (auto* text : root->AllBelow<LocalizeTextMeshProUGUI>(false)) text->Localize();
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::LANGUAGE_CHNAGE);
}

std::string LocalizationManager::GetSystemLanguage() {
  const std::string_view device = Device::Get().language;  // such as "pt_BR"
  // Traditional Chinese is caught before the code is cut at the separator; afterwards "zh_TW"
  // would be "zh" and pass as supported.
  if (device.starts_with("zh_TW") || device.starts_with("zh_HK") || device.starts_with("zh_Hant")) return "en";
  auto code = device.substr(0, device.find_first_of("_-"));
  if (code == "ja") code = "jp";
  if (code == "ko") code = "kr";
  return std::string(IsSupported(code) ? code : "en");
}

// The number is the place in kCodes plus 1: "en" gives 1, "zh" gives 2, "ar" gives 19. Inserting
// or reordering codes would change the numbers of the languages behind them, so a new code belongs
// at the end.
int LocalizationManager::GetLocaleBIValue(std::string_view locale) {
  static constexpr std::string_view kCodes[] = {"en", "zh", "de", "fr", "kr", "jp", "pt", "es",  "ru", "it",
                                                "nl", "tr", "id", "th", "vi", "hi", "ms", "zht", "ar"};
  const auto found = std::ranges::find(kCodes, locale);
  return found == std::end(kCodes) ? 0 : static_cast<int>(found - kCodes) + 1;
}

// --- Texts ---

namespace {
std::string_view Normalise(std::string_view key) {
  key = StringUtils::Trim(key);
  // The mark with its dot is five characters long. "&key" alone has four, and without the min
  // substr would throw; with it the key becomes empty.
  return key.starts_with("&key") ? key.substr(std::min<std::size_t>(5, key.size())) : key;
}
}  // namespace

std::optional<std::string> LocalizationManager::Find(std::string_view key, std::string_view locale) const {
  // An empty key counts as found, so it shows nothing and isn't logged.
  if (key.empty() || isForceShowKey_) return std::string(key);
  return LocaleConfigManager::Instance().TryGetLocalString(key, locale);
}

std::string LocalizationManager::GetLocalizedString(std::string_view key, std::string_view locale) {
  const auto normalised = Normalise(key);
  if (auto text = Find(normalised, locale)) return *text;
  // The language is part of the entry, so the same missing key is logged again for another
  // language. The stripped key is used, so "&key.Missing" and "Missing" share one entry.
  if (reported_.emplace(std::string(locale) + ' ' + std::string(normalised)).second)
    Log::Error("GetLocalString error, key = {0}, locale = {1}", key, locale);
  return std::string(normalised);
}

std::optional<std::string> LocalizationManager::TryGetLocalizedString(std::string_view key) const {
  return Find(Normalise(key), currentLocale_);
}

std::string LocalizationManager::GetLocalizedStringWithFormats(std::string_view key, const Args& values) {
  auto text = GetLocalizedString(key);
  // A text equal to the key as passed is returned without formatting, so braces in a missing key
  // aren't taken for places.
  return text == key ? text : FormatCSharp(text, values);
}

std::string LocalizationManager::FormatCSharp(const std::string& text, const Args& values) {
  try {
    return engine::Format(text, values);
  } catch (const std::invalid_argument& error) {
    Log::Error("FormatCSharp string error : {0} ({1})", text, error.what());
    return text;
  }
}

std::string LocalizationManager::Format(std::string_view text, const Args& values) {
  std::string result;
  auto value = values.begin();
  while (value != values.end()) {
    const auto percent = text.find('%');
    if (percent == text.npos || percent + 1 == text.size()) break;
    const bool place = text[percent + 1] == 's' || text[percent + 1] == 'S';
    // Any other pair is copied whole, so the second sign of "%%s" can't begin a place. The loop
    // ends with the values, and later places stay visible: "%s and %s" with one value 1 gives "1
    // and %s".
    result += text.substr(0, place ? percent : percent + 2);
    if (place) result += ToText(*value++);
    text.remove_prefix(percent + 2);
  }
  return result += text;
}

// --- Spacing ---

namespace {
// The locale must not be empty, since front() needs a character.
std::string SuffixOf(std::string_view locale) {  // "Jp"
  std::string suffix(locale);
  suffix.front() = static_cast<char>(std::toupper(suffix.front()));
  return suffix;
}
}  // namespace

TMPSettingParam LocalizationManager::GetLocaleParam(std::string_view style) {
  LoadTMPSettings();
  const auto found = spacings_->find(engine::Format("LocaleFont_{0} SDF {1}", {SuffixOf(currentLocale_), style}));
  return found == spacings_->end() ? TMPSettingParam() : found->second;
}

void LocalizationManager::LoadTMPSettings() {
  if (spacings_) return;
  // Set before loading, so the assets are read once even if some are missing. The names contain
  // the language, which lets one map hold the styles of all of them.
  spacings_.emplace();
  for (auto locale : supportedLocale)
    Guarded(locale, [&] {
      const auto asset = LoadBuiltIn<TextAsset>("Export/Fonts/TMP Settings " + SuffixOf(locale));
      if (!asset) return;
      TMPSettings settings;
      ReadJson(asset->text, settings);
      for (auto& style : settings.List) spacings_->insert_or_assign(style.Name, style);
    });
}

// The header declares this instantiation extern, so it has to stand in exactly one source file.
template class Singleton<LocalizationManager>;
