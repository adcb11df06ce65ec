#pragma once
// The two windows that MergeInfoView opens, with an item's id and its MergeInfoOptions.

#include "merge/MergeManager.h"
#include "merge/info/MergeInfoView.h"
#include "merge/info/MergePackageUnit.h"
#include "ui/Cells.h"
#include "ui/UIWindow.h"

// What both have: the item's name, picture and description, and its chain.
class MergeInformationWindow : public UIWindowController {
 public:
  int mergeId() const { return row_ ? row_->Id : -1; }
  void ClickUIMask() override;

 protected:
  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  virtual void Refresh();
  virtual void Close() { AnimCloseWindow(std::exchange(options_.closed, {})); }

  Part<Button> close{this, "Root/CloseButton"};
  Part<Text> title{this, "Root/Title"};
  Part<Image> icon{this, "Root/TopGroup/Icon"};
  Part<Text> description{this, "Root/TopGroup/Text"};
  Part<Node> chainGroup{this, "Root/UnitList"};
  Cells<MergePackageUnit> chain{this, "Root/UnitList/Item"};
  Part<Node> bottomGroup{this, "Root/BottomGroup"};
  Part<Text> bottomLabel{this, "Root/BottomGroup/Text"};
  Cells<MergePackageUnit> bottom{this, "Root/BottomGroup/Content/Item"};

  const MergeItem* row_ = nullptr;
  MergeInfoOptions options_;
};

// What an item gives or comes from, what its next level adds, and the way to it.
class UIPopupMergeInformationController : public MergeInformationWindow {
 public:
  bool IsResourcesActive() const { return get->GetNode()->Parent()->Active(); }
  void SetResourcesActive(bool isActive) { get->GetNode()->Parent()->SetActive(isActive); }

 private:
  void PrivateAwake() override;
  void Refresh() override;
  void Close() override;
  void RefreshChain();
  void ShowAnimation();
  void Guide();
  void GetResource();
  void BuyOnSale(int id, const Vec3& from);

  Part<Node> animation{this, "Root/AnimGroup"};
  Part<Node> nextGroup{this, "Root/NextLevelGroup"};
  Cells<MergePackageUnit> next{this, "Root/NextLevelGroup/Content/Item"};
  Part<Button> get{this, "Root/ButtonGroup/GetButton"};
};

// What a box may hold. A tap on another size that the player has seen shows that one.
class UIPopupMergeInformationExplainController : public MergeInformationWindow {
  void Refresh() override;
};
