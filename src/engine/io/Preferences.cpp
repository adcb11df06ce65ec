/*
 * Keeps all preferences as text in memory and writes the changed ones to a PreferenceFile on
 * Flush. Getters read only the map; setters and deletions also note the key in changed, which
 * tells the store what to replace or remove. Without a store everything works the same, but in
 * memory only.
 */
#include "engine/io/Preferences.h"

#include <charconv>

#include "engine/io/PreferenceFile.h"

namespace engine {

namespace {

std::unique_ptr<PreferenceFile> store;
PreferenceFile::Values values;  // as the game sees them
PreferenceFile::Keys changed;   // whose value on disk is an older one

// The whole text must be a number: "12.5" read as an integer stops at the point and gives the
// fallback.
template <class T> T Number(std::string_view key, T fallback) {
  auto found = values.find(key);
  if (found == values.end()) return fallback;
  auto* end = found->second.data() + found->second.size();
  T value{};
  return std::from_chars(found->second.data(), end, value).ptr == end ? value : fallback;
}

// Without a given precision, to_chars writes the shortest text that reads back as the same double,
// at most 24 characters.
template <class T> std::string NumberText(T value) {
  char digits[32];
  return {digits, std::to_chars(digits, std::end(digits), value).ptr};
}

}  // namespace

bool Preferences::Open(const std::string& file) {
  Flush();
  // The old store holds a lock on its folder, and Claim for the same folder would fail while it
  // lives.
  store.reset();
  values.clear();
  changed.clear();
  if (file.empty()) return true;
  store = std::make_unique<PreferenceFile>(file);
  if (!store->Claim()) {
    store.reset();
    return false;
  }
  values = store->Read();
  return true;
}

bool Preferences::Has(std::string_view key) { return values.contains(key); }

std::string Preferences::GetText(std::string_view key, std::string fallback) {
  auto found = values.find(key);
  return found == values.end() ? fallback : found->second;
}
// The view points into the map and ends with the next change to that key.
std::string_view Preferences::TextInPlace(std::string_view key) {
  auto found = values.find(key);
  return found == values.end() ? std::string_view() : found->second;
}
std::int64_t Preferences::GetInt(std::string_view key, std::int64_t fallback) { return Number(key, fallback); }
double Preferences::GetReal(std::string_view key, double fallback) { return Number(key, fallback); }

void Preferences::SetText(std::string_view key, std::string value) {
  auto [place, added] = values.try_emplace(std::string(key));
  // A new key counts as changed even when its value is empty.
  if (!added && place->second == value) return;
  place->second = std::move(value);
  changed.emplace(key);
}
void Preferences::SetInt(std::string_view key, std::int64_t value) { SetText(key, NumberText(value)); }
void Preferences::SetReal(std::string_view key, double value) { SetText(key, NumberText(value)); }

void Preferences::Delete(std::string_view key) {
  auto found = values.find(key);
  if (found == values.end()) return;
  values.erase(found);
  // A key that is in changed but not in values is what the store deletes.
  changed.emplace(key);
}

void Preferences::DeleteAll() {
  for (auto& [key, value] : values) changed.insert(key);
  values.clear();
  PreferenceFile::RemoveCopies();
}

bool Preferences::Flush() {
  onWrite(false);
  // After a failure changed stays as it is, so the next Flush tries the same keys again.
  if (store && !store->Write(values, changed)) return false;
  changed.clear();
  onWrite(true);
  return true;
}

bool Preferences::FlushToDisk() { return Flush() && (!store || store->WaitForDisk()); }

}  // namespace engine
