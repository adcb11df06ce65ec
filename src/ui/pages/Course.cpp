/*
 * Moves a value through a list of legs, each made of a way over time and a duration. Advance adds
 * the frame's time to the running leg and passes what is left over to the next one. Enter past the
 * last leg brings the course to rest.
 */
#include "ui/pages/Course.h"

Leg Leg::Curved(double distance, double seconds, Callback<double(double)> curve) {
  return {.way = [=](double time) { return time < seconds ? distance * curve(time / seconds) : distance; },
          .duration = [=] { return seconds; }};
}

Leg Leg::Eased(double distance, double seconds, Ease ease) {
  return Curved(distance, seconds, [=](double part) { return Apply(ease, static_cast<float>(part)); });
}

Leg Leg::Closing(double distance, double seconds) {
  // Parts 0.25 and then 0.5 leave 0.75 and then 0.375 of the way, so the result depends on the
  // steps taken.
  return Curved(distance, seconds, [left = 1.0](double part) mutable { return 1 - (left *= 1 - part); });
}

Leg Leg::Damped(float distance, float seconds, float speed) {
  constexpr float kNear = 0.001f;
  // Shared, because the duration must see what the way has left.
  auto left = std::make_shared<float>(distance);
  auto way = [=, before = 0.0](double time) mutable {
    *left = -SmoothDamp(-*left, 0, speed, seconds, static_cast<float>(time - std::exchange(before, time)));
    if (std::abs(*left) < kNear) *left = 0;
    return distance - *left;
  };
  return {.way = way, .duration = [=](const Leg& leg) { return *left == 0 ? leg.spent : kEndless; }};
}

void Course::Begin(double from) {
  value_ = from;
  Enter(0, 0);
}

void Course::Begin(double from, Leg only) {
  legs = {std::move(only)};
  Begin(from);
}

double Course::Advance(double seconds) {
  if (Moving()) legs[running_].spent += seconds;
  while (Moving()) {
    auto& leg = legs[running_];
    // With 0.35 seconds spent of 0.3, the next leg starts 0.05 in.
    const double duration = leg.duration(leg), over = leg.spent - duration;
    value_ = leg.from + leg.way(std::min(leg.spent, duration));
    if (over < 0) break;
    leg.finishCallback();
    if (Moving()) Enter(running_ + 1, over);
  }
  return value_;
}

void Course::Enter(std::size_t index, double spent) {
  running_ = index;
  if (!Moving()) return;
  legs[index].from = value_;
  legs[index].spent = spent;
  legs[index].startCallback();
}
