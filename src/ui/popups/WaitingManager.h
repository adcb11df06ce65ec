#pragma once
// The waiting spinner keeps the player from tapping while the game waits for something outside.
//   WaitingManager::Instance().OpenWindow(30, 0.5, {this, &Login::OnTimeout});
//   WaitingManager::Instance().CloseWindow();

#include "framework/Singleton.h"
#include "ui/UIWindow.h"

class WaitingManager : public Manager<WaitingManager> {
 public:
  // Takes touches at once, is seen after the delay, and ends by itself after the time-out. The last opener's callback
  // counts.
  void OpenWindow(float timeOut, float delayTime, Callback<void()> onTimeout = {});
  void CloseWindow();
};

// Opened with the time-out and the delay, both in seconds.
class WaitingController : public UIWindow {
 public:
  Callback<void()> FinishAction;

 private:
  Part<Node> shade_{this, "Shade"}, spinner_{this, "Image"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void Update() override;
  Task<> ShowCircle(float delay);

  float tick_ = 0, timeOut_ = 0;
};
