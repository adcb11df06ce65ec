#pragma once
// Asks before an order takes items out of the bag, and shows which.

#include "ui/Cells.h"
#include "ui/UIWindow.h"

class UIPopupCompleteOrderController : public UIWindowController {
 public:
  // `confirmed` runs once the window has gone, and only when the player has agreed.
  static void ShowEnsurePopup(std::vector<int> items, Callback<void()> confirmed);

 protected:
  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;

 private:
  Cells<Node> items{this, "Root/Content/Item"};
  Part<Button> close{this, "Root/BG/ButtonClose"};
  Part<Button> keep{this, "Root/ButtonGroup/ButtonBreak"};
  Part<Button> give{this, "Root/ButtonGroup/ButtonCancel"};
  Callback<void()> confirmed_;
};
