/*
 * Works out what an item's row and the player's collection say about it, and keeps no state of its
 * own. Each function starts from one row and returns a fresh text or list, so callers may sort or
 * trim the result while the tables stay as they are. Ids without a row are dropped on the way, so
 * the ids that come back can be looked up again.
 */
#include "merge/info/ItemFacts.h"

#include "app/localisation/LocalizationManager.h"
#include "merge/MergeManager.h"

namespace {

MergeConfigManager& Rows() { return MergeConfigManager::Instance(); }

std::vector<int> Known(std::vector<int> ids) {
  std::erase_if(ids, [](int id) { return !Rows().GetItemConfig(id); });
  return ids;
}

// What stands for the "{0}" of a description.
Value Filling(const MergeItem& row) {
  // A factor of 120 is told as 2, while 45 stays 45.
  if (row.Type == MergeItemType::timeBooster)
    return row.Booster_factor >= 60 ? row.Booster_factor / 60 : row.Booster_factor;
  if (row.Type == MergeItemType::box && row.Active_cost.size() == 2) return row.Active_cost[1];
  auto* next = Rows().GetItemConfig(row.Next_level);
  // Without a positive value the next level's name fills the gap; at the end of a chain the value
  // itself is used, even 0.
  if (row.Value > 0 || !next) return row.Value;
  return LocalizationManager::Instance().GetLocalizedString(next->Name_key);
}

}  // namespace

namespace ItemFacts {

std::string Description(const MergeItem& row) {
  if (row.Item_des.empty() || row.Item_des == "none") return {};
  return LocalizationManager::Instance().GetLocalizedStringWithFormats(row.Item_des, {Filling(row)});
}

std::vector<int> Chain(const MergeItem& row) {
  auto* line = Rows().GetMergeLine(row.In_line);
  if (!line) return {};
  auto ids = Known(line->Output);
  // Sources walks this list from its back to find the best, so the order matters for more than
  // display.
  if (!line->CustomSort) std::ranges::sort(ids);
  return ids;
}

std::vector<int> Products(const MergeItem& row) { return Known(row.Output); }

std::vector<int> NextLevelAdds(const MergeItem& row) {
  auto* next = Rows().GetItemConfig(row.Next_level);
  auto added = next ? Products(*next) : std::vector<int>();
  // Takes away one copy for each present output, so repeats count: {seeds, pot, pot} over {seeds,
  // pot} leaves one pot.
  for (int id : row.Output)
    if (const auto same = std::ranges::find(added, id); same != added.end()) added.erase(same);
  return added;
}

std::vector<int> Sources(const MergeItem& row) {
  std::vector<int> sources, lines;
  for (int id : Known(row.Re_line)) {
    auto& source = *Rows().GetItemConfig(id);
    const auto chain = Chain(source);
    // Several generators of one line count once, under the first of them that is listed.
    if (chain.empty() || std::ranges::count(lines, source.In_line) > 0) continue;
    const auto best = std::find_if(chain.rbegin(), chain.rend(), [](int level) {
      return MergeManager::Instance().IsShowedItemId(level) && !Products(*Rows().GetItemConfig(level)).empty();
    });
    lines.push_back(source.In_line);
    // If no seen level of the chain gives anything, the listed generator itself stands in.
    sources.push_back(best == chain.rend() ? id : *best);
  }
  return sources;
}

std::vector<Content> Contents(const MergeItem& box) {
  std::vector<Content> contents;
  for (std::size_t i = 0; i < box.Output.size(); ++i) {
    if (!Rows().GetItemConfig(box.Output[i])) continue;
    contents.push_back({box.Output[i], {}});
    // Chances belong to places in the table, so they are matched before sorting. Places past the
    // end of the chances get no percent.
    if (i < box.Output_probability.size()) contents.back().percent = box.Output_probability[i];
  }
  std::ranges::stable_sort(contents, {}, &Content::id);
  return contents;
}

}  // namespace ItemFacts
