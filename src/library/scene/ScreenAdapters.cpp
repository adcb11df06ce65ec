#include "library/scene/ScreenAdapters.h"

#include "engine/draw/Screen.h"
#include "framework/helpers/CommonUtils.h"

void iPadAdapter::Awake() {
  if (CommonUtils::IsLE_16_10()) GetNode()->SetLocalScale({scale, scale, 1});
}

void UITransformScaleAdapter::OnEnable() {
  constexpr float kShort = 1.77734375f, kLong = 2.2395833f;
  const float ratio = Screen::Size().y / Screen::Size().x;
  const float scale = Lerp(min, max, (ratio - kShort) / (kLong - kShort));
  GetNode()->SetLocalScale(scale > 0.96f ? 1 : scale);
}
