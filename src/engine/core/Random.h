#pragma once
// Random is the one generator that the game's draws share. With the same seed a run repeats itself.

#include <cstdint>
#include <vector>

namespace engine {

class Random {
 public:
  static void Seed(std::uint64_t seed);
  static void SeedFromClock();                // of this device; two calls never take the same seed
  static int Range(int low, int high);        // low <= result < high; low when the range is empty
  static float Range(float low, float high);  // both ends can come
  static double Unit();                       // 0 <= result < 1
  template <class T> static const T& Pick(const std::vector<T>& list) {
    return list.at(static_cast<std::size_t>(Range(0, static_cast<int>(list.size()))));
  }
};

}  // namespace engine
