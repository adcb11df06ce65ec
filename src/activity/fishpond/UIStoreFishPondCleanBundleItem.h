#pragma once
// A parcel of the pond's tokens in the shop. It leaves the list as soon as the pond is cleared or its time is up.

#include "app/localisation/LocalizeText.h"
#include "config/tables/StoreTables.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"

class ActivityEntityBase;

class UIStoreFishPondCleanBundleItem : public View {
 public:
  static void AddAll(Node& parent, const ActivityEntityBase& pond);  // one for each product that has a bundle

 private:
  Part<LocalizeTextMeshProUGUI> title{this, "TitleText"};
  Part<Text> timeLeft{this, "TimeGroup/TimeText"};
  Cells<CommonRewardItem> goods{this, "RewardGroup/Item"};
  Part<Button> buy{this, "BuyButton"};
  Part<Text> price{this, "BuyButton/Text"};

  void Init(const Global::Bundle& bundle, const ActivityEntityBase& pond);
  void UpdateTimeText();
  void OnClickBuy(int shopId);

  const ActivityEntityBase* pond_ = nullptr;
};
