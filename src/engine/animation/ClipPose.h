#pragma once
// ClipPose puts the nodes below one into the pose that a clip has at a moment.

#include <optional>
#include <vector>

#include "engine/io/Assets.h"
#include "engine/scene/Component.h"

namespace engine {

class ClipPose {
 public:
  void Bind(Node* top, const AnimationClip& clip);  // which must outlive this
  // What both move sets out from where the other has it at a moment.
  void BlendFrom(const ClipPose& other, float time);
  void Show(float time, float blended = 1) const;

 private:
  struct Track {
    const AnimationCurve* curve;
    Ref<Node> node;
    Ref<Component> component;  // that has the value, unless it is the node's own
    std::optional<std::array<float, 4>> from = {};
  };
  std::vector<Track> tracks_;
};

}  // namespace engine
