#pragma once
// The curtain behind which the village and a chapter's stage change places.

#include "engine/animation/Animator.h"
#include "ui/UIWindow.h"

class UIUIMiniGameLoadingController : public UIWindowController {
 public:
  // Shuts the curtain, calls `change` and opens it again. Without the window, `change` runs in plain sight.
  static Task<> Cover(Callback<void()> change);

 private:
  Part<Animator> animator{this, "", Optional};

  void PrivateAwake() override { isPlayDefaultAudio = false; }
  Task<> ShutAndOpen(Callback<void()> change);
};
