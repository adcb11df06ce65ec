#include "merge/MergeConfirm.h"

#include "app/localisation/LocalizationManager.h"
#include "config/tables/MergeConfigManager.h"

namespace {

const MergeItem* RowOf(int id) { return MergeConfigManager::Instance().GetItemConfig(id); }

void ShowPicture(const Ref<Image>& image, int id) {
  auto* row = RowOf(id);
  if (image && row) image->SetSprite(MergeConfigManager::Instance().mergeIcon(row->Image));
}

}  // namespace

void MergeConfirmController::PrivateAwake() {
  ok->onClick += {this, &MergeConfirmController::Confirm};
  cancel->onClick += {this, &MergeConfirmController::ClickUIMask};
  close->onClick += {this, &MergeConfirmController::ClickUIMask};
}

void MergeConfirmController::SetItemId(int id, int toolId) {
  ShowPicture(before, id);
  ShowPicture(after, Result(id));
  ShowPicture(tool, toolId);
  if (auto* row = RowOf(toolId)) {
    title->SetText(LocalizationManager::Instance().GetLocalizedString(row->Name_key));
    hint->SetText(LocalizationManager::Instance().GetLocalizedString(row->Item_des));
  }
}

void MergeConfirmController::Confirm() {
  if (!std::exchange(isDone_, true)) AnimCloseWindow(OnConfirm);
}

void MergeConfirmController::ClickUIMask() {
  if (canClickMask && !std::exchange(isDone_, true)) AnimCloseWindow(OnDismiss);
}

bool MergeConfirmController::OnBack() {
  ClickUIMask();
  return true;
}

int UIPopupMergeInSplitLevelController::Result(int id) const { return RowOf(id) ? RowOf(id)->Pre_level : id; }

int UIPopupMergeIncreaseLevelController::Result(int id) const { return RowOf(id) ? RowOf(id)->Next_level : id; }
