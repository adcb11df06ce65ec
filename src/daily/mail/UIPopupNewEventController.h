#pragma once
// An announcement of the server, opened with its picture and its text. Its button leads to the game's page in the
// store; without such a page it only says "OK".

#include "framework/helpers/Global.h"
#include "ui/UIWindow.h"

class UIPopupNewEventController : public UIWindowController {
  Part<Button> close{this, "Root/BgPopupBoandBig/ButtonClose"}, update{this, "Root/ButtonGroup/ButtonUpdate"};
  Part<Image> picture{this, "Root/MiddleGroup/Mask/Icon"};
  Part<Text> message{this, "Root/MiddleGroup/TextGroup/Text1"}, updateLabel{this, "Root/ButtonGroup/ButtonUpdate/Text"};

  void PrivateAwake() override {
    BindClose(close);
    if (!Global::HasStorePage()) updateLabel->SetText("&key.UI_button_ok");
    Bind(update, [this] {
      Global::OpenAppStore();
      AnimCloseWindow();
    });
  }

  void OnOpenWindow(const Args& args) override {
    picture->SetSprite(args.Get<std::shared_ptr<Sprite>>(0));
    message->SetPlainText(args.Get<std::string>(1));
  }
};
