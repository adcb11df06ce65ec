/*
 * Shows an item beside what it would become, and runs a callback if the player agrees. Ask opens
 * the named window with two ids and hands it the callback; OnOpenWindow looks both ids up and
 * fills the parts, taking the outcome from the subclass's Result. The ok button passes the
 * callback to the closing animation, while the other two buttons merely close.
 */
#include "merge/MergeConfirm.h"

#include "app/UserData.h"
#include "merge/MergeManager.h"
#include "ui/UIManager.h"

void MergeConfirmController::Ask(std::string_view window, int id, int toolId, Callback<void()> onConfirm) {
  // If no window opens, the callback is dropped and the action doesn't happen.
  if (auto* question = UIManager::Instance().OpenWindow<MergeConfirmController>(window, {id, toolId}))
    question->onConfirm_ = std::move(onConfirm);
}

void MergeConfirmController::PrivateAwake() {
  Bind(ok, [this] { AnimCloseWindow(onConfirm_); });
  BindClose(cancel);
  BindClose(close);
}

void MergeConfirmController::OnOpenWindow(const Args& args) {
  auto& rows = MergeConfigManager::Instance();
  auto* item = rows.GetItemConfig(args.Get<int>(0));
  auto* toolRow = rows.GetItemConfig(args.Get<int>(1));
  if (!item) return;
  const auto result = Result(*item);
  before->SetItemInfomation(item->Id, MergePackageUnitType::increasItem);
  after->SetItemInfomation(result.id, MergePackageUnitType::increasItem);
  // A single piece gets no caption; a sale for 5 coins shows "5".
  if (result.count != 1) after->SetCaption(std::to_string(result.count));
  title->SetText("&key." + (toolRow ? toolRow : item)->Name_key);
  if (toolRow) tool->SetSprite(rows.mergeIcon(toolRow->Image));
}

ResData UIPopupMergeWarningController::Result(const MergeItem& item) const {
  return {ResourceId::Coin, item.Sold_gold};
}

ResData UIPopupThumbtackController::Result(const MergeItem&) const { return {MergeManager::BubbleBreakProduct(), 1}; }
