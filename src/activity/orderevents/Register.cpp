/*
 * Registers three order events with the activity manager and lists their config tables for
 * loading. One template does the work for each pair of model and window: the window is served
 * under the path that the model's info names, and the same path gets a sample. The coupons have no
 * such window of their own and register separately.
 */
#include "activity/orderevents/Register.h"

#include "activity/ActivityManager.h"
#include "activity/orderevents/LimitTimeOrderModel.h"
#include "activity/orderevents/OrderEventWindows.h"
#include "activity/orderevents/coupons/Register.h"
#include "merge/MergeManager.h"
#include "orders/OrderConfigManager.h"
#include "ui/ServeWindow.h"
#include "ui/WindowSamples.h"

namespace {

// So that there is something to order.
void FindFirstGenerators() {
  for (int generator : OrderConfigManager::Instance().OrderItemList[0].Generators)
    MergeManager::Instance().AddUnlockMergeItem(generator);
}

template <class Model, class Window> void RegisterOrderEvent() {
  auto& model = Model::Instance();
  ActivityManager::Instance().Register(model);
  ServeWindow<Window>(model.Info().mainWindow);
  // The sample keeps a reference to the model, which stays valid because the model is a singleton.
  // The run must be started before the model is asked about joining.
  WindowSamples::Instance().Add(model.Info().mainWindow, [&model] {
    FindFirstGenerators();
    ActivityManager::Instance().StartByHand(ActivityRun::Around(model.Guid(), 24, 72));
    model.CanShowJoin();
  });
}

}  // namespace

void RegisterOrderEvents() {
  RegisterOrderEvent<LimitTimeOrderModel, UIPopupLimitedTimeOrderController>();
  RegisterOrderEvent<LimitOrderLineModel, UIPopupLimitOrderLineController>();
  RegisterOrderEvent<CrazeOrderModel, UICrazeOrderMainController>();
  RegisterCoupons();
}

void ListOrderEventsTables(TableFamilies& families) {
  families.push_back(&LimitTimeOrderConfigManager::Instance());
  families.push_back(&LimitOrderLineConfigManager::Instance());
  families.push_back(&CrazeOrderConfigManager::Instance());
}
