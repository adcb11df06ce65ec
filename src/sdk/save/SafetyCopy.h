#pragma once
// SafetyCopy keeps the last sound save a second time, in a file of its own beside the preferences, for the day when
// those are damaged.

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace SafetyCopy {

using Values = std::map<std::string, std::string>;  // by the keys that they have among the preferences

void Keep(const Values& values);  // not while the preferences are in memory
bool Exists();                    // it may be damaged itself
std::optional<Values> Read();     // none when it isn't there or is damaged

std::string SumOf(std::string_view text);  // tells whether the text is still the one that was written

// After damage: when the sound save was written that the game has gone back to (Unix milliseconds), or 0 when there was
// none and the player begins anew. Whoever has told the player empties it. Until then a later save of the server's
// takes its place unasked.
inline std::optional<std::uint64_t> goneBackTo;

}  // namespace SafetyCopy
