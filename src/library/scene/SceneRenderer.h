#pragma once
// What a camera sees, as a picture.
//   SceneRenderer portrait("portrait", camera, image);  portrait.Render(2);

#include "engine/draw/Camera.h"
#include "engine/ui/Image.h"

// SceneRenderer shows it in an image: live for some seconds, then the last picture.
class SceneRenderer {
 public:
  SceneRenderer(std::string name, Ref<Camera> camera, Ref<RawImage> image);
  ~SceneRenderer() { Dispose(); }
  SceneRenderer(const SceneRenderer&) = delete;
  SceneRenderer& operator=(const SceneRenderer&) = delete;

  void Render(float seconds);  // counted anew by each call
  void Dispose();

 protected:
  void Start(Task<> task);  // in place of the one before

  Ref<Camera> camera_;
  Ref<RawImage> image_;

 private:
  std::shared_ptr<Texture> texture_;
  TaskHandle rendering_;
};

// SceneRenderer2 shows a single picture, taken after some seconds. Until then there is nothing to see.
class SceneRenderer2 : public SceneRenderer {
 public:
  using SceneRenderer::SceneRenderer;
  void Render(float seconds);
};

// PhotoGrapher makes JPEG files of what a camera draws into its target.
class PhotoGrapher {
 public:
  explicit PhotoGrapher(Ref<Camera> camera) : camera_(camera) {}
  std::string CamCapture() const;  // the file's content; empty without a target

 private:
  Ref<Camera> camera_;
};
