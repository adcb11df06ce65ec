#pragma once
// MergeMainBalloon floats down the edge of the merge screen with an offer of LuckyBalloon. A tap holds it and opens
// UIPopupLuckyBalloonController; declined, it floats on.

#include "engine/animation/Tween.h"
#include "merge/balloon/LuckyBalloon.h"
#include "protocol/AnalyticsEnums.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIWindow.h"

class MergeMainBalloon : public View {
 public:
  void Check(bool isDebug = false);  // the merge screen asks once a minute
  void DebugShowPay(int packId);     // any parcel, when there is no such row
  void TryShow(BalloonOffer offer);

 private:
  void PrivateAwake() override;
  void Update() override;
  void OnClick();
  void DoMove();
  void Reset();

  Part<Button> button{this, "ButtonTargetGraphic"};
  Part<Graphic> touch{this, "ButtonTargetGraphic"};
  Part<Node> paidLook{this, "BalloonBuy"};
  Part<Node> freeLook{this, "BalloonRV"};
  Part<Node> parcel{this, "BoxGroup/IconGroupNew"};
  Cells<CommonRewardItem> gifts{this, "BoxGroup/IconGroup/Icon"};

  BalloonOffer offer_;
  Tween flight_;
};

// Opens with the offer, and what is to happen when the player leaves without it.
class UIPopupLuckyBalloonController : public UIWindowController {
  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void OnCloseWindow(bool destroy) override;
  void ClickUIMask() override;
  void InitWithPay();
  void InitWithRv();
  void RefreshLoading();
  void OnClickDiamonds();
  void Report(GameEventType event, const std::string& how = {}) const;

  Part<Button> close{this, "Root/CloseButton"};
  Part<Image> picture{this, "Root/Balloon"};
  Cells<CommonRewardItem> rewards{this, "Root/Rewards/Item"};
  Part<Button> video{this, "Root/ButtonGroup/PlayButton"};
  Part<Node> loading{this, "Root/ButtonGroup/ADSLoadingButton"};
  Part<Button> diamonds{this, "Root/ButtonGroup/ButtonBuy"};
  Part<Text> diamondPrice{this, "Root/ButtonGroup/ButtonBuy/Text"};
  Part<Button> buy{this, "Root/ButtonGroup/ButtonBuyNew"};
  Part<Text> price{this, "Root/ButtonGroup/ButtonBuyNew/Text"};

  LuckyBalloon& balloon_ = LuckyBalloon::Instance();
  BalloonOffer offer_;
  Callback<void()> declined_;
  std::string kind_;  // of the offer, for analytics
};
