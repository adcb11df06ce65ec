#pragma once
// Hints are the hands that show what a step wants. They are the level's children "GuideHand" and "DoubleHand", and do
// nothing in a level that lacks them. Places are those of the level.

#include "engine/animation/Skeleton.h"

class Hints {
 public:
  Hints() = default;
  explicit Hints(const Node& level);  // hides them

  // A size of 0 leaves the hint as large as it is.
  void PlayHandAnim(std::string_view animation, Vec2 place, float size);  // round and round
  void PlayTapTip(Vec2 place, float size);                                // the effect "vfx_batter", without the hand
  void PlayDragTip(Vec2 from, Vec2 to, float size);
  void ShowGuideHand(bool show);  // again, from the start of its animation
  void ShowDoubleHand(bool show);
  bool TipShowing() const { return root_ && root_->Active(); }

 private:
  enum Look { Hand, Effect };
  void Begin(Look look, Vec2 place, float size);

  Ref<Node> root_, effect_, doubleHand_;
  Ref<Skeleton> hand_;
};
