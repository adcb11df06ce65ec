#pragma once
// Ease is the manner of a movement: how it speeds up, slows down or swings on its way.

namespace engine {

enum class Ease {
  Unset,
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InElastic,
  OutElastic,
  InOutElastic,
  InBack,
  OutBack,
  InOutBack,
  InBounce,
  OutBounce,
  InOutBounce,
  Flash,
  InFlash,
  OutFlash,
  InOutFlash
};
// Where a movement stands after a part of its time, both from 0 to 1; some easings overshoot.
float Apply(Ease ease, float part);

}  // namespace engine
