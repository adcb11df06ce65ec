#pragma once
// ServerDay tells whether another day has begun, for what comes once a day. Days are the server's, in UTC, and a clock
// that is put forward and back brings none. PlayersDay does the same for what begins anew at the player's own midnight.
//   if (ServerDay::IsOver(record.lastDay)) Pay();
//   if (!PlayersDay::IsToday(record.lastTime)) record.count = 0;

#include <cstdint>

namespace ServerDay {

int Today();  // since 1970

// Whether another day has begun since the one on which something was noted. Tomorrow's note counts as today's: it was
// made near midnight, by a clock that was an hour ahead.
bool IsOver(int notedDay);

// Whether a note is of a day still farther ahead. It would hold up all days until then, so whoever finds one makes it
// today's.
bool IsImpossible(int notedDay);

}  // namespace ServerDay

// Notes are moments of Clock::ServerMs, so that the phone's clock counts only where there is no server.
namespace PlayersDay {

bool IsOver(std::int64_t noted);
bool IsImpossible(std::int64_t noted);
bool IsToday(std::int64_t noted);  // neither of them

}  // namespace PlayersDay
