#pragma once
// Course takes a number through legs until it comes to rest: a wheel's angle, a reel's row, the place of a page.
//   glide.Begin(now, Leg::Eased(target - now, 0.3f, Ease::Linear));
//   if (glide.Moving()) Show(glide.Advance(Clock::Delta()));
// Each leg begins exactly when and where the one before has ended, however long the frames are.

#include "engine/animation/Ease.h"

struct Leg {
  Callback<double(double seconds)> way;   // covered since it began; asked once in each step
  Callback<double(const Leg&)> duration;  // asked in each step, so that it can wait for news
  Callback<void()> startCallback, finishCallback;
  double from = 0, spent = 0;  // where it began, and the seconds since then

  static constexpr double kEndless = 1e9;
  // The curve takes the part of the time to the part of the way. Without any time, the whole way is done at once.
  static Leg Curved(double distance, double seconds, Callback<double(double)> curve);
  static Leg Eased(double distance, double seconds, Ease ease);
  // Each step covers as much of the remaining way as has passed of the time.
  static Leg Closing(double distance, double seconds);
  // Settles without swinging, from a speed, in about that time.
  static Leg Damped(float distance, float seconds, float speed);
};

class Course {
 public:
  std::vector<Leg> legs;

  void Begin(double from);
  void Begin(double from, Leg only);
  double Advance(double seconds);  // gives the number
  void Stop() { running_ = kNone; }
  bool Moving() const { return running_ < legs.size(); }

 private:
  static constexpr std::size_t kNone = -1;
  void Enter(std::size_t index, double spent);

  std::size_t running_ = kNone;
  double value_ = 0;
};
