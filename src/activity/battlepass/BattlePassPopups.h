#pragma once
// The small windows of the season pass: the list of tasks, the points that they bring, and all that is offered.

#include "activity/battlepass/BattlePassViews.h"
#include "activity/battlepass/BattlePassWindow.h"
#include "economy/PriceLabel.h"

// The day's new tasks, or those that are done; its argument is a BpTaskOpenType. Leaving it collects their points.
class UIPopupBattlePassRefreshController : public BattlePassWindow {
 public:
  void ClickUIMask() override;

 private:
  Part<Button> close{this, "Root/CloseButton"}, button{this, "Root/Button"};
  Part<Node> newHeader{this, "Root/refresh"}, completeHeader{this, "Root/complete"};
  Part<Text> buttonText{this, "Root/Button/Text"};
  Part<Node> list{this, "Root/Scroll View"};
  Cells<BattlePassTaskView> cards{this, "Root/Scroll View/Viewport/Content/Task"};

  void Connect() override;
  void Show(const Args& args) override;
  std::vector<BattlePassTaskView::Card> NewCards() const;
  std::vector<BattlePassTaskView::Card> CompleteCards() const;
  bool ListsPoints() const;

  BpTaskOpenType type_ = BpTaskOpenType::Complete;
};

// Points that have just been added. Its arguments are their number, and whether the day's new tasks follow.
class UIBattlePassRewardController : public BattlePassWindow {
 public:
  void ClickUIMask() override;

 private:
  Part<Button> close{this, "Root/ButtonClose"};
  Part<Text> points{this, "Root/Reward/Text"};

  void Connect() override;
  void Show(const Args& args) override;

  int points_ = 0;
  bool newTasksFollow_ = false;
};

// One line of what a tier brings: goods, points or a bonus.
class BattlePassPerkView : public View {
 public:
  void Show(const ResData& perk);

 private:
  Part<Node> goods{this, "Goods"}, emblem{this, "Emblem"};
  Part<Text> amount{this, "Text"}, caption{this, "Caption"};
};

// The panel of one tier.
class BattlePassBuyGroup : public View {
 public:
  void Show(BattlePassModel& pass, BuyType tier);
  void ColorPrice(bool isOnSale) { PriceLabel::ColorButton(*price, isOnSale); }

 private:
  Cells<BattlePassPerkView> perks{this, "RewardGroup/Reward"};
  Part<Button> buy{this, "BuyButton"};
  Part<Text> price{this, "BuyButton/Text"};
};

// The two tiers side by side. Its argument is a BattlePassSource.
class UIPopupBattlePassBuyNew : public BattlePassWindow {
  Part<Button> close{this, "Root/CloseButton"};
  Part<LocalizeTextMeshProUGUI> text{this, "Root/Text"};
  Part<Node> golden{this, "Root/BuyGroup/GoldenPass"}, ultimate{this, "Root/BuyGroup/UltimateGoldenPass"};

  void Connect() override;
  void Show(const Args& args) override;
  void TellOfPayment();  // one that is under way
};

// The upgrade of a bought pass.
class UIPopupBattlePassBuyNewUltimate : public BattlePassWindow {
  Part<Button> close{this, "Root/CloseButton"}, buy{this, "Root/Button"};
  Part<Text> skipped{this, "Root/ItemGroup/Reward1/Text"}, bonus{this, "Root/ItemGroup/Reward2/Text"};
  Part<Text> price{this, "Root/Button/Text"};

  void Connect() override;
  void Show(const Args&) override;
};

// What an ended pass would pay a buyer, or what it still owes. Its arguments are the run's id and an EndBuyOpenType.
class UIPopupBattlePassEndBuyController : public BattlePassWindow {
 public:
  void ClickUIMask() override {}  // a tap beside the window declines nothing

 private:
  Part<Button> close{this, "Root/CloseButton"}, buy{this, "Root/BuyButton"}, receive{this, "Root/ReceiveButton"};
  Part<Text> price{this, "Root/BuyButton/Text"};
  Part<LocalizeTextMeshProUGUI> text{this, "Root/Text"};
  Part<Node> list{this, "Root/Scroll View"};
  Cells<CommonRewardItem> rewards{this, "Root/Scroll View/Viewport/Content/Item"};

  void Connect() override;
  void Show(const Args& args) override;
  void TellOfPayment();
  void Leave();
  void OnPurchase();

  std::string activityId_;
  EndBuyOpenType type_ = EndBuyOpenType::EndBuy;
};

// More days for money; its argument is the product. The shop has no such product, and nothing opens this window.
class UIPopupBattlePassAddDayController : public BattlePassWindow {
  Part<Button> close{this, "Root/CloseButton"}, decline{this, "Root/Buttons/NoButton"};
  Part<Button> buy{this, "Root/Buttons/BuyButton"};
  Part<Text> price{this, "Root/Buttons/BuyButton/Text"};

  void Show(const Args& args) override;
};
