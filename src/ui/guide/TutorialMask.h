#pragma once
// TutorialMask darkens the screen during a guide's step, but for a bright hole over what the player must touch. Touches
// go through in a circle around that target; all others are caught.

#include "config/tables/StoryTables.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

class TutorialMask : public Graphic, public TouchFilter {
 public:
  void SetConfig(const Global::Guide* config, const std::string& targetParam);
  float GetRadius() const { return radius_; }
  Rect Bright() const { return hole_; }   // around the target and where the hand goes, in this node's plane
  Rect PlaceOf(const Node* other) const;  // where a node of the screen or of the world is seen in this plane

  void Draw(Painter& painter) override;
  bool Takes(Vec2 local) const override;

 protected:
  void LateUpdate() override;

 private:
  void Follow();

  std::shared_ptr<Sprite> rim_;
  const Global::Guide* config_ = nullptr;
  Ref<Node> target_;
  std::vector<Ref<Node>> moveTo_;
  bool isLifted_ = false;  // the target stands above the darkness and needs no hole
  Vec2 center_;
  Rect hole_;
  float radius_ = 0;  // of the circle that lets touches through
  float shown_ = 1;   // how much larger the hole is drawn: it closes in on its target
};
