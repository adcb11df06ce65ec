#pragma once
// Three windows for a few words. No screen of the game opens them at present.

#include "app/localisation/LocalizeText.h"
#include "ui/UIWindow.h"

namespace UINameConst {
inline constexpr std::string_view CommonHint = "Common/CommonHint";
inline constexpr std::string_view UIPopupWelcome = "Home/UIPopupWelcome";
}  // namespace UINameConst

// Shows the text that it is opened with, and goes by itself.
class CommonHintController : public UIWindowController {
  Part<Text> text{this, "Root/BgImage/Text"};

  void OnOpenWindow(const Args& args) override;
};

// Shows a term until the player closes it.
class UICommonTpsController : public UIWindowController {
 public:
  static void OpenCommonTips(std::string_view key, Callback<void()> closeAction = {});
  void ClickUIMask() override { CloseWindowWithinUIMgr(true, std::exchange(closeAction_, {})); }

 private:
  Part<LocalizeTextMeshProUGUI> text{this, "BgImage/Text"};
  Part<Button> close{this, "CloseButton"};

  void PrivateAwake() override { Bind(close, &UICommonTpsController::ClickUIMask); }
  void OnOpenWindow(const Args& args) override;

  Callback<void()> closeAction_;
};

// Greets the player, and lets the tutorial go on.
class UIPopupWelcomeController : public UIWindowController {
 public:
  void ClickUIMask() override;

 private:
  Part<Button> play{this, "Root/PlayButton"};

  void PrivateAwake() override;
  void GoOn();
};
