#pragma once
// DebugUtil writes what only developers read: nothing in the release set.
//   DebugUtil::Log("{0} is loaded", name);

#include "sdk/ConfigurationController.h"

namespace DebugUtil {

inline bool LogEnable = true;

inline bool Writes() { return LogEnable && ConfigurationController::Instance().version != VersionStatus::RELEASE; }
template <class... A> void Log(std::string_view format, const A&... args) {
  if (Writes()) engine::Log::Note(format, args...);
}
template <class... A> void LogWarning(std::string_view format, const A&... args) {
  if (Writes()) engine::Log::Warning(format, args...);
}
template <class... A> void LogError(std::string_view format, const A&... args) {
  if (Writes()) engine::Log::Error(format, args...);
}
inline void Assert(bool condition, std::string_view message) {
  if (!condition) LogError(message);
}

}  // namespace DebugUtil
