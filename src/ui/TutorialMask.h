#pragma once
// TutorialMask darkens the screen during a guide's step, but for a bright hole over what the player must touch. Touches
// go through in a circle around that target; all others are caught.

#include "config/tables/StoryTables.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

class TutorialMask : public Graphic, public TouchFilter {
 public:
  // What a guide points at. The tutorial answers; without it there is no target.
  inline static Callback<Ref<Node>(int targetType, const std::string& param)> getTarget;
  // What it lifts above the mask: then no hole is drawn.
  inline static Callback<std::vector<Ref<Node>>(int targetType, const std::string& param)> getTopLayers;

  void SetConfig(const Global::Guide* config, const std::string& targetParam);
  float GetRadius() const { return radius_; }

  void Draw(Painter& painter) override;
  bool Takes(Vec2 local) const override;

 protected:
  void Update() override;

 private:
  void Follow();

  std::shared_ptr<Sprite> corners_;
  const Global::Guide* config_ = nullptr;
  Ref<Node> target_;
  bool hasTopLayers_ = false;
  std::optional<Vec2> center_;  // in this node's plane
  Vec2 size_;                   // of the hole
  float radius_ = 0;            // of the circle that lets touches through
  float shown_ = 1;             // how much larger the hole is drawn: it closes in on its target
  double untilFollow_ = 0;
};
