/*
 * Declares the two windows and the cell that the list repeats for each mail. The list reads the
 * model when it opens and again after each change, while a letter gets its mail as an argument.
 * The parts are found by their paths, which must match the nodes of the windows.
 */
#pragma once
// The list of the player's mail, and the window of one letter. Closing a letter claims it.

#include "daily/mail/MailDataModel.h"
#include "engine/ui/Scroll.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIWindow.h"

class UIPopupMailListCell : public View {
 public:
  // The cell may be filled again for another mail, so this sets all of its parts.
  void Show(const SystemMail& mail);

 private:
  Part<Node> gift{this, "IconGroup/HintIcon"};
  Part<Text> title{this, "MidGroup/TitleText"};
  Part<Button> read{this, "Button"};
};

class UIPopupMailListController : public UIWindowController {
 public:
  static void Open();
  // An empty list shows the text for no mail instead of cells.
  void Show(const std::vector<SystemMail>& mails);

 private:
  Part<Button> close{this, "Root/CloseButton"};
  Part<Node> nothing{this, "Root/NullText"};
  Part<ScrollArea> list{this, "Root/MiddleGroup"};
  Cells<UIPopupMailListCell> cells{this, "Root/MiddleGroup/Viewport/Content/Item"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override { Show(MailDataModel::Instance().Mails()); }
  void OnMailUpdate();
};

class UIPopupMailController : public UIWindowController {
 public:
  static void Open(const SystemMail& mail);
  // This is more than a question: true means that a letter has been opened.
  static bool CanShowUI();  // opens the first unread letter

 private:
  Part<Button> close{this, "Root/envelope/WindowsGroup/CloseButton"};
  Part<Button> claim{this, "Root/envelope/WindowsGroup/ButtonsGroup/ReplayButton"};
  Part<Text> claimLabel{this, "Root/envelope/WindowsGroup/ButtonsGroup/ReplayButton/Text"};
  Part<Text> title{this, "Root/envelope/WindowsGroup/MiddleGroup/TextTitle"};
  Part<Text> body{this, "Root/envelope/WindowsGroup/MiddleGroup/TextGroup/Viewport/Content/Text"};
  Part<Node> rewardRow{this, "Root/envelope/WindowsGroup/RewardGroup"};
  Cells<CommonRewardItem> rewards{this, "Root/envelope/WindowsGroup/RewardGroup/Item0"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void Claim();
  void OnEnd(bool wasReached);

  std::string mailId_;
  // Kept from the opening, for OnEnd tells of a missing network only when a gift is at stake.
  bool hasGift_ = false;
  // Stops a second tap from claiming again.
  bool isClaiming_ = false;
};
