#pragma once
// Tool is what a step lays into the player's hand. It remembers how the template had it, and finds back there.

#include "config/tables/MiniGameTables.h"
#include "decoration/map/PolygonCollider.h"
#include "engine/ui/Graphic.h"

class Tool {
 public:
  explicit Tool(Node& node);

  Node& GetNode() const { return *node_; }
  Ref<PolygonCollider> Collider() const { return grip_->Get<PolygonCollider>(); }
  Vec3 Grip() const { return grip_->Position(); }  // of its child "collision", or its own place

  void Show();  // in front of everything else
  void MoveGripTo(Vec2 world);
  // Goes back to its own layers and, where the step names a point, hangs itself there.
  void Attach(const Node& level, const MiniGame::AsmrStepNewCfg& step);
  void Detach();  // and hides
  void Raise() { SetLayers(kRaised); }
  void GoBack();

 private:
  static constexpr int kRaised = 100;
  void SetLayers(int above);

  Ref<Node> node_, grip_, home_;
  Vec3 position_;
  Quat rotation_;
  std::vector<std::pair<Ref<Graphic>, int>> orders_;
};
