/*
 * Answers questions about merge items and draws what they produce. Trim first groups the items by
 * In_line, then uses those groups to collect the special items that related lines put out; both
 * indices point at table rows and have to be rebuilt with them. Queries by id look the item up and
 * have an answer for an unknown one, while the drawing methods take a row by reference and pair
 * its weights with its outputs by position.
 */
#include "config/tables/MergeConfigManager.h"

#include "config/tables/TableLoading.h"
#include "engine/io/Assets.h"
#include "framework/helpers/ExtendMethods.h"
#include "framework/helpers/IListExtensions.h"

namespace {

// What a draw of a position gives: 0 in the table and no position mean nothing.
int OutputAt(const std::vector<int>& outputs, int position) {
  // The cast turns a negative position into a huge one, so a single comparison covers both ends.
  // With outputs {5, 0}, position 0 gives 5, while 1, 2 and -1 all give -1.
  auto drawn = static_cast<std::size_t>(position);
  return drawn < outputs.size() && outputs[drawn] != 0 ? outputs[drawn] : -1;
}

// The getters return references, so their empty result has to be an object that outlives the call.
const MergeConfigManager::Items kNone;

}  // namespace

MergeConfigManager::MergeConfigManager() : TableTrimSingleton("configs/merge/mergeconfig") {}
MergeConfigManager::~MergeConfigManager() = default;

void MergeConfigManager::Trim() {
  itemsInLine_.clear();
  for (auto& item : MergeItemList) itemsInLine_[item.In_line].push_back(&item);
  // Items of equal level keep their table order.
  for (auto& [line, items] : itemsInLine_) std::ranges::stable_sort(items, {}, &MergeItem::Level);

  sourceItems_.clear();
  // Needs the finished groups, as the first item of each stands for its line. A group comes into
  // being only when an item is added, so front() has one to return.
  for (auto& [line, items] : itemsInLine_) {
    auto& sources = sourceItems_[line];
    for (int related : GetMergeReLine(items.front())) {
      auto* row = GetMergeLine(related);
      for (int output : row ? row->Output : ListColumn<int>()) {
        // Outputs that name no item are dropped along with those that aren't special.
        if (auto* item = GetItemConfig(output); item && item->IsSpecial) sources.push_back(item);
      }
    }
    std::ranges::stable_sort(sources, {}, &MergeItem::Price);
  }
}

const MergeConfigManager::Items& MergeConfigManager::GetMergeInLineItems(int line) const {
  auto found = itemsInLine_.find(line);
  return found == itemsInLine_.end() ? kNone : found->second;
}

const MergeConfigManager::Items& MergeConfigManager::GetMergeResources(int line) const {
  auto found = sourceItems_.find(line);
  return found == sourceItems_.end() ? kNone : found->second;
}

// Lines are related when their Re_line columns share a group. The item's own line comes first and
// the others follow in table order, with one entry for each shared group. A line without groups
// gives an empty list, not even itself.
std::vector<int> MergeConfigManager::GetMergeReLine(const MergeItem* item) const {
  auto* own = item ? GetMergeLine(item->In_line) : nullptr;
  if (!own || own->Re_line.empty()) return {};
  std::vector<int> lines{own->Id};
  for (auto& line : MergeLineList) {
    if (&line == own) continue;
    for (int group : own->Re_line) {
      if (line.Re_line.Has(group)) lines.push_back(line.Id);
    }
  }
  return lines;
}

const MergeLine* MergeConfigManager::GetMergeLineByOutput(int id) const {
  return MergeLineList.First([&](auto& line) { return line.Output.Has(id); });
}

int MergeConfigManager::GetMergeLineById(int id) const {
  auto* line = GetMergeLineByOutput(id);
  return line ? line->Id : 0;
}

// Items link only to their next level, so the one before is found by searching for the item that
// points at this id.
const MergeItem* MergeConfigManager::GetLastLevelItemConfig(int id) const {
  return MergeItemList.First([&](auto& item) { return item.Next_level == id; });
}

const MergeItem* MergeConfigManager::GetXpItem(int level) const {
  return MergeItemList.First([&](auto& item) { return item.Type == MergeItemType::exp && item.Level == level; });
}

const MergeItem* MergeConfigManager::GetLevelItem(MergeItemType type, int next) const {
  return MergeItemList.First([&](auto& item) { return item.Type == type && item.Next_level == next; });
}

