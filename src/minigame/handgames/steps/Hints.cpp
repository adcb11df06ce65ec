/*
 * Shows one guide hint at a time below a shared root: a hand, a tap effect or a dragging hand.
 * Each Play call goes through Begin, which hides the old hint, sets up the new one and shows it.
 */
#include "minigame/handgames/steps/Hints.h"

#include "engine/animation/Tween.h"

Hints::Hints(const Node& level)
    : root_(level.Find("GuideHand")),
      effect_(level.Find("GuideHand/vfx_batter")),
      doubleHand_(level.Find("DoubleHand")) {
  if (const auto hand = level.Find("GuideHand/GuideHand")) hand_ = hand->Get<Skeleton>();
  if (hand_) hand_->autoAdvance = true;
  ShowGuideHand(false);
  ShowDoubleHand(false);
}

void Hints::PlayHandAnim(std::string_view animation, Vec2 place, float size) {
  if (!hand_) return;
  Begin(Hand, place, size);
  hand_->Set(animation, true);
}

void Hints::PlayTapTip(Vec2 place, float size) {
  // The hand is checked although only the effect shows, because Begin uses it.
  if (hand_) Begin(Effect, place, size);
}

void Hints::PlayDragTip(Vec2 from, Vec2 to, float size) {
  constexpr double kSecondsOnTheWay = 1, kSecondsAtTheGoal = 0.5;
  if (!hand_) return;
  Begin(Hand, from, size);
  // The hand grips first; then 1 second of moving and 0.5 at the goal repeat until ShowGuideHand
  // kills the tween.
  const float secondsToGrip = hand_->Set("hold", false).end;
  const auto move = [root = root_, from, to](float part) { root->SetLocalPosition(Lerp(from, to, part)); };
  Sequence(root_.get())
      .Append(Tween::Run(root_.get(), kSecondsOnTheWay, move))
      .AppendInterval(kSecondsAtTheGoal)
      .SetDelay(secondsToGrip)
      .SetLoops(-1);
}

void Hints::ShowGuideHand(bool show) {
  // Returns early when nothing changes, so Begin has to hide the hint first to get a fresh start.
  if (!root_ || show == TipShowing()) return;
  Tweens::Kill(root_.get());
  root_->SetActive(show);
  if (show && hand_ && hand_->Current()) hand_->Current()->time = 0;
}

void Hints::ShowDoubleHand(bool show) {
  if (doubleHand_) doubleHand_->SetActive(show);
}

void Hints::Begin(Look look, Vec2 place, float size) {
  ShowGuideHand(false);
  root_->SetLocalPosition(place);
  if (size > 0) root_->SetLocalScale(size);
  hand_->GetNode()->SetActive(look == Hand);
  if (effect_) effect_->SetActive(look == Effect);
  ShowGuideHand(true);
}
