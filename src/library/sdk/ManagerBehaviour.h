#pragma once
// ManagerBehaviour tells plain objects when the app loses the player's eyes, and runs their tasks.

#include "framework/Singleton.h"

class ManagerBehaviour : public Manager<ManagerBehaviour> {
 public:
  void AddApplicationFocusDelegate(Callback<void(bool focused)> delegate) { focus_ += std::move(delegate); }
  void AddApplicationPauseDelegate(Callback<void(bool paused)> delegate) { pause_ += std::move(delegate); }

 protected:
  void OnFocus(bool focused) override { focus_(focused); }
  void OnPause(bool paused) override { pause_(paused); }

 private:
  Event<bool> focus_, pause_;
};
