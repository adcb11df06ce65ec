#pragma once
// PhotoGraphBuilder takes a picture of what a camera sees, as large as its target or else the screen.

#include "engine/draw/Camera.h"

class PhotoGraphBuilder {
 public:
  enum ImageFormat { JPG, TGA, PNG };
  PhotoGraphBuilder(Ref<Camera> camera, ImageFormat format) : camera_(camera), format_(format) { ResetImage(); }

  void SetCamera(Ref<Camera> camera);
  void SetImageFormat(ImageFormat format);
  std::pair<int, int> GetTextureSize() const;
  void ResetImage();  // pictures that were handed out stay as they are

  std::shared_ptr<Texture> CamCapture2Texture();  // after an error, which is logged, the picture before
  std::string CamCapture();                       // the content of a file; empty after an error

 private:
  bool Capture();

  Ref<Camera> camera_;
  ImageFormat format_;
  std::shared_ptr<Texture> image_;
};
