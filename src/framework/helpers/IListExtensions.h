#pragma once
// IListExtensions draw from lists and shuffle them, with the game's own random generator.

#include <vector>

#include "engine/core/Random.h"

namespace IListExtensions {

// An index by its weight; -1 when nothing has any.
int RandomIndexByWeight(const std::vector<int>& weights);

// An element from the start index on; a default one when the list is empty.
template <class T> T RandomPickOne(const std::vector<T>& list, int startIdx = 0) {
  const auto count = static_cast<int>(list.size());
  if (count <= 1) return count ? list.front() : T();
  return list[static_cast<std::size_t>(engine::Random::Range(std::min(startIdx, count - 1), count))];
}

}  // namespace IListExtensions
