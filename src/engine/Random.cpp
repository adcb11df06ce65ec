/*
 * One generator, seeded from the system at start, feeds each draw, so any call shifts what later
 * ones return.
 */
#include "engine/Random.h"

#include <random>

namespace engine {

namespace {
std::mt19937_64 generator{std::random_device{}()};
}

void Random::Seed(std::uint64_t seed) { generator.seed(seed); }

// 53 random bits fill a double exactly, so the result may be 0 but never 1.
double Random::Unit() { return static_cast<double>(generator() >> 11) * 0x1.0p-53; }

int Random::Range(int low, int high) {
  if (high <= low) return low;
  const auto width = static_cast<std::int64_t>(high) - low;
  return static_cast<int>(low + static_cast<std::int64_t>(Unit() * static_cast<double>(width)));
}

float Random::Range(float low, float high) {
  return static_cast<float>(low + (static_cast<double>(high) - low) * (static_cast<double>(generator() >> 32) / 4294967295.0));
}

}  // namespace engine
