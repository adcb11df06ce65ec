#pragma once
// The Gift Chain's window: the next seven packs hang on three washing lines, and the topmost can be taken. When its
// rewards have flown it leaves, the others move up, and its card comes back at the end with a new pack.

#include "engine/ui/Text.h"
#include "ui/UIWindow.h"

class UIGiftBagLinkItem;

class UIGiftBagLinkController : public UIWindowController {
  Part<Button> close{this, "Root/CloseButton"};
  Part<Text> countDown{this, "Root/TimeGroup/TimeText"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;

  void Refresh();
  void ShowCards();
  void Take();
  Task<> UnLockNext();

  std::vector<Ref<UIGiftBagLinkItem>> cards_;  // in the order of the chain
  std::vector<Vec3> places_;
  std::string shownRun_;
  int shownIndex_ = 0;  // of the first card's pack
  bool isAdvancing_ = false;
};
