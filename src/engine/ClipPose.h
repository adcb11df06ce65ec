#pragma once
// ClipPose puts the nodes below one into the pose that a clip has at a moment.

#include <vector>

#include "engine/Assets.h"
#include "engine/Component.h"

namespace engine {

class ClipPose {
 public:
  void Bind(Node* top, const AnimationClip& clip);  // which must outlive this
  void Show(float time) const;

 private:
  struct Track {
    const AnimationCurve* curve;
    Ref<Node> node;
    Ref<Component> component;  // that has the value, unless it is the node's own
  };
  std::vector<Track> tracks_;
};

}  // namespace engine
