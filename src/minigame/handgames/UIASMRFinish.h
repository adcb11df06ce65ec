#pragma once
// UIASMRFinish is the curtain of the hand games. It shuts ("01"), stays shut for a moment in which the scene behind it
// changes, opens ("02") and is gone.

#include "ui/UIWindow.h"

class UIASMRFinish : public UIWindow {
 public:
  static constexpr float kSecondsShut = 0.5f;

  static UIASMRFinish* Open();  // none when it can't open
  static void Close();
  float SecondsMoving() const { return animator->Length("01") + animator->Length("02"); }

 private:
  void PrivateAwake() override { isPlayDefaultAudio = false; }
  void OnOpenWindow(const Args&) override { Run(ShutAndOpen()); }
  Task<> ShutAndOpen();

  Part<Animator> animator{this, ""};
};
