#pragma once
// CameraManager knows the camera of the world, also while that is switched off, and makes further ones.

#include "engine/draw/Camera.h"

class CameraManager {
 public:
  static Ref<Camera> MainCamera();  // none as long as the scene has none

  static Ref<Camera> CreateCamera(std::string_view name);  // outlives scenes
  static void DestroyCamera(Ref<Camera> camera);
  static void ReRenderAll();  // those that draw pictures
};