MergeConfigManager::Items MergeConfigManager::GetProductParent(int id) const {
  auto* item = GetItemConfig(id);
  auto* line = item ? GetMergeLine(item->In_line) : nullptr;
  if (!line || line->Output.empty()) return {};
  // The smallest output id stands for the whole line, so all items of a line get the same parents.
  // With an Output of {103, 101, 102}, a parent must have 101 in its Output or as its Out_death.
  int first = std::ranges::min(line->Output);
  Items parents;
  for (auto& parent : MergeItemList) {
    if (parent.Output.Has(first) || parent.Out_death == first) parents.push_back(&parent);
  }
  return parents;
}

std::shared_ptr<Sprite> MergeConfigManager::mergeIcon(const std::string& name) const {
  return LoadAsset<Sprite>("MergeIconAtlas/" + name);
}

MergeItemType MergeConfigManager::GetItemType(int id) const {
  auto* item = GetItemConfig(id);
  return item ? item->Type : MergeItemType::none;
}

int MergeConfigManager::GetItemLevel(int id) const {
  auto* item = GetItemConfig(id);
  return item ? item->Level : -1;
}

bool MergeConfigManager::IsOpenRvSpeedUp(int id) const {
  auto* item = GetItemConfig(id);
  return item && item->Rv_speedup;
}

bool MergeConfigManager::IsCanSplit(int id) const {
  auto* item = GetItemConfig(id);
  return item && item->Level >= 2 && (item->Type == MergeItemType::item || item->Type == MergeItemType::timeBooster);
}

bool MergeConfigManager::IsCanMergeItem(int id) const {
  auto* item = GetItemConfig(id);
  // An unknown id counts as mergeable. An item on its last level does so only if it has one of
  // these three types.
  return !item || item->Next_level != -1 || item->Type == MergeItemType::universal ||
         item->Type == MergeItemType::split || item->Type == MergeItemType::MagicWand;
}

ActiveCostType MergeConfigManager::GetActiveCostType(int id) const {
  auto* item = GetItemConfig(id);
  // The first entry is the kind of cost and counts only when a second one follows it.
  return item && item->Active_cost.size() >= 2 ? ActiveCostType(item->Active_cost[0]) : ActiveCostType::none;
}

bool MergeConfigManager::IsHaveGalleryAwards(int id) const {
  auto* item = GetItemConfig(id);
  return item && item->Gallery_award.size() == 2 && GetMergeLine(item->In_line);
}

bool MergeConfigManager::IsMaxLevel(int id) const {
  auto* item = GetItemConfig(id);
  return item && item->Next_level == -1;
}

bool MergeConfigManager::IsCanProductItem(const MergeItem* item) const {
  // A single 0 in Output rules the item out, even beside real ids.
  return item && item->Output && !item->Output.Has(0) && item->Output_amount > 0;
}

bool MergeConfigManager::IsEnergyProductItem(const MergeItem* item) const {
  return IsCanProductItem(item) && item->Output_cost.size() >= 2 && item->Output_cost[0] == 1;
}

bool MergeConfigManager::IsTimeProductItem(const MergeItem* item) const {
  // Looks at the cost alone, whereas IsEnergyProductItem also demands that the item can produce.
  return item && item->TimeOutput_cost.size() >= 2 && item->TimeOutput_cost[0] == 2;
}

bool MergeConfigManager::IsMaxEnergy(const MergeItem* item) const {
  return item && item->Type == MergeItemType::energy && item->Next_level == -1;
}

bool MergeConfigManager::IsCanOmnipoten(const MergeItem* item) const {
  // The range relies on the order of the enumerators: a type inserted between item and exp is
  // accepted here unless it is excluded like box.
  return item && item->Type >= MergeItemType::item && item->Type <= MergeItemType::exp &&
         item->Type != MergeItemType::box;
}

bool MergeConfigManager::IsLimitNoCdProductItem(const MergeItem* item) const {
  // These ids pass whatever their other columns hold.
  static constexpr int kStarterBoxes[] = {1100101, 1100102, 1200101, 1200102};
  return item && (item->Onelife > 0 || item->Out_death > 0 || item->Type == MergeItemType::eatBuild ||
                  std::ranges::find(kStarterBoxes, item->Id) != std::end(kStarterBoxes));
}

