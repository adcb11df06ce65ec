#pragma once
// The windows that open over the melon field: a new size of melon, the book and the parcel.

#include "activity/watermelon/SummerWatermelonModel.h"
#include "app/localisation/LocalizeText.h"
#include "store/OfferWindow.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"

// The melon before swells until the new one bursts out of it. Opens with the new melon's id, and a call for when it has
// closed.
class UISummerWatermelonRewardController : public UIWindowController {
  Part<Animator> stage{this, "Root/Stage"};
  Part<Image> before{this, "Root/Stage/Before"}, melon{this, "Root/Stage/Reward"};
  Part<LocalizeTextMeshProUGUI> name{this, "Root/Name"}, remark{this, "Root/Text"};
  Part<Button> close{this, "Root/CloseButton"}, goOn{this, "Root/Button"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
};

// One square of the book.
class IllustratedItemCell : public View {
 public:
  void Show(const MergeItem* item);

 private:
  Part<Image> icon{this, "Icon"};
  Part<Node> unknown{this, "QuestionMark"};
  Part<Button> reward{this, "Reward"};
  Part<Image> rewardIcon{this, "Reward/Corner/Icon"};
  Part<Animator> motion{this, ""};

  void PrivateAwake() override { Bind(reward, &IllustratedItemCell::Claim); }
  void Claim();

  int item_ = 0;
};

// One line of the book, with what it pays when it is full.
class IllustratedLine : public View {
 public:
  void Show(MelonLine line);

 private:
  Cells<IllustratedItemCell> cells{this, "Cells/Cell"};
  Cells<CommonRewardItem> rewards{this, "Node/Reward/Item"};
  Part<LocalizeTextMeshProUGUI> title{this, "Node/Title"};
};

class UIPopupSummerWatermelonlustratedController : public UIWindowController {
  Part<Button> close{this, "Root/CloseButton"}, tips{this, "Root/Slider/Reward"};
  Part<Node> melons{this, "Root/Illustrated1"}, treats{this, "Root/Illustrated2"};
  Part<Slider> bar{this, "Root/Slider"};
  Part<Text> barText{this, "Root/Slider/Text"};
  Part<Node> claimed{this, "Root/Slider/Reward/Claimed"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override;
  void Refresh();

  SummerWatermelonModel& model_ = SummerWatermelonModel::Instance();
};

class UIPopupSummerWatermelonGiftController : public OfferWindow {
  std::vector<Pack> Packs() const override;
  std::int64_t TimeLeft() const override { return model_.GetActivityLeftTime(); }
  bool IsOver() const override { return !model_.GetCurrentPackage(); }
  void Take(std::size_t index, const Pack& pack) override;

  SummerWatermelonModel& model_ = SummerWatermelonModel::Instance();
};
