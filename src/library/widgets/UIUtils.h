#pragma once
// Small helpers of windows. A missing image is no error: nothing happens then.

#include "engine/ui/Controls.h"

namespace UIUtils {

// An empty name clears the picture; one that can't be loaded leaves it.
void SetImage(Ref<Image> image, std::string_view name);
void SetImage(Ref<Image> image, std::shared_ptr<Sprite> sprite);
void SetAtlasImage(Ref<Image> image, std::string_view atlas, std::string_view name);

}  // namespace UIUtils

// Scales a rectangle evenly so that it fits into this one.
class KeepProportionScaleByRectTransform : public Component {
 public:
  Ref<Node> ControllRect;
  float MinScale = 0, MaxScale = 1;
  FIELDS(KeepProportionScaleByRectTransform, ControllRect, MinScale, MaxScale)

 protected:
  void OnEnable() override { Rescale(); }
  void LateUpdate() override;

 private:
  void Rescale();
  std::uint64_t layoutVersion_ = 0;
};

// A loading bar that stands at zero again whenever it is hidden.
class SliderZero : public Component {
 protected:
  void OnDisable() override;
};
