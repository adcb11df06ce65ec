#pragma once
// ItemFacts are what the windows and the info bar tell about an item, read from the tables and the collection.

#include "config/tables/MergeTables.h"

namespace ItemFacts {

std::string Description(const MergeItem& row);  // in the player's language, with its numbers; may be empty
std::vector<int> Chain(const MergeItem& row);
std::vector<int> Products(const MergeItem& row);
std::vector<int> NextLevelAdds(const MergeItem& row);
// One for each chain that it comes from: the best generator of that chain which the player has seen.
std::vector<int> Sources(const MergeItem& row);

struct Content {
  int id = 0;
  std::optional<int> percent;
  bool operator==(const Content&) const = default;
};
std::vector<Content> Contents(const MergeItem& box);  // by id

}  // namespace ItemFacts
