#pragma once
// The bag of the main board: its items, its free slots, and the next slot for sale. A tap puts an item back on the
// board. When a search has found something here, a hand points at it.

#include "engine/ui/Scroll.h"
#include "merge/MergeManager.h"
#include "merge/info/MergePackageUnit.h"
#include "ui/Cells.h"
#include "ui/UIWindow.h"

class UIPopupMergePackageController : public UIWindowController {
  static constexpr int kBoard = MergeBoardEnum::Main;

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void OnCloseWindow(bool destroy) override;
  void RefreshBag();
  void FitToRows();
  void ShowItem(MergePackageUnit& cell, int slot);
  void PointAt(int slot);
  void ShowSlotForSale();
  void ScrollTo(int slot);
  void UseBagItem(int slot);
  void AddBagUnit();
  void EndSearch();

  Part<Button> close{this, "Root/CloseButton"};
  Part<Text> hint{this, "Root/Hint"};
  Part<Text> count{this, "Root/Count/Text"};
  Part<ScrollArea> list{this, "Root/UnitList"};
  Cells<MergePackageUnit> slots{this, "Root/UnitList/Viewport/Content/Item"};
  Part<Canvas> hand{this, "Root/Hand"};

  MergeManager& boards_ = MergeManager::Instance();
  std::vector<int> takenOut_;  // the cells, which shine when the board is seen again
};
