/*
 * Ties a camera to an image through one texture, taken from the factory at the image's size.
 * Render switches the camera on, draws at once and leaves a coroutine to switch it off; Dispose
 * unties both and returns the texture.
 */
#include "framework/scene/SceneRenderer.h"

#include "framework/CoroutineManager.h"
#include "framework/scene/RenderTextures.h"

SceneRenderer::SceneRenderer(std::string name, Ref<Camera> camera, Ref<RawImage> image)
    : camera_(camera), image_(image) {
  const auto size = image->GetNode()->Size();
  texture_ =
      RenderTextureFactory::Instance().Create(std::move(name), static_cast<int>(size.x), static_cast<int>(size.y));
  image->texture = camera->target = texture_;
}

void SceneRenderer::Render(float seconds) {
  camera_->SetEnabled(true);
  camera_->Render();
  // Otherwise the switch-off of an earlier call would cut this one short.
  rendering_.Stop();
  rendering_ = CoroutineManager::Instance().StartCoroutine(SwitchOff(camera_, seconds));
}

Task<> SceneRenderer::SwitchOff(Ref<Camera> camera, float seconds) {
  co_await Seconds(seconds);
  if (camera) camera->SetEnabled(false);
}

void SceneRenderer::Dispose() {
  if (camera_) camera_->target = nullptr;
  if (image_) image_->texture = nullptr;
  // The factory may be gone by now. A second Dispose passes null, which Destroy ignores.
  if (auto* factory = RenderTextureFactory::Find()) factory->Destroy(std::exchange(texture_, nullptr));
}
