#include "orders/Register.h"

#include "app/SceneHooks.h"
#include "engine/Template.h"
#include "framework/pool/GamePool.h"
#include "merge/MergeNeighbours.h"
#include "orders/BaseOrderManager.h"
#include "orders/OrderConfigManager.h"

namespace {

BaseOrderManager& Orders() { return BaseOrderManager::Instance(); }

void FillPortraitPools() {
  for (auto* head : OrderConfigManager::Instance().GetHeadConfigByType(0))
    if (const auto path = Format(ObjectPoolName::PortraitSpine, {head->SpineName}); HasAsset<NodeTemplate>(path))
      GamePool::ObjectPoolManager::Instance().CreatePool(path, 1);
}

}  // namespace

void RegisterOrders() {
  SceneHooks::Instance().onLoadTables += [] { OrderConfigManager::Instance().InitConfig(); };
  SceneHooks::Instance().onReady += &FillPortraitPools;
  MergeNeighbours::Instance().isOrderItem = [](int item) { return OrderConfigManager::Instance().IsOrderItem(item); };

  SceneHooks::Instance().orders.AutoTryCreateOrder = [] {
    Orders().Init();
    Orders().AutoTryCreateOrder();
  };
  auto& board = MergeNeighbours::Instance();
  board.isOrdered = [](int item) { return Orders().IsOrderRequirementItem(item); };
  board.isOrderComplete = [](int item) { return Orders().IsFinishAndOrderRequirement(item); };
  board.isOrderFinished = [](int order) { return Orders().IsFinishOrder(order); };
}
