/*
 * Turns a clip and a moment into values on nodes. Bind resolves the curves to nodes and components
 * once, so that Show needs no search by path. BlendFrom then stores starting values in those
 * tracks, and Show mixes them with the curve's own. Bind clears the tracks, so it has to come
 * before BlendFrom.
 */
#include "engine/animation/ClipPose.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

namespace engine {

namespace {

std::array<float, 4> Between(const std::array<float, 4>& from, const std::array<float, 4>& to, float part) {
  std::array<float, 4> between;
  for (std::size_t i = 0; i < between.size(); ++i) between[i] = Lerp(from[i], to[i], part);
  return between;
}

}  // namespace

std::array<float, 4> AnimationCurve::At(float time) const {
  // Finds the first key later than the time; the one before it is where the movement sets out.
  // Keys must be sorted and not empty. With 0 at second 0 and 80 at second 1, Linear, the time
  // 0.25 gives 20.
  const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
  if (next == keys.begin()) return keys.front().values;
  const auto& from = *std::prev(next);
  // Past the last key its values hold. Active is on or off, so it keeps the earlier key's value
  // until the next is reached.
  if (next == keys.end() || value == Active) return from.values;
  const float part = Apply(next->ease, (time - from.time) / (next->time - from.time));
  return Between(from.values, next->values, part);
}

void ClipPose::Bind(Node* top, const AnimationClip& clip) {
  tracks_.clear();
  for (auto& curve : clip.curves) {
    const auto node = top->Find(curve.path);
    if (!node) {
      Log::Warning("{0} has no node {1} for its state {2}", top->Name(), curve.path, clip.name);
      continue;
    }
    Track track{&curve, node, nullptr};
    // Alpha adds the CanvasGroup it needs. Tint and Fill stay without a component if the node has
    // none, and Show then skips them.
    if (curve.value == AnimationCurve::Alpha)
      track.component = node->GetOrAdd<CanvasGroup>();
    else if (curve.value == AnimationCurve::Tint)
      track.component = node->Get<Graphic>();
    else if (curve.value == AnimationCurve::Fill)
      track.component = node->Get<Image>();
    tracks_.push_back(track);
  }
}

void ClipPose::BlendFrom(const ClipPose& other, float time) {
  // The other pose is sampled once, so the blend sets out from fixed values.
  for (auto& track : tracks_)
    for (auto& before : other.tracks_)
      if (before.node == track.node && before.curve->value == track.curve->value &&
          track.curve->value != AnimationCurve::Active)
        track.from = before.curve->At(time);
}

void ClipPose::Show(float time, float blended) const {
  for (auto& [curve, held, component, from] : tracks_) {
    auto* node = held.get();
    if (!node) continue;
    const auto value = from && blended < 1 ? Between(*from, curve->At(time), blended) : curve->At(time);
    switch (curve->value) {
      case AnimationCurve::Position:
        if (node->HasRect())
          node->SetAnchoredPosition({value[0], value[1]});
        else
          node->SetLocalPosition({value[0], value[1], value[2]});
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

}  // namespace engine
