#pragma once
// Fingers are the touches that belong to a hand game: those that began beside its buttons and windows, in the order in
// which they came down. A finger still counts in the frame in which it lifts.

#include "engine/scene/Input.h"

class Fingers {
 public:
  void Update();  // once a frame

  const std::vector<Touch>& Touches() const { return touches_; }
  const Touch* First() const { return touches_.empty() ? nullptr : &touches_.front(); }
  bool TouchEnd() const { return touches_.empty(); }

  // In pixels. A screen counts as no wider than a tablet's, so that a wide window asks for no longer strokes.
  static float ReachableWidth();

 private:
  std::vector<Touch> touches_;
};
