/*
 * Holds on to the main camera and makes further ones on nodes of GameObjectFactory.
 */
#include "framework/scene/CameraManager.h"

#include "framework/scene/GameObjectFactory.h"

Ref<Camera> CameraManager::MainCamera() {
  static Ref<Camera> main;
  // Looked up again only when the reference is empty, so a camera that is merely inactive stays
  // known.
  if (!main) main = Camera::Main();
  return main;
}

Ref<Camera> CameraManager::CreateCamera(std::string_view name) {
  auto node = GameObjectFactory::Create(true);
  node->SetName(std::string(name));
  return node->Add<Camera>();
}

void CameraManager::DestroyCamera(Ref<Camera> camera) {
  if (camera) GameObjectFactory::Destroy(camera->GetNode());
}

void CameraManager::ReRenderAll() {
  for (auto* camera : Camera::Active()) camera->Render();
}
