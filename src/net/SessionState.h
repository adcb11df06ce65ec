#pragma once
// SessionState cuts the player's time into sessions, across restarts. One ends when the game wasn't seen for half an
// hour, when it has lasted six hours, or when the clock was set back.

#include "engine/core/Schema.h"

struct SessionState {
  std::uint64_t sessionStartTime = 0, lastTickTime = 0;  // by the device's clock
  FIELDS(SessionState, sessionStartTime, lastTickTime)

  void Load();
  std::optional<SessionState> Tick();  // the session that has ended, if one has
};
