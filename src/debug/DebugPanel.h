#pragma once
// DebugPanel is the testers' control panel: the rows of DebugRows, the inspector, the game's state and a free camera.
// A small tab at the top of the screen opens it, as does F1. It is no window: it stands above them all, outlives a
// return to login and works under an InputBlock. A player's game never makes it.

#include "debug/ImGuiSheet.h"
#include "debug/Pages.h"

class DebugPanel : public ImGuiSheet {
 public:
  static bool MayBeInstalled();  // not under the RELEASE settings
  static DebugPanel& Install();  // after each start of the game; it is made once

  bool IsOpen() const { return isOpen_; }
  void SetOpen(bool isOpen);

 protected:
  void Awake() override;
  void Compose() override;
  bool Covers(Vec2 local) const override;

 private:
  void ComposeTrigger();
  void ComposePanel();
  bool BeginPage(const std::string& title);
  void EndPage();
  void OnHotKey(const std::string& key);

  inline static Ref<DebugPanel> instance_;
  bool isOpen_ = false;
  CameraPage camera_;
  ShowFPS fps_;
};
