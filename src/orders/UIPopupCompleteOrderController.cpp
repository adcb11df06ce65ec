/*
 * Carries the items and the callback to OnOpenWindow as window arguments, matched by position: 0
 * for the items, 1 for the callback.
 */
#include "orders/UIPopupCompleteOrderController.h"

#include "config/tables/MergeConfigManager.h"
#include "engine/ui/Image.h"
#include "ui/UIManager.h"

void UIPopupCompleteOrderController::ShowEnsurePopup(std::vector<int> items, Callback<void()> confirmed) {
  UIManager::Instance().OpenWindow(UINameConst::UIPopupCompleteOrder, {std::move(items), std::move(confirmed)});
}

void UIPopupCompleteOrderController::PrivateAwake() {
  BindClose(close);
  BindClose(keep);
  // The exchange empties confirmed_ while handing it to the closing animation, so a second press
  // passes on an empty callback.
  Bind(give, [this] { AnimCloseWindow(std::exchange(confirmed_, {})); });
}

void UIPopupCompleteOrderController::OnOpenWindow(const Args& args) {
  confirmed_ = args.Get<Callback<void()>>(1);
  items.Show(args.Get<std::vector<int>>(0), [](Node& cell, int item) {
    auto& tables = MergeConfigManager::Instance();
    // An item without a row leaves the icon of its cell as it was.
    if (auto* row = tables.GetItemConfig(item))
      cell.Find("Icon")->Get<Image>()->SetSprite(tables.mergeIcon(row->Image));
  });
}
