#pragma once
// A window with a text to scroll through, for testers whose phones have no console.
//   DebugTmpPanelController::Open(report);

#include "engine/ui/Text.h"
#include "ui/UIWindow.h"

class DebugTmpPanelController : public UIWindow {
 public:
  static void Open(const std::string& text);  // is shown as it is, even where it looks like a key

 private:
  void PrivateAwake() override { BindClose(close); }
  void OnOpenWindow(const Args& args) override;

  Part<Button> close{this, "Root/CloseButton"};
  Part<Text> testText{this, "Root/BaseBoard/Viewport/Content/TestText"};
};

void RegisterDebugTmpPanel();
