/*
 * Connects the orders to the scenes and the merge board through function slots that these two
 * offer, and registers the windows and components of the orders by type. RegisterOrders does all
 * of it in one call. The lambdas look up their singletons when they run, not when they are stored,
 * so registering reads no order table and makes no order.
 */
#include "orders/Register.h"

#include "app/SceneHooks.h"
#include "engine/scene/Template.h"
#include "framework/pool/GamePool.h"
#include "merge/MergeNeighbours.h"
#include "orders/BaseOrderController.h"
#include "orders/BaseOrderManager.h"
#include "orders/OrderConfigManager.h"
#include "orders/UIPopupCompleteOrderController.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"

namespace {

BaseOrderManager& Orders() { return BaseOrderManager::Instance(); }

void FillPortraitPools() {
  // Only heads of type 0 get a pool, and a head whose path has no NodeTemplate asset is skipped.
  for (auto* head : OrderConfigManager::Instance().GetHeadConfigByType(0))
    if (const auto path = Format(ObjectPoolName::PortraitSpine, {head->SpineName}); HasAsset<NodeTemplate>(path))
      GamePool::ObjectPoolManager::Instance().CreatePool(path, 1);
}

void RegisterViews() {
  Components::Register<BaseOrderController>();
  Components::Register<GlidingRow>();
  UIWindows::Register<UIPopupCompleteOrderController>();
  WindowSamples::Instance().Add(UINameConst::UIPopupCompleteOrder, [] {
    // The round brackets matter: they give three copies of the first item's id, where braces would
    // give a list of 3 and that id. It reads row 0, so the tables must be loaded and hold an item
    // before the sample is opened.
    UIPopupCompleteOrderController::ShowEnsurePopup(std::vector(3, OrderConfigManager::Instance().OrderItemList[0].Id),
                                                    {});
  });
}

void JoinScenes() {
  auto& scenes = SceneHooks::Instance();
  scenes.onLoadTables += [] { OrderConfigManager::Instance().InitConfig(); };
  scenes.onReady += &FillPortraitPools;
  scenes.onBackLogin += [] { Orders().CancelRepeats(); };
  scenes.orders.AutoTryCreateOrder = [] {
    // Init runs ahead of the creation on every call of this hook, not once at registration.
    Orders().Init();
    Orders().AutoTryCreateOrder();
  };
  scenes.orders.LocationOrder = [](int type) {
    // Without a strip there is nothing to scroll, and the call does nothing.
    if (auto* strip = BaseOrderController::Instance()) strip->LocationOrder(type);
  };
}

void AnswerTheBoard() {
  auto& board = MergeNeighbours::Instance();
  board.isOrderItem = [](int item) { return OrderConfigManager::Instance().IsOrderItem(item); };
  board.isOrdered = [](int item) { return Orders().IsOrderRequirementItem(item); };
  board.isOrderComplete = [](int item) { return Orders().IsFinishAndOrderRequirement(item); };
  board.isOrderFinished = [](int order) { return Orders().IsFinishOrder(order); };
  board.orderNeeds = [] {
    std::vector<ResData> needs;
    // Needs are listed per order and not summed: two orders that want 2 and 1 of one item give two
    // entries, so a reader has to add them up.
    for (auto& order : Orders().CurrentOrders())
      for (auto& need : Orders().Progress(*order).needs) needs.push_back({need.id, need.count});
    return needs;
  };
}

}  // namespace

void RegisterOrders() {
  RegisterViews();
  JoinScenes();
  AnswerTheBoard();
}
