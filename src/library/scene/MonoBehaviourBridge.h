#pragma once
// MonoBehaviourBridge stands in a template for a component that is chosen only when the node is made, and gives way to
// it. All bridges of a node are crossed before any of the new components is shown.

#include "engine/scene/Component.h"

class MonoBehaviourBridge : public Component {
 protected:
  virtual Component* AddTargetComponent() { return nullptr; }

  void Awake() final {
    if (inited_) return;
    auto* node = GetNode();
    node->SetActive(false);
    for (auto* component : std::vector(node->Components())) {
      auto* bridge = dynamic_cast<MonoBehaviourBridge*>(component);
      if (!bridge) continue;
      if (auto* target = bridge->AddTargetComponent()) target->SetEnabled(bridge->Enabled());
      bridge->inited_ = true;
      bridge->Destroy();
    }
    node->SetActive(true);
  }

 private:
  bool inited_ = false;
};
