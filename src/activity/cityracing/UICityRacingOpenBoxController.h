#pragma once
// The window in which the box of a round opens. Its rewards are in the wallet already, and fly at the player's tap.

#include "app/localisation/LocalizeText.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "engine/animation/Skeleton.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIWindow.h"

// What the window is opened with.
struct CityRacingBox {
  std::vector<ResData> rewards;
  int rank = 1;
  Callback<void()> closed = {};  // once, whoever closes the window
};

class UICityRacingOpenBoxController : public UIWindowController {
 public:
  bool OnBack() override;
  void ClickUIMask() override { Collect(); }

 private:
  Part<Animator> animator{this, ""};
  Part<Skeleton> box{this, "Root/Box"};
  Part<LocalizeTextMeshProUGUI> text{this, "Root/Place/Text"};
  Part<Image> head{this, "Root/Place/Player/Head"}, medal{this, "Root/Place/Player/Medal"};
  Cells<CommonRewardItem> cards{this, "Root/Reward/Item"};
  Part<Node> noBox{this, "Root/NoBox"};
  Part<Button> close{this, "Root/ButtonClose"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  Task<> OpenBox(std::vector<ResData> rewards);
  void Collect();
  void OnClosed();

  CurrencyGroupManager::Hold hold_;
  Callback<void()> closed_;
};
