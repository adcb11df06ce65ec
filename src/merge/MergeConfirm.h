#pragma once
// MergeConfirmController asks before something is done to an item, and shows it before and after. It opens with the
// item's id and, where there is one, the tool's. It changes nothing itself, and any way out but "yes" is a no.

#include "config/tables/MergeTables.h"
#include "merge/info/MergePackageUnit.h"
#include "ui/UIWindow.h"

class MergeConfirmController : public UIWindowController {
 public:
  // `onConfirm` runs once the window has gone.
  static void Ask(std::string_view window, int id, int toolId, Callback<void()> onConfirm);

 protected:
  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  virtual ResData Result(const MergeItem& item) const = 0;

 private:
  Part<Text> title{this, "Root/BgPopupBoand/TextTitle"};
  Part<MergePackageUnit> before{this, "Root/ContentGroup/MergePackageUnit1"};
  Part<MergePackageUnit> after{this, "Root/ContentGroup/MergePackageUnit2"};
  Part<Image> tool{this, "Root/ContentGroup/ButtonGroup/ButtonNew/ContentGroup/Props"};
  Part<Button> ok{this, "Root/ContentGroup/ButtonGroup/ButtonNew"};
  Part<Button> cancel{this, "Root/ContentGroup/ButtonGroup/ButtonReturn"};
  Part<Button> close{this, "Root/BgPopupBoand/ButtonClose"};
  Callback<void()> onConfirm_;
};

class UIPopupMergeCopyController : public MergeConfirmController {
  ResData Result(const MergeItem& item) const override { return {item.Id, 2}; }
};
class UIPopupMergeInSplitLevelController : public MergeConfirmController {
  ResData Result(const MergeItem& item) const override { return {item.Pre_level, 2}; }
};
class UIPopupMergeIncreaseLevelController : public MergeConfirmController {
  ResData Result(const MergeItem& item) const override { return {item.Next_level, 1}; }
};
// Before a sale.
class UIPopupMergeWarningController : public MergeConfirmController {
  ResData Result(const MergeItem& item) const override;
};
// Before a bubble is popped.
class UIPopupThumbtackController : public MergeConfirmController {
  ResData Result(const MergeItem& item) const override;
};
