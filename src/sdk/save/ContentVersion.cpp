/*
 * Raises the mark in the save when content comes into use and again when the save is rebuilt,
 * since the new one may bear a lower mark. Versions are compared as lists of numbers, never as
 * text.
 */
#include "sdk/save/ContentVersion.h"

#include <algorithm>

#include "framework/text/StringUtils.h"
#include "sdk/save/StorageManager.h"

namespace {

// "v1_10_2" is 1, 10, 2, and so is "v1.10.2", as players see it. Without a version it is before all others.
std::vector<int> NumbersOf(std::string_view version) {
  std::string text(version.substr(version.starts_with('v')));
  std::ranges::replace(text, '.', '_');
  std::vector<int> numbers;
  // A part that isn't a number counts as -1, so "v1_x" is before "v1_0".
  for (auto number : StringUtils::Split(text, '_')) numbers.push_back(StringUtils::ReadWhole<int>(number).value_or(-1));
  return numbers;
}

}  // namespace

ContentVersion::ContentVersion() : inSave_(StorageManager::Instance().OwnRecord<StorageContentVersion>()) {
  StorageManager::Instance().onRebuild += {this, &ContentVersion::MarkSave};
}

void ContentVersion::Use(std::string version) {
  used_ = std::move(version);
  MarkSave();
}

bool ContentVersion::IsOlderThanSave() const { return !used_.empty() && IsBefore(used_, inSave_.highest()); }

bool ContentVersion::IsBefore(std::string_view version, std::string_view other) {
  return NumbersOf(version) < NumbersOf(other);
}

void ContentVersion::MarkSave() {
  // The mark only rises: v99_9_9 leaves v99_10_0 standing.
  if (IsBefore(inSave_.highest(), used_)) inSave_.highest = used_;
}
