#pragma once
// ServerClock sets Clock::ServerMs by what the server tells. From then on it runs with the device's clock for as long
// as that can be trusted: set back, or more than two hours ahead, it stands at the server's last word until the next.

#include <cstdint>

namespace engine::ServerClock {

// Once for each reply. A leap of more than two hours counts when the next reply or the device's clock tells it too, for
// one of the server's machines may have a wrong clock. What lies outside the years 1970 to 2099 is no time.
void Synchronise(std::int64_t serverMs);
void Forget();       // the server's time is the device's again
bool StandsStill();  // the last reply is too long ago, or the device's clock has gone back behind it

// Both clocks at the last synchronisation; 0 before the first.
std::int64_t LastServerMs();
std::int64_t LastLocalMs();

}  // namespace engine::ServerClock
