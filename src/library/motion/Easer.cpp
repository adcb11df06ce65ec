/*
 * Computes the easing curves from one formula for each family, its In form. Out is that form
 * turned round, and InOut joins a halved In to a halved Out in the middle.
 */
#include "library/motion/Easer.h"

#include <cmath>
#include <numbers>

namespace {

constexpr float kPi = std::numbers::pi_v<float>;

// What the three forms of a curve are made from.
float In(EaseType type, float t) {
  switch (type) {
    case EaseType::QuadIn: return t * t;
    case EaseType::CubeIn: return t * t * t;
    case EaseType::BackIn: return t * t * (2.70158f * t - 1.70158f);
    case EaseType::ExpoIn: return std::exp2(10 * (t - 1));
    case EaseType::SineIn: return 1 - std::cos(t * kPi / 2);
    case EaseType::ElasticIn: return -std::exp2(10 * (t - 1)) * std::sin((0.925f - t) * 2 * kPi / 0.3f);
    default: return t;
  }
}
float Out(EaseType type, float t) { return 1 - In(type, 1 - t); }

}  // namespace

float Easer::operator()(float t) const {
  // A curve given by the caller goes before the type.
  if (curve_) return curve_(t);
  if (type_ == EaseType::Snap) return t < 1 ? 0.f : 1.f;
  if (type_ <= EaseType::Linear || type_ > EaseType::Snap) return t;
  // Relies on the order of EaseType: after Linear come threes of In, Out and InOut. BackOut is 8,
  // so index is 7, the family starts at 7 / 3 * 3 + 1 = 7, BackIn, and the remainder 1 picks Out.
  const int index = static_cast<int>(type_) - 1;
  const auto in = static_cast<EaseType>(index / 3 * 3 + 1);
  if (index % 3 == 0) return In(in, t);
  if (index % 3 == 1) return Out(in, t);
  return t <= 0.5f ? In(in, 2 * t) / 2 : Out(in, 2 * t - 1) / 2 + 0.5f;
}
