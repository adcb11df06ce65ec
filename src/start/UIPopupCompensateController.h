#pragma once
// Makes up for a mishap with the first two rewards of the global value "compensate_item".

#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIWindow.h"

class UIPopupCompensateController : public UIWindowController {
  Part<Button> claim{this, "Root/ButtonClaim"};
  Cells<CommonRewardItem> cards{this, "Root/RewardGroup/Reward"};

  void PrivateAwake() override;
  void Claim();

  std::vector<ResData> rewards_;
};
