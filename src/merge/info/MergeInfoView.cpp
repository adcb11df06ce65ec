/*
 * Opens the information window that suits an item and remembers the way back. If an item window is
 * already open, its id and options go into the closing callback of the next one, which then opens
 * the former item again.
 */
#include "merge/info/MergeInfoView.h"

#include "merge/info/MergeInformation.h"
#include "ui/UIManager.h"

bool MergeInfoView::OpenMergeInfo(int id, MergeInfoOptions options) {
  constexpr int kSaleBox = 60000;  // tells about all boxes of the flash sale
  auto* row = MergeConfigManager::Instance().GetItemConfig(id);
  if (!row) return false;
  auto& windows = UIManager::Instance();
  auto* shown = windows.GetOpenedWindowByPath<UIPopupMergeInformationController>(UINameConst::UIPopupMergeInformation);
  // The window stays as it is, and the new options are dropped.
  if (shown && shown->mergeId() == id) return true;
  if (shown) {
    options.isShowGetResource = shown->IsResourcesActive();
    // The way back takes the first caller's callback. After A, B and C, closing C shows B again,
    // and closing B then ends the tour instead of going on to A.
    const MergeInfoOptions back{firstClosed_, options.isShowGetResource};
    options.closed = [this, before = shown->mergeId(), back, closed = options.closed] {
      OpenMergeInfo(before, back);
      closed();
    };
  } else {
    firstClosed_ = options.closed;
  }
  // Everything needed from the open window has been copied by now, since this closes it.
  CloseAllMergeInfo();
  const bool isBox = MergeManager::IsBox(row) || MergeManager::IsSurpriseBox(row);
  return windows.OpenWindow(isBox ? UINameConst::UIPopupMergeInformationExplain : UINameConst::UIPopupMergeInformation,
                            {row->Type == MergeItemType::flashsaleBox ? kSaleBox : id, options});
}

void MergeInfoView::CloseAllMergeInfo() {
  for (auto window : {UINameConst::UIPopupMergeInformation, UINameConst::UIPopupMergeInformationExplain})
    UIManager::Instance().CloseWindow(window, true);
}
