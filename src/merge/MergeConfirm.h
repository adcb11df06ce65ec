#pragma once
// MergeConfirmController asks before a tool is used on an item: a wand copies it, scissors split it, a rainbow raises
// its level. It shows the item before and after.

#include "ui/UIWindow.h"

class MergeConfirmController : public UIWindowController {
 public:
  Callback<void()> OnConfirm;  // once the window has gone

 protected:
  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;  // the item and the tool
  virtual int Result(int id) const = 0;          // the item that comes out

 private:
  Part<Text> title{this, "Root/BgPopupBoand/TextTitle"};
  Part<Text> hint{this, "Root/ContentGroup/TextHint"};
  Part<Image> before{this, "Root/ContentGroup/MergePackageUnit1/Icon"};
  Part<Image> after{this, "Root/ContentGroup/MergePackageUnit2/Icon"};
  Part<Image> tool{this, "Root/ContentGroup/ButtonGroup/ButtonNew/ContentGroup/Props", Optional};
  Part<Button> ok{this, "Root/ContentGroup/ButtonGroup/ButtonNew"};
  Part<Button> cancel{this, "Root/ContentGroup/ButtonGroup/ButtonReturn"};
  Part<Button> close{this, "Root/BgPopupBoand/ButtonClose"};
};

class UIPopupMergeCopyController : public MergeConfirmController {
  int Result(int id) const override { return id; }
};
class UIPopupMergeInSplitLevelController : public MergeConfirmController {
  int Result(int id) const override;
};
class UIPopupMergeIncreaseLevelController : public MergeConfirmController {
  int Result(int id) const override;
};
