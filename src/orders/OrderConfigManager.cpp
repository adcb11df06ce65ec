/*
 * Answers lookups in the order tables, with plain defaults where a row is missing.
 */
#include "orders/OrderConfigManager.h"

#include "config/tables/TableLoading.h"
#include "engine/core/Random.h"
#include "sdk/storage/StorageOrder.h"

OrderConfigManager::OrderConfigManager() : TableTrimSingleton("configs/order/orderconfig") {}
OrderConfigManager::~OrderConfigManager() = default;

int OrderConfigManager::GetOrderItemPrice(int itemId) const {
  auto* item = GetOrderItemConfig(itemId);
  return item ? item->Price : 0;
}

int OrderConfigManager::GetOrderItemDifficulty(int itemId) const {
  auto* item = GetOrderItemConfig(itemId);
  return item ? item->Difficulty : 0;
}

std::vector<const Order::OrderHead*> OrderConfigManager::GetHeadConfigByType(int type) const {
  std::vector<const Order::OrderHead*> heads;
  for (auto& head : OrderHeadList) {
    // The pointers lead into OrderHeadList itself, so they must not outlive its rows.
    if (head.Type == type) heads.push_back(&head);
  }
  return heads;
}

int OrderConfigManager::RandomHeadId(int type, const std::vector<int>& shown) const {
  auto heads = GetHeadConfigByType(type);
  auto fresh = heads;
  std::erase_if(fresh, [&](auto* head) { return std::ranges::find(shown, head->Id) != shown.end(); });
  // When all customers of the type are shown, the unfiltered list stays, so one repeats instead of
  // nobody coming: of 1, 2 and 3, {1, 3, 3} leaves 2, while {1, 2, 3} leaves a pick among all
  // three.
  if (!fresh.empty()) heads = fresh;
  return heads.empty() ? 0 : Random::Pick(heads)->Id;
}

std::string OrderConfigManager::GetSpineName(int id, HeadAnimation which) const {
  auto* head = GetOrderHeadConfig(id);
  if (!head) return "";
  switch (which) {
    case Spine: return head->SpineName;
    case Happy: return head->HappyAnim;
    default: return head->NormalAnim;
  }
}

int CommonUtils::GetTaskGetDifficulty(const StorageOrderItem* order) {
  int difficulty = 0;
  // An item that is needed twice counts twice.
  if (order)
    for (int item : order->needItemIds) difficulty += OrderConfigManager::Instance().GetOrderItemDifficulty(item);
  return difficulty;
}
