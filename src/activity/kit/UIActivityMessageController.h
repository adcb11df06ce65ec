#pragma once
// UIActivityMessageController shows what a live event has to say in between: a round is over, the hammers are used up,
// a coupon has come. The event's template is an "Activity/Message" with its own words and pictures, and no event needs
// a controller for it.
//   ServeWindow<UIActivityMessageController>(kNoHammer);   in the event's Register.cpp
//   UIActivityMessageController::Show(kNoHammer, {.value = &Hammers, .onButton = &GoToBoard, .onSecond = &OpenPacks});

#include "app/localisation/LocalizeText.h"
#include "ui/UIWindow.h"

// What is left out stays as the template has it.
struct ActivityMessage {
  std::string text = {};  // a key
  std::shared_ptr<Sprite> picture = {};
  Callback<std::string()> value = {};  // a number or a time under the picture; is asked every second
  // Each runs when the window has closed. The second button is only shown with an action.
  Callback<void()> onButton = {}, onSecond = {};
};

class UIActivityMessageController : public UIWindowController {
 public:
  // A message that is open under this path gives way to the new one.
  static void Show(std::string_view path, ActivityMessage message = {});

 private:
  Part<Button> close{this, "Root/CloseButton"};
  Part<Button> button{this, "Root/Buttons/Button"}, second{this, "Root/Buttons/Second"};
  Part<LocalizeTextMeshProUGUI> text{this, "Root/Text"};
  Part<Image> picture{this, "Root/Stage/Spot/Hero"};
  Part<Node> valueTag{this, "Root/Value"};
  Part<Text> value{this, "Root/Value/Text"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void ShowValue();

  ActivityMessage message_;
};
