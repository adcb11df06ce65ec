#pragma once
// MergeInfoView is the one way to what there is to know about an item: its chain and sources, or a box's contents.
//   MergeInfoView::Instance().OpenMergeInfo(itemId);
//   MergeInfoView::Instance().OpenMergeInfo(itemId, {.isShowGetResource = false});

#include "framework/Singleton.h"

struct MergeInfoOptions {
  Callback<void()> closed;        // not when the player sets out to find the item
  bool isShowGetResource = true;  // the button that shows where it comes from
  bool isShowProbability = true;  // of a box's contents
};

class MergeInfoView : public Singleton<MergeInfoView> {
 public:
  // Opened from inside the information of another item, it returns to that one. False for an unknown item.
  bool OpenMergeInfo(int id, MergeInfoOptions options = {});
  void CloseAllMergeInfo();

 private:
  Callback<void()> firstClosed_;  // of the item that the player began with
};
