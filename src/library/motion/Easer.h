#pragma once
// Easer is the curve of a motion: which part of the way is done after which part of the time. The curves don't clamp:
// Back and Elastic overshoot, and the Expo ones keep a thousandth of the way to their ends.

#include "engine/core/Callback.h"

enum class EaseType {
  Linear,
  QuadIn,
  QuadOut,
  QuadInOut,
  CubeIn,
  CubeOut,
  CubeInOut,
  BackIn,
  BackOut,
  BackInOut,
  ExpoIn,
  ExpoOut,
  ExpoInOut,
  SineIn,
  SineOut,
  SineInOut,
  ElasticIn,
  ElasticOut,
  ElasticInOut,
  Snap
};

class Easer {
 public:
  Easer(EaseType type = EaseType::Linear) : type_(type) {}  // linear for a number that is no type
  Easer(engine::Callback<float(float)> curve) : curve_(std::move(curve)) {}
  float operator()(float part) const;

 private:
  EaseType type_ = EaseType::Linear;
  engine::Callback<float(float)> curve_;
};
