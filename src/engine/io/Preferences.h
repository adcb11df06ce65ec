#pragma once
// Preferences are the device's small lasting values by key. A set value is readable at once and on disk after Flush,
// which writes all changes in one atomic step: a killed process leaves either all of them or none.

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/Callback.h"

namespace engine {

class Preferences {
 public:
  // Opens the store at a file; an empty path keeps everything in memory. Unwritten changes of the old one are flushed.
  // Of a damaged file what can be read is taken over, and the file is set aside; on a full or read-only disk it is read
  // all the same. False when another running program has its folder: nothing is read or written then.
  static bool Open(const std::string& file);

  static bool Has(std::string_view key);
  static std::string GetText(std::string_view key, std::string fallback = {});
  static std::string_view TextInPlace(std::string_view key);  // without a copy: until the value changes
  static std::int64_t GetInt(std::string_view key, std::int64_t fallback = 0);
  static double GetReal(std::string_view key, double fallback = 0);
  static void SetText(std::string_view key, std::string value);
  static void SetInt(std::string_view key, std::int64_t value);
  static void SetReal(std::string_view key, double value);
  static void Delete(std::string_view key);
  static void DeleteAll();
  static bool Flush();        // false when the device can't write; the changes go with the next flush
  static bool FlushToDisk();  // also safe from a power cut, which takes longer than a frame

  // For tests, which end the game in the middle of a frame: before each write, and again when it is done.
  inline static Callback<void(bool isDone)> onWrite;
};

}  // namespace engine
