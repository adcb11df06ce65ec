#pragma once
// DecoSceneRoot is where the decoration worlds stand, and the camera that shows them behind all windows.

#include "engine/draw/Camera.h"
#include "framework/Singleton.h"

class DecoSceneRoot : public Manager<DecoSceneRoot> {
 public:
  Ref<Node> mRoot;
  Ref<Camera> mSceneCamera;  // its node is switched off while the board covers the map

 protected:
  void InitImmediately() override {
    mRoot = Node::Create("Root", GetNode());
    auto* eye = Node::Create("SceneCamera", GetNode());
    eye->SetActive(false);
    mSceneCamera = eye->Add<Camera>();
  }
};
