/*
 * Declares a window whose contents all follow from a single theme, handed over through Open and
 * kept until the next opening. Refresh can run at any card event, while the late parts are
 * switched separately.
 */
#pragma once
// UICardMainController is the album of one theme: its prize, its books, the wild cards and the way to the star store.

#include "activity/cards/windows/CardViews.h"
#include "ui/UIWindow.h"

class UICardMainController : public UIWindowController {
 public:
  static void Open(CardBookThemeState theme);

 private:
  Part<Button> close{this, "Root/ButtonClose"}, help{this, "Root/ButtonHelp"};
  Part<Text> title{this, "Root/Title"}, timeLeft{this, "Root/TimeGroup/TimeText"};
  Part<Node> timeGroup{this, "Root/TimeGroup"}, exchange{this, "Root/ExchangeButton"};
  Part<Node> prizeBoard{this, "Root/BG"}, prizes{this, "Root/RewardGroup"};
  Part<Image> cover{this, "Root/BG/Icon"};
  Part<Slider> progress{this, "Root/Slider"};
  Part<Text> prizeHint{this, "Root/BG/Text"}, progressText{this, "Root/Slider/Text"};
  Cells<BookCover> books{this, "Root/Scroll View/Viewport/Content/CardBook"};
  Part<Node> wildCards{this, "Root/UniversalCardGroup"}, wildCardView{this, "UIWildCardView"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void Refresh();
  void ShowTimeLeft();
  // Goes on after a pause, so it must look up the state again instead of keeping what held at the
  // opening.
  Task<> ShowLateParts();
  void HideLateParts();
  void StartTutorial();
  void OpenBook(CardBookCardBookState book);
  void Close();

  // Must be set before Refresh, ShowLateParts and StartTutorial run, since they read it.
  CardBookThemeState theme_;
};
