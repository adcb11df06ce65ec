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
  ok->onClick += {this, [this] { AnimCloseWindow(OnConfirm); }};
  for (auto* no : {&cancel, &close}) (*no)->onClick += {this, [this] { AnimCloseWindow(); }};
}

void MergeConfirmController::OnOpenWindow(const Args& args) {
  const int id = args.Get<int>(0), toolId = args.Get<int>(1);
  ShowPicture(before, id);
  ShowPicture(after, Result(id));
  ShowPicture(tool, toolId);
  if (auto* row = RowOf(toolId)) {
    title->SetText(LocalizationManager::Instance().GetLocalizedString(row->Name_key));
    hint->SetText(LocalizationManager::Instance().GetLocalizedString(row->Item_des));
  }
}

int UIPopupMergeInSplitLevelController::Result(int id) const { return RowOf(id) ? RowOf(id)->Pre_level : id; }

int UIPopupMergeIncreaseLevelController::Result(int id) const { return RowOf(id) ? RowOf(id)->Next_level : id; }
