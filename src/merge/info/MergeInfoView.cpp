#include "merge/info/MergeInfoView.h"

#include "merge/MergeManager.h"
#include "ui/UIManager.h"

bool MergeInfoView::OpenMergeInfo(int id, MergeInfoOptions options) {
  auto* row = MergeConfigManager::Instance().GetItemConfig(id);
  if (!row) return false;
  CloseAllMergeInfo();
  const auto window =
      MergeManager::IsBox(row) ? UINameConst::UIPopupMergeInformationExplain : UINameConst::UIPopupMergeInformation;
  return UIManager::Instance().CanOpen(window) && UIManager::Instance().OpenWindow(window, {id, options});
}

void MergeInfoView::CloseAllMergeInfo() {
  for (auto window : {UINameConst::UIPopupMergeInformation, UINameConst::UIPopupMergeInformationExplain})
    UIManager::Instance().CloseWindow(window, true);
}
