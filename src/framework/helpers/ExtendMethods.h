#pragma once

#include <vector>

namespace ExtendMethods {

// An index by its weight, by a draw from the clock. A draw on a border belongs to the earlier index: the first has one
// chance more than its weight, the last one less. -1 without any weights.
int GetRandomWithPower(const std::vector<int>& powers);

}  // namespace ExtendMethods
