/*
 * Plays one clip at a time on a node. Play binds the pose and registers with Animators; each
 * Animate call then moves the time, shows the pose and reports the marks that were passed. In a
 * loop the time runs on past the clip's length, and ClipTime folds it back for the pose, while
 * marks are reckoned on the unfolded time.
 */
#include "engine/animation/Animator.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"

namespace engine {

void Animator::Play(std::string_view state, float from) {
  const auto* clip = clips ? clips->Find(state) : nullptr;
  if (!clip) {
    Log::Warning("{0} has no state {1}", GetNode()->Name(), state);
    return;
  }
  playing_ = clips;
  clip_ = clip;
  fadeSeconds_ = 0;
  time_ = from * clip->length;
  // Marks must be sorted by time. Those before the start are skipped; one exactly at it is still
  // told.
  nextMark_ = static_cast<std::size_t>(std::ranges::lower_bound(clip->marks, time_, {}, &AnimationClip::Mark::time) -
                                       clip->marks.begin());
  pose_.Bind(GetNode(), *clip);
  ShowPose();
  Animators::Play(this, this);
}

// Fades over a part of the new clip's length: 0.25 of a 2 second clip takes 0.5 seconds. With
// nothing playing or an unknown state it is a plain Play.
void Animator::CrossFade(std::string_view state, float part) {
  if (!clip_ || !Has(state)) return Play(state);
  const auto library = playing_;  // of the pose before
  const auto before = pose_;
  // Has to be read before Play replaces the clip and the time.
  const float time = ClipTime();
  Play(state);
  pose_.BlendFrom(before, time);
  fadeSeconds_ = std::min(part, 1.0f) * clip_->length;
  ShowPose();
}

float Animator::Length(std::string_view name) const {
  const auto* clip = clips ? clips->Find(name) : nullptr;
  return clip ? clip->length : 1;
}

const std::string& Animator::Current() const {
  static const std::string none;
  return clip_ ? clip_->name : none;
}

float Animator::Progress() const { return clip_ && clip_->length > 0 ? static_cast<float>(time_ / clip_->length) : 1; }

float Animator::ClipTime() const {
  return static_cast<float>(clip_->loop && clip_->length > 0 ? std::fmod(time_, clip_->length) : time_);
}

void Animator::ShowPose() const {
  pose_.Show(ClipTime(), time_ < fadeSeconds_ ? static_cast<float>(time_ / fadeSeconds_) : 1);
}

void Animator::Advance(float seconds) {
  if (!clip_) return;
  time_ += seconds;
  // Stopping exactly at the length lets Animate see that the clip has ended.
  if (!clip_->loop) time_ = std::min<double>(time_, clip_->length);
  ShowPose();
  TellMarks(time_);
}

void Animator::OnEnable() {
  if (clips && !clips->clips.empty()) Play(clips->clips.front().name);
}

// Tells whether there is more to play; a loop without length has nothing more.
bool Animator::Animate(double delta, double unscaledDelta) {
  Advance(static_cast<float>(unscaled ? unscaledDelta : delta) * speed);
  return clip_->loop ? clip_->length > 0 : time_ < clip_->length;
}

void Animator::TellMarks(double until) {
  // A listener may begin another state or destroy this animator.
  const Ref<Animator> alive = this;
  const auto playing = playing_;
  const auto* clip = clip_;
  while (alive && clip_ == clip && !clip->marks.empty()) {
    // The mark counter runs on through the rounds: with 3 marks, number 7 is the second mark of
    // round 2, due two lengths after its own time.
    const auto loop = nextMark_ / clip->marks.size();
    if (loop > 0 && !clip->loop) return;
    const auto& mark = clip->marks[nextMark_ % clip->marks.size()];
    if (mark.time + static_cast<double>(loop) * clip->length > until) return;
    ++nextMark_;
    onEvent(mark.name);
  }
}

}  // namespace engine
