#pragma once
// Short hints that rise over the screen, one after the other.
//   UIPublicTextFlyController::Popup("&key.UI_board_full");

#include "ui/UIWindow.h"

class UIPublicTextFlyController : public UIWindowController {
 public:
  static constexpr std::string_view kPath = "Common/UIPublicTextFly";
  static void Popup(const std::string& text);

 private:
  static constexpr std::size_t kMaxCount = 10;  // of one opening; later hints are dropped
  Part<Node> template_{this, "Animator"};

  void PrivateAwake() override;
  void UpdateCanvasSortOrder() override;
  void Fly(const std::string& text);
  Task<> LateClose();

  std::vector<Ref<Node>> places_;  // of the hints, the newest first
  TaskHandle lateClose_;
};
