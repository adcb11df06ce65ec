#pragma once
// The popup that reveals up to eight rewards, card after card, and lets them fly at the player's tap. They are in the
// wallet already. CommonRewardManager opens it, with a RewardPopup.

#include "economy/rewards/CommonRewardManager.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"

class UIPopupRewardController : public UIWindowController {
 public:
  bool OnBack() override;

 private:
  Part<Animator> animator{this, ""};
  Part<Button> claim{this, "Root/getRward"};
  Cells<CommonRewardItem> cards{this, "Root/rewardGroup/reward"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void OnCloseWindow(bool) override { CloseWindowWithinUIMgr(true); }  // the next rewards get a fresh one
  void Arrange();
  void ArrangeRow(std::size_t first, std::size_t end, float height);  // in the middle
  Task<> Reveal();
  void OnClickGetReward();
  void OnClosed();

  RewardPopup popup_;
  CurrencyGroupManager::Hold hold_;
  bool canClaim_ = false;
};
