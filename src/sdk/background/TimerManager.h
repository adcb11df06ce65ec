#pragma once
// TimerManager calls whoever asks once a frame with the frame's seconds of game time. Who is added stays for good.
//   TimerManager::Instance().AddDelegate({this, &PurchaseManager::Update});

#include "framework/Singleton.h"

class TimerManager : public Manager<TimerManager> {
 public:
  void AddDelegate(Callback<void(float)> delegate) { delegates_ += std::move(delegate); }

 protected:
  void Update() override { delegates_(Clock::Delta()); }

 private:
  Event<float> delegates_;
};
