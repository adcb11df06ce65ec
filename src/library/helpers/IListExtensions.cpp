/*
 * Picks an index with a chance in proportion to its weight. Both overloads add up the weights when
 * no positive sum is given, draw a number below the sum and let Select walk the list until the
 * draw falls inside a weight.
 */
#include "library/helpers/IListExtensions.h"

#include <numeric>
#include <random>

#include "engine/core/Format.h"

namespace IListExtensions {

namespace {
template <class T> int Select(const std::vector<T>& weights, double draw, const std::string& sum) {
  if (weights.empty()) throw std::logic_error("Cannot perform selection on an empty collection");
  for (std::size_t i = 0; i < weights.size(); ++i) {
    if (draw < weights[i]) return static_cast<int>(i);
    // Weights 1, 3, 2: a draw of 4 leaves 3, then 0, and picks index 2. A weight of 0 is never
    // picked.
    draw -= weights[i];
  }
  // Reached when the sum passed in is larger than what the weights add up to and the draw lands in
  // the surplus.
  throw std::invalid_argument("Weighted selection exceeded indexable range. Is your weightSum correct? " + sum);
}
}  // namespace

int WeightedSelectionIndex(const std::vector<int>& weights, int weightSum) {
  if (weightSum < 1) weightSum = std::accumulate(weights.begin(), weights.end(), 0);
  return Select(weights, engine::Random::Range(0, weightSum), "weightSum:" + std::to_string(weightSum));
}

int WeightedSelectionIndex(const std::vector<float>& weights, float weightSum) {
  static std::minstd_rand generator{std::random_device{}()};
  if (weightSum <= 0) weightSum = std::accumulate(weights.begin(), weights.end(), 0.f);
  return Select(weights, std::uniform_real_distribution<double>()(generator) * weightSum, "weightSum");
}

}  // namespace IListExtensions
