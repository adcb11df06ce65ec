#include "orders/Register.h"

#include "app/SceneHooks.h"
#include "engine/Template.h"
#include "framework/pool/GamePool.h"
#include "merge/MergeNeighbours.h"
#include "orders/OrderConfigManager.h"

namespace {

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
}
