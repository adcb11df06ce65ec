#pragma once
// The window of a choice chest: the player picks one of its gifts. It opens with the chest's id and its cell.

#include "ui/Cells.h"
#include "ui/UIWindow.h"

class UIPopupOneOutOfThreeController : public UIWindowController {
  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void Refresh();
  void OnClaim();

  Part<Text> title{this, "Root/Title"};
  Part<Button> close{this, "Root/CloseButton"};
  Part<Image> chest{this, "Root/BoxGroup/Icon"};
  Cells<Node> choices{this, "Root/ItemGroup/Item"};
  Part<Node> hint{this, "Root/Hint"};
  Part<Button> claim{this, "Root/Button"};

  std::vector<int> gifts_;
  int boxIndex_ = -1;
  std::optional<std::size_t> chosen_;
};
