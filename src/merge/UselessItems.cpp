/*
 * Calls a broom useless when no main board cell is a box or locked web; other items, unknown ids
 * and a missing board give false.
 */
#include "merge/UselessItems.h"

#include "merge/MergeManager.h"

bool IsUseless(int item) {
  auto* row = MergeConfigManager::Instance().GetItemConfig(item);
  auto* board = MergeManager::Instance().GetStorageBoard(MergeBoardEnum::Main);
  if (!row || row->Type != MergeItemType::broom || !board) return false;
  const auto isCovered = [](auto& cell) { return MergeManager::IsBox(*cell) || MergeManager::IsLockWeb(*cell); };
  return std::ranges::none_of(board->items, isCovered);
}
