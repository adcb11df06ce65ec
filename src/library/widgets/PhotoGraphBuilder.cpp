/*
 * Draws what a camera sees into a texture and hands that out as it is or encoded. SetCamera comes
 * before the first capture, since it also makes the image through ResetImage.
 */
#include "library/widgets/PhotoGraphBuilder.h"

#include "engine/draw/Pictures.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Engine.h"

void PhotoGraphBuilder::SetCamera(Ref<Camera> camera) {
  camera_ = camera;
  ResetImage();
}

void PhotoGraphBuilder::SetImageFormat(ImageFormat format) {
  format_ = format;
  ResetImage();
}

std::pair<int, int> PhotoGraphBuilder::GetTextureSize() const {
  if (camera_ && camera_->target) return {camera_->target->width, camera_->target->height};
  return {static_cast<int>(Screen::Size().x), static_cast<int>(Screen::Size().y)};
}

void PhotoGraphBuilder::ResetImage() {
  image_ = std::make_shared<Texture>();
  std::tie(image_->width, image_->height) = GetTextureSize();
  image_->pixels.resize(static_cast<std::size_t>(image_->width * image_->height));
  Log::Note("{0}.ResetImage width = {1}, height = {2}", "PhotoGraphBuilder", image_->width, image_->height);
}

std::shared_ptr<Texture> PhotoGraphBuilder::CamCapture2Texture() {
  Capture();
  // The texture is shared: a later capture of the same size draws over it, while ResetImage makes
  // a new one.
  return image_;
}

std::string PhotoGraphBuilder::CamCapture() {
  if (!Capture()) return {};
  switch (format_) {
    case JPG: return Pictures::EncodeJpeg(*image_, 75);
    case TGA: return Pictures::EncodeTga(*image_);
    case PNG: return Pictures::EncodePng(*image_);
  }
  return {};
}

bool PhotoGraphBuilder::Capture() {
  bool taken = false;
  // The flag is set last, so it stays false if the drawing breaks off.
  Guarded("PhotoGraphBuilder", [&] {
    auto* node = camera_->GetNode();
    const auto [width, height] = GetTextureSize();
    Log::Note("Camera Capture: width = {0}, height = {1},  image size ({2}, {3})", width, height, image_->width,
              image_->height);
    // The camera's target or the screen may have changed its size since the image was made.
    if (width != image_->width || height != image_->height) ResetImage();
    const bool wasActive = node->Active();
    // A camera that is switched off is switched on just for this drawing.
    node->SetActive(true);
    Renderer::DrawInto(*image_, *camera_);
    node->SetActive(wasActive);
    taken = true;
  });
  return taken;
}
