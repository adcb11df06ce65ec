/*
 * One 64-bit Mersenne Twister, seeded from the random device at start, feeds every draw, so
 * results depend on the seed and on the order of calls.
 */
#include "engine/core/Random.h"

#include <random>

#include "engine/core/Clock.h"

namespace engine {

namespace {
std::mt19937_64 generator{std::random_device{}()};
}

void Random::Seed(std::uint64_t seed) { generator.seed(seed); }

void Random::SeedFromClock() {
  // Counted in steps of 100 nanoseconds, which the clock itself doesn't tell apart.
  static std::uint32_t calls = 0;
  Seed(static_cast<std::uint32_t>(Clock::UtcMs() * 10000) + calls++);
}

// Keeps the top 53 bits, as many as a double holds exactly, so rounding can't reach 1.
double Random::Unit() { return static_cast<double>(generator() >> 11) * 0x1.0p-53; }

int Random::Range(int low, int high) {
  if (high <= low) return low;
  // In 64 bits, since high - low can overflow an int.
  const auto width = static_cast<std::int64_t>(high) - low;
  return static_cast<int>(low + static_cast<std::int64_t>(Unit() * static_cast<double>(width)));
}

float Random::Range(float low, float high) {
  // Dividing by the largest 32-bit draw lets the quotient be exactly 1.
  return static_cast<float>(low + (static_cast<double>(high) - low) *
                                      (static_cast<double>(generator() >> 32) / 4294967295.0));
}

}  // namespace engine