bool MergeConfigManager::IsDeathProductItem(const MergeItem* item, int productWheel, bool checkOut) const {
  // With Onelife 3 the item is used up from productWheel 3 on, and with 0 it never is. Under
  // checkOut, an item without an Out_death doesn't count.
  return item && (!checkOut || item->Out_death != 0) && item->Onelife > 0 && productWheel >= item->Onelife;
}

bool MergeConfigManager::IsDeathBoxItem(const MergeItem* item, int productWheel) const {
  return item && item->Type == MergeItemType::box && item->Onelife > 0 && productWheel >= item->Onelife;
}

int MergeConfigManager::GetOneOutput(const MergeItem& item) const {
  // The position drawn from Power is looked up in Output, so the two columns must stay parallel. A
  // weight beside an output of 0 is the chance of getting nothing, returned as -1.
  return OutputAt(item.Output, ExtendMethods::GetRandomWithPower(item.Power));
}

int MergeConfigManager::GetOneTimeOutput(const MergeItem& item) const {
  return OutputAt(item.TimeOutput, ExtendMethods::GetRandomWithPower(item.TimeOutputPower));
}

int MergeConfigManager::GetOneOutputByLimit(const MergeItem& item, int playerLevel) const {
  // A copy, as the row is shared by all callers. With weights {70, 30}, limits {0, 5} and level 4,
  // the draw uses {70, 0}; from level 5 on it uses both. Outputs beyond the end of OutputLimit
  // have no limit.
  auto weights = item.Power;
  for (std::size_t i = 0; i < weights.size() && i < item.OutputLimit.size(); ++i) {
    if (playerLevel < item.OutputLimit[i]) weights[i] = 0;
  }
  return OutputAt(item.Output, IListExtensions::RandomIndexByWeight(weights));
}

// Draws like GetOneOutputByLimit, but what drops reports for an output decides whether it takes
// part: its weight is 0 until that number reaches its OutputLimitByTimes. The weights left may
// then shift according to what isOrdered says.
int MergeConfigManager::GetOneOutputByLimitDynamicPower(const MergeItem& item, const std::function<int(int)>& drops,
                                                        const std::function<bool(int)>& isOrdered) const {
  auto weights = item.Power;
  // Gives each output exactly one weight, 0 where Power is shorter. The indexing of Output below
  // and the check for an entry that isn't found both rely on equal sizes.
  weights.resize(item.Output.size());
  for (std::size_t i = 0; i < weights.size() && i < item.OutputLimitByTimes.size(); ++i) {
    if (drops(item.Output[i]) < item.OutputLimitByTimes[i]) weights[i] = 0;
  }
  std::vector<int> ordered;
  // An entry serves as a line id here and as an item id in Output below, so it has to be valid as
  // both.
  for (int entry : item.DynamicPowerItem) {
    auto* line = GetMergeLine(entry);
    if (line && std::ranges::any_of(line->Output, isOrdered)) ordered.push_back(entry);
  }
  // The weights shift only when exactly one entry is ordered; with none or several they stay as
  // they are.
  if (ordered.size() == 1) {
    for (int entry : item.DynamicPowerItem) {
      auto position = static_cast<std::size_t>(std::ranges::find(item.Output, entry) - item.Output.begin());
      // A failed search ends at Output's size, which equals that of weights.
      if (position == weights.size()) continue;
      int& weight = weights[position];
      // With DynamicPower 20, a weight of 50 falls to 40 for the ordered entry and rises to 60 for
      // the others. Integer division drops fractions, so a weight of 3 stays 3 either way.
      if (entry == ordered[0])
        weight -= weight * item.DynamicPower / 100;
      else
        weight = weight * (item.DynamicPower + 100) / 100;
    }
  }
  return OutputAt(item.Output, IListExtensions::RandomIndexByWeight(weights));
}

// Reads the two queues as one list, indexed by productCount. With {11, 12} and {21}, counts 0 to 2
// give 11, 12 and 21, and 3 gives 0, which means no preset item. Without the first queue the
// second isn't consulted.
int MergeConfigManager::GetMergeLineProductItemId(int id, int productCount) const {
  auto* line = GetMergeLineByOutput(id);
  if (!line || !line->PresetDropQueue) return 0;
  auto count = static_cast<std::size_t>(productCount);
  auto first = line->PresetDropQueue.size();
  if (count < first) return line->PresetDropQueue[count];
  return count - first < line->PresetDropQueue1.size() ? line->PresetDropQueue1[count - first] : 0;
}
