/*
 * Keeps two timestamps in the preferences, moves them on with each tick and hands back the
 * finished session when a new one begins.
 */
#include "net/SessionState.h"

#include "engine/core/Json.h"
#include "engine/io/Preferences.h"

namespace {
constexpr std::string_view kKey = "session_state";
constexpr std::uint64_t kLongestBreak = 30 * 60'000, kLongestSession = 6 * 3'600'000;
}  // namespace

void SessionState::Load() {
  try {
    // Read into a copy, so a failure halfway leaves the state as it was.
    auto stored = *this;
    ReadJson(Preferences::GetText(kKey, "{}"), stored);
    *this = stored;
  } catch (const JsonError& error) {
    Log::Error("{0}: {1}", kKey, error.what());
  }
}

std::optional<SessionState> SessionState::Tick() {
  const std::uint64_t now = Clock::UtcMs();
  std::optional<SessionState> ended;
  // The subtraction is unsigned: with a clock set back it wraps to a huge number, which also ends
  // the session.
  if (now - lastTickTime > kLongestBreak || lastTickTime - sessionStartTime > kLongestSession) {
    ended = *this;
    sessionStartTime = now;
  }
  lastTickTime = now;
  Preferences::SetText(kKey, WriteJson(*this));
  return ended;
}
