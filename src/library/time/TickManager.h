#pragma once
// TickManager calls whoever asks, every frame and once for each second of game time.
//   TickManager::Instance().AddSecond({this, &Countdown::OnSecond});

#include "framework/Singleton.h"

class TickManager : public Manager<TickManager> {
 public:
  using Tick = Callback<void(float seconds)>;

  void AddTick(Tick tick) { ticks_ += std::move(tick); }
  void RemoveTick(const Tick& tick) { ticks_ -= tick; }
  void AddSecond(Tick tick) { seconds_ += std::move(tick); }  // told 1
  void RemoveSecond(const Tick& tick) { seconds_ -= tick; }

 protected:
  void Update() override {
    ticks_(Clock::Delta());
    timeDelta_ += Clock::Delta();
    if (timeDelta_ < 1) return;
    // After a long frame the other seconds follow one a frame.
    timeDelta_ -= 1;
    seconds_(1);
  }

 private:
  Event<float> ticks_, seconds_;
  float timeDelta_ = 0;
};
