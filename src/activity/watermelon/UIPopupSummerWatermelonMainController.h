#pragma once
// UIPopupSummerWatermelonMainController shows the watermelon summer: the field, in which each size of melon comes up
// once the player has had it, the board, and the ways to book and parcel.

#include "activity/kit/EventBoardWindow.h"
#include "activity/watermelon/SummerWatermelonModel.h"
#include "ui/Cells.h"

class UIPopupSummerWatermelonMainController : public EventBoardWindow {
 public:
  UIPopupSummerWatermelonMainController();
  void Welcome(int item);  // it has just come onto the board

 private:
  Part<Node> field{this, "Root/Field"};
  Part<Slider> vine{this, "Root/Field/Slider"};
  Cells<Node> beds{this, "Root/Field/IconGroup/Bed"};
  Part<Button> book{this, "Root/PictorialButton"}, gift{this, "Root/ButtonGift"};
  Part<Text> bookProgress{this, "Root/PictorialButton/FreeTag/Text"}, giftTime{this, "Root/ButtonGift/FreeTag/Text"};
  Part<Node> bookRedPoint{this, "Root/PictorialButton/RedPoint"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override;
  void Refresh() override;

  void ShowField(int level);
  Task<> GrowProgressView(const MergeItem* melon);
  Task<> LetItBeSeen();

  SummerWatermelonModel& model_ = SummerWatermelonModel::Instance();
};
