#pragma once
// IListExtensions draw from lists and shuffle them, with the game's own random generator.

#include <stdexcept>
#include <string>
#include <vector>

#include "engine/core/Random.h"
#include "framework/helpers/IListExtensions.h"

namespace IListExtensions {

template <class T> const T& Random(const std::vector<T>& list) {
  if (list.empty()) throw std::out_of_range("List needs at least one entry to call Random()");
  return list.size() == 1 ? list.front() : engine::Random::Pick(list);
}

// Shuffles [start, end). In more than two elements each changes its place at least once.
template <class T> void Shuffle(std::vector<T>& list, int start, int end) {
  for (int i = end - 1; i > start;) {
    const int other = engine::Random::Range(start, end);
    if (end > 2 && other == i) continue;
    std::swap(list[static_cast<std::size_t>(other)], list[static_cast<std::size_t>(i--)]);
  }
}
template <class T> void Shuffle(std::vector<T>& list) { Shuffle(list, 0, static_cast<int>(list.size())); }

// A weight sum that isn't positive is worked out from the elements; any other is trusted. Throws std::logic_error for
// an empty list and std::invalid_argument when the draw runs past the last element. Whole numbers come from the game's
// generator, reals from one of their own.
int WeightedSelectionIndex(const std::vector<int>& weights, int weightSum);
int WeightedSelectionIndex(const std::vector<float>& weights, float weightSum);
template <class T, class Sum, class Weight>
int WeightedSelectionIndex(const std::vector<T>& elements, Sum weightSum, Weight getElementWeight) {
  std::vector<Sum> weights;
  for (auto& element : elements) weights.push_back(getElementWeight(element));
  return WeightedSelectionIndex(weights, weightSum);
}
template <class T, class Sum, class Weight>
const T& WeightedSelection(const std::vector<T>& elements, Sum weightSum, Weight getElementWeight) {
  return elements[static_cast<std::size_t>(WeightedSelectionIndex(elements, weightSum, getElementWeight))];
}

}  // namespace IListExtensions
