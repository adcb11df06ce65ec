#pragma once
// The choice of a language. A new one takes the player back to the login, so that every screen is built anew in it;
// without a change the settings return.

#include "ui/Cells.h"
#include "ui/UIWindow.h"

class UIPopupLanguageItem : public View {
 public:
  void Show(std::string_view locale, bool isChosen, Callback<void()> choose);

 private:
  Part<Button> button{this, ""};
  Part<Text> name{this, "Text"};
  Part<Node> tick{this, "Icon"};
};

class UIPopupLanguageController : public UIWindowController {
 public:
  void ClickUIMask() override;

 private:
  Part<Button> close{this, "Root/UI/Middle/ButtonClose"}, ok{this, "Root/UI/Middle/OKButton"};
  Cells<UIPopupLanguageItem> items{this, "Root/UI/Middle/Scroll View/Viewport/Content/Button"};

  void PrivateAwake() override;
  void Choose(std::string_view locale);
  void Close();
  void Confirm();

  std::string chosen_;
};
