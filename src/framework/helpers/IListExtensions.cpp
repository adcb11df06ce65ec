/*
 * Draws from 1 to the total weight and returns the first index whose running sum reaches the draw.
 */
#include "framework/helpers/IListExtensions.h"

#include <numeric>
#include <stdexcept>

namespace IListExtensions {

int RandomIndexByWeight(const std::vector<int>& weights) {
  // Summed in 64 bits, so that the check comes before any overflow.
  const auto total = std::accumulate(weights.begin(), weights.end(), std::int64_t(0));
  if (total >= INT32_MAX) throw std::overflow_error("the weights are too large");
  const int draw = engine::Random::Range(1, static_cast<int>(total) + 1);
  int sum = 0;
  for (std::size_t i = 0; i < weights.size(); ++i) {
    sum += weights[i];
    if (sum >= draw) return static_cast<int>(i);
  }
  return -1;
}

}  // namespace IListExtensions
