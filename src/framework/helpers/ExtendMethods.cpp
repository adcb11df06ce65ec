/*
 * Draws an index by walking along the running sums of the weights, reseeding from the clock on
 * each call.
 */
#include "framework/helpers/ExtendMethods.h"

#include <numeric>

#include "engine/core/Random.h"

namespace ExtendMethods {

int GetRandomWithPower(const std::vector<int>& powers) {
  Random::SeedFromClock();
  const int draw = Random::Range(0, std::accumulate(powers.begin(), powers.end(), 0));
  int low = 0;
  for (std::size_t i = 0; i < powers.size(); ++i) {
    const int high = low + powers[i];
    // With weights 2 and 3, draws 0 to 2 give index 0, and 3 and 4 give index 1.
    if (low <= draw && draw <= high) return static_cast<int>(i);
    low = high;
  }
  Log::Error("权值范围计算错误！");  // "The weights don't add up"
  return -1;
}

}  // namespace ExtendMethods
