/*
 * Turns text files, where each key holds its translations, into one table of keys and values per
 * language. Read gathers the entries of all files in one map, where a key's first place wins, and
 * has Check report faulty languages and placeholders. Write then runs twice, first for all entries
 * and then for those from the Loading file alone.
 */
#include "Texts.h"

#include <algorithm>
#include <array>
#include <set>

#include "Convert.h"

namespace {

constexpr std::array<std::string_view, 10> kLanguages{"en", "de", "fr", "es", "pt", "ru", "tr", "jp", "kr", "zh"};

struct Entry {
  Json languages;
  const Source* source;
  std::size_t offset;
};
using Entries = std::map<std::string, Entry>;  // by key

// "{0}" and "%{another_key}"
std::set<std::string> PlacesForValues(const Json& json) {
  // "Hi {0}, %{item}" gives "{0}" and "{item}". Being a set, it lets a translation reorder or
  // repeat its places.
  const auto text = json.Get<std::string>();
  std::set<std::string> places;
  for (auto open = text.find('{'); open != text.npos; open = text.find('{', open + 1))
    places.insert(text.substr(open, text.find('}', open) + 1 - open));
  return places;
}

void Check(const std::string& key, const Entry& entry) {
  auto report = [&](const std::string& mistake) { entry.source->Report(entry.offset, "'" + key + "' " + mistake); };
  std::set<std::string_view> seen;
  for (auto& [language, text] : entry.languages.Members()) {
    if (std::ranges::find(kLanguages, language) == kLanguages.end())
      report("has the unknown language '" + language + "'");
    else if (!seen.insert(language).second)
      report("has '" + language + "' twice");
    else if (PlacesForValues(text) != PlacesForValues(entry.languages["en"]))
      report("has other places for values in '" + language + "' than in 'en'");
  }
  // Gathered into one report, such as "lacks de fr". An empty text counts as lacking.
  std::string missing;
  for (auto language : kLanguages)
    if (entry.languages[language].Get<std::string>().empty()) missing += " " + std::string(language);
  if (!missing.empty()) report("lacks" + missing);
}

void Read(const Source& source, Entries& entries) {
  const auto document = ParseOrReport(source);
  if (document && !document->IsObject()) source.Report(0, "here should be keys with their texts");
  if (!document) return;
  std::size_t offset = 0;
  for (auto& [key, languages] : document->Members()) {
    // Searching on from the last key's place keeps the offsets in step with the members. The
    // quotes and the colon keep "UI_well" from matching inside "UI_well_title".
    offset = source.bytes.find(Json(key).Write() + ":", offset + 1);
    const auto [entry, isNew] = entries.try_emplace(key, Entry{languages, &source, offset});
    if (isNew)
      Check(key, entry->second);
    else
      source.Report(offset,
                    "'" + key + "' stands in " + entry->second.source->Place(entry->second.offset) + " already");
  }
}

void Write(const Entries& entries, Content& content, const std::string& folder, const std::string& prefix) {
  if (entries.empty()) return;
  for (auto language : kLanguages) {
    Json::List table;
    // The map yields the keys sorted, whatever file they came from. A key without this language is
    // left out of its table.
    for (auto& [key, entry] : entries)
      if (auto* text = entry.languages.Find(language)) table.push_back(Json::Object{{"Key", key}, {"Value", *text}});
    content.Add(folder, {prefix + std::string(language) + ".json", Json(std::move(table)).Write(), "Texts/"});
  }
}

}  // namespace

void WriteTextTables(Content& content) {
  // Must outlive entries, which point into it.
  const auto sources = content.Take("Texts");
  Entries entries;
  for (auto& source : sources) Read(source, entries);
  Write(entries, content, "Configs/LocaleConfig", "locale_");
  // Erasing has to follow the full tables. A key that another file had first belongs to that file,
  // and so is dropped here.
  std::erase_if(entries, [](auto& entry) { return entry.second.source->Stem() != "Loading"; });
  Write(entries, content, "Resources/Export/Configs/LocaleConfig", "locale_loading_");
}
