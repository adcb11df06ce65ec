#pragma once
// EventItems are those that an event keeps on the main board, such as the cat's bananas. They belong to a run: when it
// is over they are cleared away, and should it go on after all they come back. A player who was away until the next run
// had begun still has them.

#include <string>
#include <string_view>

enum class MergeItemType;

namespace EventItems {

// From the cells, the bag and the reward box. The save notes what it was.
void ClearAway(std::string_view event, MergeItemType type);
// To the reward box, while a run goes on. Called again and again, it brings them once.
void BringBack(std::string_view event, const std::string& activityId);

}  // namespace EventItems
