#pragma once
// Timer counts towards an interval by the time that its owner gives it.
//   if (timer.Update(Clock::Delta())) Ring();

#include "engine/core/Callback.h"

class Timer {
 public:
  explicit Timer(float interval) : interval_(interval) {}

  // True when the interval is over.
  bool Update(float seconds) {
    current_ += seconds;
    if (!IsOver()) return false;
    current_ = interval_;
    return true;
  }
  bool IsOver() const { return current_ >= interval_; }
  float Normalize() const { return interval_ <= 0 ? 1 : current_ / interval_; }
  void Reset() { current_ = 0; }
  void SetInterval(float interval) { interval_ = interval; }
  void SetCurrent(float current) { current_ = current; }

  float Current() const { return current_; }
  float Interval() const { return interval_; }
  float Remain() const { return interval_ - current_; }

 private:
  float current_ = 0, interval_;
};

// AdvancedTimer also tells of each cycle on the way, one for each update at most, and rests when it is over.
class AdvancedTimer : public Timer {
 public:
  AdvancedTimer(float interval, float cycle) : Timer(interval), cycle_(cycle) {}

  engine::Callback<void(AdvancedTimer&)> onCycle, onEnd;
  void Pause() { pause_ = true; }
  void Start() { pause_ = false; }

  bool Update(float seconds) {
    if (pause_) return false;
    const bool over = Timer::Update(seconds);
    inCycle_ += seconds;
    if (inCycle_ >= cycle_) {
      onCycle(*this);
      inCycle_ -= cycle_;
    }
    if (!over) return false;
    onEnd(*this);
    return pause_ = true;
  }

 private:
  float cycle_, inCycle_ = 0;
  bool pause_ = false;
};
