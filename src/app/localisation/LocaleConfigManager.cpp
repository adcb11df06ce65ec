/*
 * Looks a text up in three layers in turn, then fills in the "%{key}" places inside it. Read fills
 * a language's table at the first request and keeps it, even when it is empty, until InitConfigs
 * clears tables_. What Read and Find hand out points into those maps, so it must not be kept
 * across InitConfigs; TryGetLocalString works on its own copy.
 */
#include "app/localisation/LocaleConfigManager.h"

#include "app/localisation/LanguageModel.h"
#include "app/localisation/LocalizationManager.h"
#include "config/ChangeableConfig.h"
#include "engine/core/Json.h"
#include "engine/io/Assets.h"

// English has no row in kTexts and comes out through the last return, as an unknown code does. A
// listed language with an empty field gives the empty text, not the English one, and
// AddedI18nConfigs relies on that to skip it.
const std::string& AddedI18nConfig::GetI18nString(std::string_view locale) const {
  using Row = AddedI18nConfig;
  static constexpr std::pair<std::string_view, std::string Row::*> kTexts[] = {
      {"de", &Row::De}, {"fr", &Row::Fr}, {"kr", &Row::Kr}, {"jp", &Row::Jp},   {"pt", &Row::Pt}, {"es", &Row::Es},
      {"it", &Row::It}, {"id", &Row::Id}, {"ru", &Row::Ru}, {"vi", &Row::Vi},   {"tr", &Row::Tr}, {"th", &Row::Th},
      {"nl", &Row::Nl}, {"zh", &Row::Zh}, {"ms", &Row::Ms}, {"zht", &Row::Zht}, {"ar", &Row::Ar}, {"hi", &Row::Hi}};
  for (auto& [code, text] : kTexts)
    if (code == locale) return this->*text;
  return En;
}

namespace {

std::string TextOf(const std::shared_ptr<TextAsset>& asset) { return asset ? asset->text : ""; }

std::string TableOf(const std::string& locale) {
  return TextOf(LoadAsset<TextAsset>("Configs/LocaleConfig/locale_" + locale));
}

std::string BuiltInTableOf(const std::string& locale) {
  const auto shipped = TextOf(LoadBuiltIn<TextAsset>("Export/Configs/LocaleConfig/locale_loading_" + locale));
  // The shipped document is registered under "locale_" plus the code, and what ChangeableConfig
  // gives back is the document that gets parsed.
  return ChangeableConfig::Instance().AddChangeableConfig("locale_" + locale, shipped);
}

}  // namespace

void LocaleConfigManager::AddedI18nConfigs(const std::vector<AddedI18nConfig>& texts) {
  for (auto& row : texts)
    for (auto locale : LocalizationManager::supportedLocale) {
      auto& text = row.GetI18nString(locale);
      // "A new text, faulty" or "a new text".
      Log::Note(text.empty() ? "新增多语言 错误: {0},{1}" : "新增多语言: {0},{1},{2}", locale, row.Key, text);
      // An empty text stays out, so it can't hide one from a lower layer. A later row with the
      // same key replaces the earlier one.
      if (!text.empty()) added_[std::string(locale)].insert_or_assign(row.Key, text);
    }
}

std::string LocaleConfigManager::AllConfigs(int index, int total) {
  auto& table = Read(tables_, LanguageModel::Instance().GetLocale(), &TableOf);
  // total is raised first: std::clamp needs a lower bound no greater than the upper one, and the
  // divisions below need a divisor other than 0.
  total = std::max(total, 1);
  index = std::clamp(index, 1, total);
  const auto first = std::ssize(table) * (index - 1) / total;
  const auto last = std::ssize(table) * index / total;
  std::string lines;
  int number = 0;
  for (auto& [key, text] : table) {
    ++number;
    if (number >= first && number <= last) lines += key + " = " + text + '\n';
  }
  return "<start>\n" + lines + "</end>";
}

const LocaleConfigManager::Table& LocaleConfigManager::Read(Layer& layer, std::string_view locale, Loader load) {
  // The empty table goes in before anything is loaded, so a missing or unreadable document is
  // tried once and not at every lookup. An unsupported language keeps its empty table without a
  // load.
  auto [table, isNew] = layer.try_emplace(std::string(locale));
  auto& texts = table->second;
  if (!isNew || !LocalizationManager::IsSupported(locale)) return texts;
  Guarded(locale, [&] {
    const auto document = load(std::string(locale));
    const auto entries = document.empty() ? Json() : Json::Parse(document);
    for (auto& entry : entries.Elements()) {
      auto key = entry["Key"].Get<std::string>(), value = entry["Value"].Get<std::string>();
      if (key.empty())
        Log::Error("key is {0}  value is {1}\t local {2}", key, value, locale);
      else
        texts.insert_or_assign(std::move(key), std::move(value));
    }
  });
  return texts;
}

const std::string* LocaleConfigManager::Find(std::string_view key, std::string_view locale) {
  auto in = [&](const Table& table) {
    const auto found = table.find(key);
    return found == table.end() ? nullptr : &found->second;
  };
  // A key with an empty text counts as found and ends the search. builtIn_ is read only when both
  // layers above it lack the key.
  if (auto added = added_.find(locale); added != added_.end())
    if (auto* text = in(added->second)) return text;
  if (auto* text = in(Read(tables_, locale, &TableOf))) return text;
  return in(Read(builtIn_, locale, &BuiltInTableOf));
}

std::optional<std::string> LocaleConfigManager::TryGetLocalString(std::string_view key, std::string_view locale) {
  const auto* found = Find(key, locale);
  if (!found) return std::nullopt;
  auto text = *found;
  // The key stays on the list while its places are filled. With "Ring" as "(%{Ring2})" and "Ring2"
  // as "[%{Ring}]", the inner call finds Ring on the list and puts in its bare name, which gives
  // "([Ring])".
  expanding_.emplace_back(key);
  for (std::size_t start = 0; (start = text.find("%{", start)) != text.npos;) {
    // The search begins behind the first character of the key, so "%{}" doesn't close on its own
    // brace. Without a later brace the rest stays as written.
    const auto end = text.find('}', start + 3);
    if (end == text.npos) break;
    auto inner = text.substr(start + 2, end - start - 2);
    if (std::ranges::find(expanding_, inner) == expanding_.end())
      inner = TryGetLocalString(inner, locale).value_or(inner);
    text.replace(start, end + 1 - start, inner);
    // Steps over the inserted text, which the inner call has already expanded.
    start += inner.size();
  }
  expanding_.pop_back();
  return text;
}
