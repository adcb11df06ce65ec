#pragma once
// The windows of the order events. Each opens as the player joins; those of a series also at a tap on its card, and
// after its last order.

#include "activity/orderevents/CrazeOrderModel.h"
#include "activity/orderevents/LimitOrderLineModel.h"
#include "app/localisation/LocalizeText.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIWindow.h"

// Express Order: what it asks for, what it gives, and for how long.
class UIPopupLimitedTimeOrderController : public UIWindowController {
  Part<Button> close{this, "Root/ButtonClose"}, play{this, "Root/Button"};
  Part<Text> time{this, "Root/TimeGroup/TimeText"}, giftCount{this, "Root/ItemContent/Right/NumText"};
  Part<Image> need{this, "Root/ItemContent/Left/Item"}, gift{this, "Root/ItemContent/Right/Item"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override;
};

// The window of a series goes from the orders that it has last shown to those that are handed in now, and can't be
// closed meanwhile.
class UIOrderSeriesWindow : public UIWindowController {
 public:
  void ClickUIMask() override;

 protected:
  void PrivateAwake() override;
  virtual std::string TimeLeft() const = 0;  // empty when the series is over
  virtual Task<> CatchUp() = 0;
  virtual Callback<void()> AfterClosing() const { return {}; }

  void Play();  // catches up
  void Close();
  void ShowEnd(std::string_view words, std::string_view deed);  // keys of the text and of the button's

 private:
  Part<Button> close{this, "Root/ButtonClose"}, play{this, "Root/Button"};
  Part<Text> time{this, "Root/TimeGroup/TimeText"};
  Part<LocalizeTextMeshProUGUI> text{this, "Root/Text"}, playText{this, "Root/Button/Text"};

  Task<> CatchUpLocked();
  void SetCanClose(bool canClose);
  void ShowTime();

  bool canClose_ = true;
};

// Bottle Post: a bottle for each order, and the line's rewards. Opened with an argument it celebrates the last order,
// and leads on to the rewards, which are paid already.
class UIPopupLimitOrderLineController : public UIOrderSeriesWindow {
  Part<Button> anywhere{this, "Root/keydown"}, help{this, "Root/TipButton"};
  Part<Node> tip{this, "Root/Tip"}, bottles{this, "Root/Content"};
  Cells<CommonRewardItem> rewards{this, "Root/RewardGroup/Reward"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  std::string TimeLeft() const override;
  Task<> CatchUp() override;
  Callback<void()> AfterClosing() const override;

  Ref<Animator> Bottle(int index) const;  // none beyond the last
  void ShowFinish();

  LimitOrderLineModel& model_ = LimitOrderLineModel::Instance();
  CurrencyGroupManager::Hold won_;  // the bar shows the rewards when they have flown; none unless it celebrates
};

// A stage of the craze: its total of orders and its rewards, before and after it is full.
class CrazeRewardItem : public View {
 public:
  void Init(const OrderEvents::CrazeStageConfig& stage);
  void SetFinish(bool isFinish);
  bool IsFinish() const { return finish->Active(); }

 private:
  Part<Node> normal{this, "Normal"}, finish{this, "Finish"};
  Part<Text> total{this, "Lv/Text"};
  Cells<CommonRewardItem> rewards{this, "Reward/Item"};
};

// Order Craze: a bar with a dish at the end of each stage.
class UICrazeOrderMainController : public UIOrderSeriesWindow {
  Part<Node> stages{this, "Root/RewardGroup"};
  Part<Slider> bar{this, "Root/RewardGroup/Slider"};

  void OnOpenWindow(const Args&) override;
  std::string TimeLeft() const override;
  Task<> CatchUp() override;

  CrazeRewardItem& Dish(std::size_t index) const;
  int ShowBar(float value);  // answers how many dishes it has served anew

  CrazeOrderModel& model_ = CrazeOrderModel::Instance();
};
