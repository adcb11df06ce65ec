#include "library/scene/SceneRenderer.h"

#include "engine/draw/Pictures.h"
#include "framework/scene/RenderTextures.h"
#include "framework/time/CoroutineManager.h"

// --- SceneRenderer ---

SceneRenderer::SceneRenderer(std::string name, Ref<Camera> camera, Ref<RawImage> image)
    : camera_(camera), image_(image) {
  const auto size = image->GetNode()->Size();
  texture_ =
      RenderTextureFactory::Instance().Create(std::move(name), static_cast<int>(size.x), static_cast<int>(size.y));
  image->texture = camera->target = texture_;
}

namespace {
Task<> SwitchOff(Ref<Camera> camera, float seconds) {
  co_await Seconds(seconds);
  if (camera) camera->SetEnabled(false);
}
}  // namespace

void SceneRenderer::Render(float seconds) {
  camera_->Render();
  Start(SwitchOff(camera_, seconds));
}

void SceneRenderer::Dispose() {
  // Without its target the camera would go on drawing over the screen.
  if (rendering_.Running() && camera_) camera_->SetEnabled(false);
  rendering_.Stop();
  if (camera_) camera_->target = nullptr;
  if (image_) image_->texture = nullptr;
  if (auto* factory = RenderTextureFactory::Find()) factory->Destroy(std::exchange(texture_, nullptr));
}

void SceneRenderer::Start(Task<> task) {
  camera_->SetEnabled(true);
  rendering_.Stop();
  rendering_ = CoroutineManager::Instance().StartCoroutine(std::move(task));
}

// --- SceneRenderer2 ---

namespace {
Task<> TakePicture(Ref<Camera> camera, Ref<RawImage> image, float seconds) {
  co_await Seconds(seconds);
  camera->Render();
  camera->SetEnabled(false);
  image->SetColor({});
}
}  // namespace

void SceneRenderer2::Render(float seconds) {
  image_->SetColor({0, 0, 0, 0});
  Start(TakePicture(camera_, image_, seconds));
}

// --- PhotoGrapher ---

std::string PhotoGrapher::CamCapture() const {
  if (!camera_ || !camera_->target) return {};
  camera_->Render();
  return Pictures::EncodeJpeg(*camera_->target, 75);
}
