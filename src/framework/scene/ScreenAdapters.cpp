/*
 * Fits nodes to the screen by scaling them for its proportions or by holding back their width.
 */
#include "framework/scene/ScreenAdapters.h"

#include "engine/draw/Screen.h"
#include "framework/helpers/CommonUtils.h"

void iPadAdapter::Awake() {
  if (CommonUtils::IsLE_16_10()) GetNode()->SetLocalScale({scale, scale, 1});
}

void UITransformScaleAdapter::OnEnable() {
  constexpr float kShort = 1.77734375f, kLong = 2.2395833f;
  const float ratio = Screen::Size().y / Screen::Size().x;
  // A ratio of height to width halfway between the two bounds gives a scale halfway between min
  // and max.
  const float scale = Lerp(min, max, (ratio - kShort) / (kLong - kShort));
  GetNode()->SetLocalScale(scale > 0.96f ? 1 : scale);
}

void WidthLimit::Update() {
  constexpr float kWidest = 1024;
  auto size = GetNode()->GetLayout().size;
  // A parent 1200 wide gives 1024 - 1200 = -176; up to 1024 the result is 0.
  size.x = std::min(0.0f, kWidest - GetNode()->Parent()->Size().x);
  if (size != GetNode()->GetLayout().size) GetNode()->SetSizeDelta(size);
}
