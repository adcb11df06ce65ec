/*
 * Plays clips over a tree of nodes whose first state it has recorded. Awake records the nodes, Set
 * restores them and binds the new clip, and Advance moves the entry's time, shows the pose and
 * then tells marks and loop ends. Handlers of these events may start something else or destroy the
 * figure, so Set and SetEmpty count run_ up, and Advance compares it after telling.
 */
#include "engine/animation/Skeleton.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

namespace engine {

void Skeleton::Awake() {
  Remember(GetNode());
  // Passes a copy, since SetSkin assigns to skin and a view would point into that same string.
  if (!skin.empty()) SetSkin(std::string(skin));
}

void Skeleton::OnEnable() {
  // Animators drops a component that isn't running, so what was playing has to enlist again.
  if (entry_)
    Animators::Play(this, this);
  else if (!animation.empty())
    Set(animation, loop);
}

// The figure's own place belongs to whoever put it there.
void Skeleton::Remember(Node* node) {
  const auto group = node->Get<CanvasGroup>();
  Made made{.node = node,
            .position = node->LocalPosition(),
            .scale = node->LocalScale(),
            .rotation = node->LocalRotation(),
            .layout = node->GetLayout(),
            .active = node->Active(),
            .alpha = group ? group->alpha : 1,
            .colors = {}};
  for (auto* component : node->Components())
    if (component->Type().graphic) made.colors.emplace_back(component, static_cast<Graphic*>(component)->color);
  made_.push_back(std::move(made));
  for (auto* child : node->Children()) Remember(child);
}

void Skeleton::ResetSlots() {
  const auto mixed = mixed_.find(skin);
  for (auto& made : made_) {
    if (!made.node) continue;
    for (auto& [graphic, color] : made.colors)
      if (graphic) static_cast<Graphic*>(graphic.get())->color = color;
    if (made.node.get() == GetNode()) continue;
    if (const auto group = made.node->Get<CanvasGroup>()) group->alpha = made.alpha;
    const auto part = made.node->Get<SkinPart>();
    if (!part)
      made.node->SetActive(made.active);
    else if (mixed == mixed_.end())
      made.node->SetActive(part->skin == skin);
    else
      made.node->SetActive(std::ranges::find(mixed->second, part->skin) != mixed->second.end());
  }
}

void Skeleton::ResetPose() {
  ResetSlots();
  for (auto& made : made_) {
    if (!made.node || made.node.get() == GetNode()) continue;
    if (made.node->HasRect())
      made.node->SetLayout(made.layout);
    else
      made.node->SetLocalPosition(made.position);
    made.node->SetLocalScale(made.scale);
    made.node->SetLocalRotation(made.rotation);
  }
}

float Skeleton::Length(std::string_view name) const {
  const auto* clip = clips ? clips->Find(name) : nullptr;
  return clip ? clip->length : 0;
}

Skeleton::Entry& Skeleton::Set(std::string_view name, bool loops) {
  ++run_;
  clip_ = clips ? clips->Find(name) : nullptr;
  // Holds the library, so that clip_ stays valid even if clips is replaced while it plays.
  playing_ = clips;
  if (!clip_) Log::Warning("{0} has no animation {1}", GetNode()->Name(), name);
  // A missing clip gets an end of 0, which makes Advance report its loop end on the first step
  // forward.
  entry_ = Entry{.name = std::string(name), .loop = loops, .end = clip_ ? clip_->length : 0};
  // Comes before Bind and ShowPose, so that whatever the new clip leaves alone loses the values of
  // the last one.
  ResetPose();
  if (clip_) {
    pose_.Bind(GetNode(), *clip_);
    ShowPose();
  }
  Animators::Play(this, this);
  return *entry_;
}

void Skeleton::SetEmpty() {
  ++run_;
  entry_ = std::nullopt;
  clip_ = nullptr;
  ResetPose();
}

void Skeleton::ShowPose() {
  const float length = entry_->end - entry_->start;
  // A loop wraps: with a length of 1, time 1.75 shows 0.75. Without a loop the last pose stays.
  const double time =
      entry_->loop && length > 0 ? std::fmod(entry_->time, length) : std::min<double>(entry_->time, length);
  pose_.Show(entry_->start + static_cast<float>(time));
}

bool Skeleton::Animate(double delta, double) {
  if (autoAdvance && speed != 0) Advance(static_cast<float>(delta) * speed);
  // An entry past its end stays enlisted, as its time goes on; after SetEmpty there is none and
  // the skeleton rests.
  return entry_.has_value();
}

void Skeleton::Advance(float seconds) {
  if (!entry_) return;
  const double from = entry_->time, until = from + seconds * entry_->speed;
  entry_->time = until;
  if (clip_) ShowPose();
  const float length = entry_->end - entry_->start;
  if (length <= 0) {
    if (from == 0 && until > 0) onLoopEnd(*entry_);
    return;
  }

  // Tells, loop by loop, what has been passed. Whoever hears of it may begin something else.
  const int run = run_;
  const Ref<Skeleton> alive = this;
  // With a length of 1 and a step from 0.25 to 1.75, round 0 tells the marks after 0.25 and the
  // loop's end, and round 1 those up to 1.75. Without a loop, a step that sets out past the end
  // starts at round 1 or later and tells nothing more.
  for (int round = static_cast<int>(from / length); round == 0 || entry_->loop; ++round) {
    const double begin = round * static_cast<double>(length), end = begin + length;
    for (std::size_t i = 0; clip_ && i < clip_->marks.size(); ++i) {
      const double at = begin + clip_->marks[i].time - entry_->start;
      // A mark at the loop's beginning isn't later than from when time sets out right there, so it
      // has a test of its own. A step of 0 tells nothing.
      const bool passed = at <= until && (at > from || (at == begin && from <= begin && until > from));
      if (at < begin || at > end || !passed) continue;
      // Copied, since a handler that calls Set may let go of the clip that holds the name.
      const auto name = clip_->marks[i].name;
      onEvent(name);
      if (!alive || run != run_) return;
    }
    if (until < end) return;
    if (from < end) onLoopEnd(*entry_);
    if (!alive || run != run_) return;
  }
}

bool Skeleton::HasSkin(std::string_view name) const {
  return mixed_.contains(name) || std::ranges::any_of(made_, [&](const Made& made) {
           const auto part = made.node ? made.node->Get<SkinPart>() : nullptr;
           return part && part->skin == name;
         });
}

void Skeleton::SetSkin(std::string_view name) {
  if (!HasSkin(name)) Log::Warning("{0} has no skin {1}", GetNode()->Name(), name);
  skin = name;
  // The reset also undoes the colours and fading of the clip, so its pose is shown again
  // afterwards.
  ResetSlots();
  if (entry_ && clip_) ShowPose();
}

void Skeleton::SetSkin(std::string name, std::vector<std::string> parts) {
  mixed_[name] = std::move(parts);
  SetSkin(name);
}

Rect Skeleton::Bounds() const {
  // Starts inside out: if no graphic has a size, low stays above high and the result is Rect().
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  const auto toFigure = GetNode()->World().Inverse();
  for (auto* graphic : GetNode()->AllBelow<Graphic>(false)) {
    const auto bounds = graphic->Bounds();
    if (bounds.width <= 0 || bounds.height <= 0) continue;
    // Measured in the figure's own space, where its own scale doesn't count, so FitInto can be
    // called again with the same result.
    const auto place = toFigure * graphic->GetNode()->World();
    for (Vec2 corner : {bounds.Min(), bounds.Max(), Vec2(bounds.x, bounds.y + bounds.height),
                        Vec2(bounds.x + bounds.width, bounds.y)}) {
      const Vec2 at = place.Point(corner);
      low = {std::min(low.x, at.x), std::min(low.y, at.y)};
      high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
  }
  return low.x > high.x ? Rect() : Rect::Between(low, high);
}

void Skeleton::FitInto(Vec2 size) {
  const auto bounds = Bounds();
  if (bounds.width > 0 && bounds.height > 0)
    GetNode()->SetLocalScale(std::min(size.x / bounds.width, size.y / bounds.height));
}

}  // namespace engine
