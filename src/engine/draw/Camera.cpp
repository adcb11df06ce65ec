/*
 * Keeps the list of enabled cameras and converts between world and picture. ToScreen and ToWorld
 * both use the matrix of ToPixels, whose y runs downwards, and turn y over themselves.
 */
#include "engine/draw/Camera.h"

#include <algorithm>

#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"

namespace engine {

namespace {
std::vector<Camera*> shown;
}  // namespace

std::vector<Camera*> Camera::Active() {
  auto sorted = shown;
  // Being stable, the sort leaves cameras of equal depth in the order in which they were enabled.
  std::ranges::stable_sort(sorted, {}, &Camera::depth);
  return sorted;
}

Ref<Camera> Camera::Main() {
  for (auto* camera : Active())
    if (!camera->target) return camera;
  return nullptr;
}

void Camera::OnEnable() { shown.push_back(this); }
void Camera::OnDisable() { std::erase(shown, this); }

Vec2 Camera::PictureSize() const {
  return target ? Vec2(static_cast<float>(target->width), static_cast<float>(target->height)) : Screen::Size();
}

float Camera::Aspect() const {
  const auto picture = PictureSize();
  return picture.y > 0 ? picture.x / picture.y : 1;
}

Matrix Camera::ToPixels(Vec2 picture) const {
  // The node's scale plays no part in what the camera sees.
  const auto toCamera = Matrix::Of(GetNode()->Position(), GetNode()->WorldRotation(), {1, 1, 1}).Inverse();
  // Pixels per world unit: a picture 1365 high with a halfHeight of 6.825 gives 100.
  const float scale = halfHeight > 0 ? picture.y / 2 / halfHeight : 0;
  return Matrix{{scale, 0, 0}, {0, -scale, 0}, {0, 0, 1}, {picture.x / 2, picture.y / 2}} * toCamera;
}

Vec2 Camera::ToScreen(const Vec3& world) const {
  const auto picture = PictureSize();
  const auto pixel = ToPixels(picture).Point(world);
  return {pixel.x, picture.y - pixel.y};
}

Vec3 Camera::ToWorld(Vec2 screen) const {
  const auto picture = PictureSize();
  auto toWorld = ToPixels(picture).Inverse();
  const auto near = toWorld.Point({screen.x, picture.y - screen.y});
  if (toWorld.forward.z == 0) return near;
  // Slides along the viewing direction to z = 0: from z = -10 with forward.z = 1 it moves 10
  // forward. A view parallel to that plane never meets it and has returned above.
  return near - toWorld.forward * (near.z / toWorld.forward.z);
}

void Camera::Render() {
  if (target) Renderer::DrawInto(*target, *this);
}

}  // namespace engine
