#pragma once
// UICardRewardController celebrates a book, or a whole theme, whose reward has just been paid. Its one argument is that
// book or theme.

#include "activity/cards/CardBookStates.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIWindow.h"

class UICardRewardController : public UIWindowController {
 public:
  // Pays what is due and shows it, each reward when the window of the one before has closed; themes go before books.
  // True when a window has opened. While one is open already, its closing goes on with what is due by then.
  static bool DoAllUndoAction();

 private:
  Part<Image> cover{this, "Root/Cover/Icon"};
  Part<Text> name{this, "Root/NameText"};
  Cells<CommonRewardItem> rewards{this, "Root/RewardGroup/Item"};
  Part<Button> claim{this, "Root/ButtonClose"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  template <class BookOrTheme> void Show(BookOrTheme completed);
  Task<> AllowClaim();
  void Claim();

  CurrencyGroupManager::Hold hold_;  // until the rewards fly
  bool canClaim_ = false;
};
