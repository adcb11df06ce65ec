#pragma once
// DecoItemGraphic is one design of a building point in the scene. It grows part by part and goes the same way, by what
// its template's children are called:
//   "1", "2", ...   parts, which come in that order; those of one number together
//   "Whole"         stands for all its DesignParts while it is at rest
//   "Appear_01"     a group of parts that move by the shared clips of that name
//   "vexSmoke_2"    where that effect plays for part 2 of the same parent
//   "Loop..."       lives once all is built
//   "model..."      anywhere below: has an animator of its own with the state "appear"
//   "spine_..."     anywhere below: a figure, with the animations "first_confirm" and "Normal"

#include "decoration/world/DecoGraphic.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/Tween.h"

class DecoItem;

// Parts overlap, and take three times the memory of the whole. So each has its picture only while the design moves.
class DesignPart : public SpriteRenderer {
 public:
  std::string picture;
  FIELDS(DesignPart, picture)
};

class DecoItemGraphic : public DecoGraphic {
 public:
  explicit DecoItemGraphic(DecoItem& item) : item_(item) {}

  void Show(bool playNormalAnim);  // whole, whatever it was doing
  // Both end also when the graphic is unloaded or shown anew meanwhile.
  Task<> Hide(bool playAnim);
  Task<> PlayShowAnimation();
  void PlayAnimation(std::string_view state);  // on all parts that have it
  void PuffSmoke() const;                      // all over it, while something takes its place at once

  void ShowSelectStatus(bool isShow);  // it pulses while the player hesitates
  void MarkGray(bool gray, bool anim);
  DecoItemTouchResult TouchTest(Vec2 screen) const;

 protected:
  std::string TemplatePath() const override;
  void OnLoad() override;
  void OnUnload() override;

 private:
  struct Piece {
    Ref<Animator> animator;
    Ref<Node> effect;  // its marker
  };

  Task<> Play(Task<> sequence);
  Task<> Appear();
  Task<> Remove();
  Task<double> PlayParts(float stepTime, bool isBuilding);
  Task<> PlayFigures();
  double BeginFigures();
  void RestFigures();

  void InitAnimator();
  void AddPieces(const Node& parent, const std::shared_ptr<AnimationClips>& clips);
  void ShowInParts(bool isInParts);
  void SetPartsActive(bool active);
  void SetAlive(bool isAlive);
  void ActiveObj(bool isActive);
  void Paint(Color Graphic::*which, Color color);

  DecoItem& item_;
  std::map<int, std::vector<Piece>> steps_;  // found when it first moves
  std::vector<Ref<Animator>> loops_, models_;
  std::vector<Ref<Skeleton>> figures_;
  TaskHandle sequence_;
  Tween pulse_, graying_;
  float light_ = 1;
};
