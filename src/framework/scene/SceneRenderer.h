#pragma once
// SceneRenderer shows in an image what a camera sees: live for some seconds, then the last picture.
//   SceneRenderer portrait("portrait", camera, image);  portrait.Render(2);

#include "engine/Camera.h"
#include "engine/ui/Image.h"

class SceneRenderer {
 public:
  SceneRenderer(std::string name, Ref<Camera> camera, Ref<RawImage> image);
  ~SceneRenderer() { Dispose(); }
  SceneRenderer(const SceneRenderer&) = delete;
  SceneRenderer& operator=(const SceneRenderer&) = delete;

  void Render(float seconds);  // counted anew by each call
  void Dispose();

 private:
  static Task<> SwitchOff(Ref<Camera> camera, float seconds);

  Ref<Camera> camera_;
  Ref<RawImage> image_;
  std::shared_ptr<Texture> texture_;
  TaskHandle rendering_;
};
