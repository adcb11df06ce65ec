/*
 * Plays clips by sampling their curves onto nodes. Play looks a clip up, binds its curves to nodes
 * and components as tracks and shows the starting pose. From then on Advance moves time_, ShowPose
 * writes the sampled values and TellMarks reports the marks that were passed. In a loop time_
 * keeps growing: ShowPose wraps it, while TellMarks needs it whole to count rounds.
 */
#include "engine/Animator.h"

#include <algorithm>
#include <cmath>

#include "engine/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

namespace engine {

// Needs at least one key, sorted by time. A key counts as passed at its exact time, so the
// division below is by more than zero. With keys at 1 and 3 seconds, time 1.5 gives 0.25, which
// the later key's ease then shapes.
std::array<float, 4> AnimationCurve::At(float time) const {
  const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
  if (next == keys.begin()) return keys.front().values;
  const auto& from = *std::prev(next);
  // Active is on or off, so it holds the earlier key's value instead of blending.
  if (next == keys.end() || value == Active) return from.values;
  const float part = Apply(next->ease, (time - from.time) / (next->time - from.time));
  std::array<float, 4> between;
  for (std::size_t i = 0; i < between.size(); ++i) between[i] = Lerp(from.values[i], next->values[i], part);
  return between;
}

void Animator::Play(std::string_view state, float from) {
  const auto* clip = clips ? clips->Find(state) : nullptr;
  if (!clip) {
    Log::Warning("{0} has no state {1}", GetNode()->Name(), state);
    return;
  }
  // Holds the library, because clip_ and the tracks point into it even after clips is set to
  // another.
  playing_ = clips;
  clip_ = clip;
  time_ = from * clip->length;
  // Marks before the start are passed over; one exactly at it is still told.
  nextMark_ = static_cast<std::size_t>(std::ranges::lower_bound(clip->marks, time_, {}, &AnimationClip::Mark::time) -
                                       clip->marks.begin());
  tracks_.clear();
  for (auto& curve : clip->curves) {
    const auto node = Find(curve.path);
    if (!node) {
      Log::Warning("{0} has no node {1} for its state {2}", GetNode()->Name(), curve.path, state);
      continue;
    }
    Track track{&curve, node, nullptr};
    if (curve.value == AnimationCurve::Alpha) track.component = node->GetOrAdd<CanvasGroup>();
    else if (curve.value == AnimationCurve::Tint) track.component = node->Get<Graphic>();
    else if (curve.value == AnimationCurve::Fill) track.component = node->Get<Image>();
    tracks_.push_back(track);
  }
  ShowPose();
  Animators::Play(this, this);
}

float Animator::Length(std::string_view name) const {
  const auto* clip = clips ? clips->Find(name) : nullptr;
  return clip ? clip->length : 1;
}

const std::string& Animator::Current() const {
  static const std::string none;
  return clip_ ? clip_->name : none;
}

// Goes past 1 in a loop: 5 seconds into a 2 second clip is 2.5.
float Animator::Progress() const { return clip_ && clip_->length > 0 ? time_ / clip_->length : 1; }

void Animator::Advance(float seconds) {
  if (!clip_) return;
  time_ += seconds;
  if (!clip_->loop) time_ = std::min(time_, clip_->length);
  // The pose comes first, so that listeners to marks find the nodes already moved.
  ShowPose();
  TellMarks(time_);
}

void Animator::OnEnable() {
  if (clips && !clips->clips.empty()) Play(clips->clips.front().name);
}

bool Animator::Animate(double delta, double unscaledDelta) {
  Advance(static_cast<float>(unscaled ? unscaledDelta : delta) * speed);
  return clip_->loop ? clip_->length > 0 : time_ < clip_->length;
}

void Animator::ShowPose() const {
  const float time = clip_->loop && clip_->length > 0 ? std::fmod(time_, clip_->length) : time_;
  for (auto& [curve, held, component] : tracks_) {
    auto* node = held.get();
    if (!node) continue;
    const auto value = curve->At(time);
    // The casts below rely on Play having picked the component by the same curve value.
    switch (curve->value) {
      case AnimationCurve::Position:
        if (node->HasRect()) node->SetAnchoredPosition({value[0], value[1]});
        else node->SetLocalPosition({value[0], value[1], value[2]});
        break;
      case AnimationCurve::Size: node->SetSizeDelta({value[0], value[1]}); break;
      case AnimationCurve::Scale: node->SetLocalScale({value[0], value[1], value[2]}); break;
      case AnimationCurve::Rotation: node->SetLocalRotation(Quat::FromEuler({value[0], value[1], value[2]})); break;
      case AnimationCurve::Active: node->SetActive(value[0] != 0); break;
      case AnimationCurve::Alpha:
        if (component) static_cast<CanvasGroup*>(component.get())->alpha = value[0];
        break;
      case AnimationCurve::Tint:
        if (component) static_cast<Graphic*>(component.get())->color = {value[0], value[1], value[2], value[3]};
        break;
      case AnimationCurve::Fill:
        if (component) static_cast<Image*>(component.get())->amount = value[0];
        break;
    }
  }
}

void Animator::TellMarks(float until) {
  // A listener may begin another state or destroy this animator.
  const Ref<Animator> alive = this;
  // This copy keeps clip and its marks valid when a listener's Play replaces playing_.
  const auto playing = playing_;
  const auto* clip = clip_;
  while (alive && clip_ == clip && !clip->marks.empty()) {
    // With 3 marks, nextMark_ 4 is the second mark of round 1, due one length after its own time.
    const auto loop = nextMark_ / clip->marks.size();
    if (loop > 0 && !clip->loop) return;
    const auto& mark = clip->marks[nextMark_ % clip->marks.size()];
    if (mark.time + static_cast<float>(loop) * clip->length > until) return;
    // Counted before the call, so a listener that calls Advance does not set off the same mark
    // again.
    ++nextMark_;
    onEvent(mark.name);
  }
}

}  // namespace engine
