/*
 * Writes the values as one line of JSON below its CRC-32, and hands them back only if that sum
 * still fits.
 */
#include "sdk/save/SafetyCopy.h"

#include <libdeflate.h>

#include <filesystem>

#include "engine/core/Json.h"
#include "engine/io/Files.h"
#include "engine/io/PreferenceFile.h"

// The second line is the values, the first the sum of the second.
void SafetyCopy::Keep(const Values& values) {
  const auto file = PreferenceFile::CopyFile();
  if (file.empty()) return;
  const auto json = WriteJson(values);
  if (!Files::Write(file, SumOf(json) + "\n" + json)) return Log::Warning("The save's safety copy can't be written.");
  using std::filesystem::perms;
  // With an error code permissions doesn't throw, so a file system that refuses them costs no
  // copy.
  std::error_code readOnly;
  std::filesystem::permissions(file, perms::owner_read | perms::owner_write, readOnly);
}

// Looks for the file only, not at its sum, so a caller can tell a damaged copy from none.
bool SafetyCopy::Exists() { return Files::Read(PreferenceFile::CopyFile()).has_value(); }

std::optional<SafetyCopy::Values> SafetyCopy::Read() {
  const auto content = Files::Read(PreferenceFile::CopyFile()).value_or("");
  const auto line = content.find('\n');
  // A missing file reads as "" here and ends at this check, as does one cut off within its first
  // line.
  if (line == content.npos) return std::nullopt;
  const auto json = std::string_view(content).substr(line + 1);
  if (content.substr(0, line) != SumOf(json)) return std::nullopt;
  Values values;
  ReadJson(json, values);
  return values;
}

std::string SafetyCopy::SumOf(std::string_view text) {
  return std::to_string(libdeflate_crc32(0, text.data(), text.size()));
}
