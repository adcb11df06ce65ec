/*
 * Puts sprites into images, fits one rectangle into another and resets a loading bar. The three
 * image setters end in the one that takes a sprite, which alone checks the image. The scaler works
 * on enabling and again in LateUpdate after the layout version has changed.
 */
#include "library/widgets/UIUtils.h"

#include "app/localisation/LocalizationManager.h"
#include "engine/scene/Engine.h"

void UIUtils::SetImage(Ref<Image> image, std::string_view name) {
  auto sprite = name.empty() ? nullptr : LoadAsset<Sprite>(name);
  // A null sprite passes only when the name was empty.
  if (sprite || name.empty()) SetImage(image, sprite);
}

void UIUtils::SetImage(Ref<Image> image, std::shared_ptr<Sprite> sprite) {
  if (image) image->SetSprite(std::move(sprite));
}

void UIUtils::SetAtlasImage(Ref<Image> image, std::string_view atlas, std::string_view name) {
  SetImage(image, atlas.empty() || name.empty() ? std::string() : std::string(atlas).append("/").append(name));
}

void KeepProportionScaleByRectTransform::LateUpdate() {
  if (std::exchange(layoutVersion_, Engine::LayoutVersion()) != Engine::LayoutVersion()) Rescale();
}

void KeepProportionScaleByRectTransform::Rescale() {
  if (!ControllRect) return;
  const auto room = GetNode()->Size(), size = ControllRect->Size();
  if (size.x <= 0 || size.y <= 0) return;
  // MinScale is applied last and so beats the fit: 300x200 around 600x800 gives min(1, 0.5, 0.25)
  // = 0.25.
  const float scale = std::max(MinScale, std::min({MaxScale, room.x / size.x, room.y / size.y}));
  ControllRect->SetLocalScale({scale, scale, 1});
}

void SliderZero::OnDisable() {
  if (auto bar = Find("Slider"); bar && bar->Get<Slider>()) bar->Get<Slider>()->SetValue(0);
  if (auto info = Find("Slider/progressinfo"); info && info->Get<Text>())
    info->Get<Text>()->SetText(
        LocalizationManager::Instance().GetLocalizedStringWithFormats("&key.UI_loading_progress_text", {"0.0"}));
}
