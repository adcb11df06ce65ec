#pragma once
// The two questions before an account is deleted. Each holds the player back: the first for some seconds, the second
// until they have typed a number.

#include "ui/UIWindow.h"

class DeleteArchiveWindow : public UIWindowController {
 protected:
  void PrivateAwake() override;
  virtual void Confirm() = 0;
  void AllowConfirming(bool isAllowed);

  Part<Text> grayText{this, "Root/ConfirmButton/GrayText"};

 private:
  Part<Button> close{this, "Root/ButtonClose"}, cancel{this, "Root/CancellationButton"};
  Part<Button> confirm{this, "Root/ConfirmButton"};
  Part<Node> red{this, "Root/ConfirmButton/RedBG"}, redText{this, "Root/ConfirmButton/RedText"};
  Part<Node> gray{this, "Root/ConfirmButton/GrayBG"};
};

class UIPopupDeleteArchive1Controller : public DeleteArchiveWindow {
  void OnOpenWindow(const Args& args) override;
  void Confirm() override;
  void CountDown();

  int secondsLeft_ = 10;
};

class UIPopupDeleteArchive2Controller : public DeleteArchiveWindow {
  Part<Text> question{this, "Root/Text"};
  Part<InputField> input{this, "Root/InputField"};

  void OnOpenWindow(const Args& args) override;
  void Confirm() override;

  std::string number_;
};
