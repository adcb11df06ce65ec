/*
 * Moves the shared scene camera over one map, either on a timed flight or by the player's fingers
 * and wheel. FocusPosition stores start, goal and a signal, and Update lets Fly carry it on until
 * EndFocus completes the signal; fingers are ignored meanwhile. Pan, Pinch and the wheel meet in
 * Carry, and a flick runs on in Glide. The last shot asked for stays in to_, before bounding, so a
 * changed window can be fitted to it again. Sizes are half heights in world units, and a scale is
 * such a size divided by OriginCameraSize.
 */
#include "decoration/world/PinchMapComponent.h"

#include "decoration/DecoManager.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/DecorationHooks.h"
#include "decoration/world/DecoSceneRoot.h"
#include "engine/draw/Screen.h"
#include "ui/UIRoot.h"

namespace {

constexpr float kGlideLeft = 0.0005f;  // the part of a flick's speed that a second leaves
constexpr float kSlowestGlide = 1;     // world units a second
constexpr float kSpeedMemory = 0.04f;  // seconds over which a finger's speed is taken
constexpr float kDragPixels = 10;
constexpr float kWheelZoom = 1.12f;  // a turn
constexpr float kWidestView = 22;    // world units; an area and a half

Camera& Eye() { return *DecoSceneRoot::Instance().mSceneCamera; }

// A configured value of zero or less counts as missing. OriginCameraSize is divided by in many
// places and relies on this.
float Number(std::string_view key, float fallback) {
  const float value = DecorationConfigManager::Instance().GetGlobalConfigNumber(key, fallback);
  return value > 0 ? value : fallback;
}

// A view that is wider than the map has the map in its middle.
float Bound(float middle, float half, float low, float high) {
  // For a map from 0 to 20 and a half view of 4, a middle of 1 becomes 4; with a half view of 12
  // it is 10. The inner max keeps the upper bound from falling below the lower by rounding, which
  // std::clamp doesn't allow.
  return high - low < 2 * half ? (low + high) / 2 : std::clamp(middle, low + half, std::max(low + half, high - half));
}

// Judged at the middle of the screen, where the wheel zooms: the first thing hit there must belong
// to the world's own signs, or a window covers the map.
bool IsBehindWindow() {
  const auto hits = Input::HitAll(Screen::Size() / 2);
  return !hits.empty() && !hits.front()->IsBelow(UIRoot::Instance().WorldUI());
}

bool IsUp(const Touch& touch) { return touch.phase == Touch::Ended || touch.phase == Touch::Canceled; }

}  // namespace

Vec2 PinchMapComponent::CameraPosition() const { return Eye().GetNode()->Position(); }
float PinchMapComponent::CurrentCameraScale() const { return Eye().halfHeight / OriginCameraSize; }

// The half height at which kWidestView fills the width: an aspect of 2 gives 5.5. The clamp keeps
// it from passing OriginCameraSize, so the result is at most 1.
float PinchMapComponent::UsualScale() const {
  const float fitting = kWidestView / 2 / Eye().Aspect();
  return std::clamp(fitting, MinCameraSize, OriginCameraSize) / OriginCameraSize;
}

// Runs from -1 at MinCameraSize over 0 at OriginCameraSize to 1 at MaxCameraSize. The two sides
// have their own ranges, and a side without a range gives 0 instead of a division by zero.
float PinchMapComponent::GetRelativeCameraScale() const {
  const float beyond = Eye().halfHeight - OriginCameraSize;
  const float range = beyond >= 0 ? MaxCameraSize - OriginCameraSize : OriginCameraSize - MinCameraSize;
  return range > 0 ? beyond / range : 0;
}

Vec2 PinchMapComponent::BoundaryPosition(Vec2 position, float scale) const {
  const float size = scale * OriginCameraSize;
  return {Bound(position.x, size * Eye().Aspect(), limits_.Min().x, limits_.Max().x),
          Bound(position.y, size, limits_.Min().y, limits_.Max().y)};
}

Signal PinchMapComponent::FocusPosition(Vec2 position, float scale, float seconds) {
  const Signal arrival;
  // The old signal is taken out here but completed last, so code that waits for it finds the new
  // move fully set up.
  const auto replaced = std::exchange(arrival_, arrival);
  from_ = {CameraPosition(), CurrentCameraScale()};
  to_ = {position, scale};
  focusTime_ = seconds;
  elapsed_ = 0;
  // Without updates nobody would fly the camera, so it goes to the goal at once and the signal is
  // complete on return.
  if (!Running()) {
    Show({BoundaryPosition(position, scale), scale});
    EndFocus();
  }
  if (replaced) replaced->Complete();
  return arrival;
}

// Swaps the scales: after a move from 1 to 0.5 the first call leads back to 1, and a second one,
// made after arrival, to 0.5 again.
Signal PinchMapComponent::FocusDefaultCameraSize() { return FocusPosition(to_.position, from_.scale, 1); }

// Works within the call and ends a flight under way, whose signal completes.
void PinchMapComponent::FocusTargetPosition(Vec2 position, float scale, bool checkBoundary) {
  from_ = {CameraPosition(), CurrentCameraScale()};
  to_ = {position, scale};
  Show(checkBoundary ? Bounded(to_) : to_);
  EndFocus();
}

void PinchMapComponent::Reset() {
  // The configured number is in hundredths of a unit: 500 gives a half height of 5. Show
  // multiplies by OriginCameraSize again, so the division here cancels out.
  from_ = to_ = {{}, Number("WolrdSceneCameraSize", 500) / 100 / OriginCameraSize};
  Show(to_);
  EndFocus();
}

void PinchMapComponent::Awake() {
  if (auto low = Find("MinPosition"), high = Find("MaxPosition"); low && high)
    limits_ = Rect::Between(low->Position(), high->Position());
  OriginCameraSize = Number("deco_OriginCameraSize", Screen::kHeight / Screen::kUnits / 2);
  // The min here and the max below keep Min, Origin and Max in order whatever is configured;
  // std::clamp in UsualScale and Carry needs that.
  MinCameraSize = std::min(Number("deco_MinCameraSize", OriginCameraSize), OriginCameraSize);
  MaxCameraSize = std::max(Number("deco_MaxCameraSize", OriginCameraSize), OriginCameraSize);
  aspect_ = Eye().Aspect();
  // Comes last because it reads the sizes set above.
  usualScale_ = UsualScale();
}

void PinchMapComponent::Update() {
  if (DecoManager::Instance().IsParked()) return;
  if (aspect_ != Eye().Aspect()) FollowWindow();
  if (!arrival_ && DecoManager::Instance().CanMoveMap()) return FollowFingers();
  // Fingers that were down before a flight or a pause are forgotten. They must come down anew to
  // move the map, so it doesn't jump when control returns.
  fingers_.clear();
  speed_ = {};
  if (arrival_) Fly();
}

void PinchMapComponent::Show(const Shot& shot) {
  Eye().halfHeight = shot.scale * OriginCameraSize;
  if (shot.position != CameraPosition()) Eye().GetNode()->SetPosition(shot.position);
}

void PinchMapComponent::ShowBounded(const Shot& shot) {
  to_ = shot;
  Show(Bounded(shot));
}

PinchMapComponent::Shot PinchMapComponent::Bounded(Shot shot) const {
  // The scale comes first, since the bounds of the position depend on it. With limits 40 wide, an
  // aspect of 2 and an OriginCameraSize of 5, the scale is at most 2.
  if (limits_.width > 0) shot.scale = std::min(shot.scale, limits_.width / 2 / Eye().Aspect() / OriginCameraSize);
  return {BoundaryPosition(shot.position, shot.scale), shot.scale};
}

// What the player looked at stays in view, also when a wide window has shown it far from its middle.
void PinchMapComponent::FollowWindow() {
  aspect_ = Eye().Aspect();
  // Keeps the player's zoom relative to the usual scale: 0.6 where 0.5 was usual is 1.2, and
  // becomes 0.48 when the new window makes 0.4 usual. A flight isn't changed here, because Fly
  // bounds its goal anew at every step.
  const float zoom = CurrentCameraScale() / std::exchange(usualScale_, UsualScale());
  if (!arrival_) ShowBounded({to_.position, zoom * usualScale_});
}

void PinchMapComponent::EndFocus() {
  speed_ = {};
  // Emptied before it is completed, so a new move started by whoever waited isn't wiped out.
  const auto arrival = std::exchange(arrival_, std::nullopt);
  if (arrival) arrival->Complete();
}

void PinchMapComponent::Fly() {
  elapsed_ += Clock::Delta();
  // Eases in and out: a quarter of the time covers about 0.16 of the way, half the time half of
  // it. A flight of 0 seconds goes straight to 1 without dividing.
  const float time = elapsed_ < focusTime_ ? elapsed_ / focusTime_ : 1, part = time * time * (3 - 2 * time);
  const auto goal = Bounded(to_);
  Show({Lerp(from_.position, goal.position, part), Lerp(from_.scale, goal.scale, part)});
  if (time == 1) EndFocus();
}

// A finger that came down on the map keeps hold of it, also when it passes over a button.
void PinchMapComponent::FollowFingers() {
  std::vector<Touch> holding;
  for (auto& touch : Input::Touches()) {
    if (touch.phase == Touch::Began && !Input::IsOverUI(touch.position)) fingers_.push_back(touch.finger);
    if (std::ranges::count(fingers_, touch.finger)) holding.push_back(touch);
    // Removed only after it was added to holding, so Pan still sees the release.
    if (IsUp(touch)) std::erase(fingers_, touch.finger);
  }
  if (holding.size() == 1)
    Pan(holding[0]);
  else if (holding.size() == 2)
    Pinch(holding[0], holding[1]);
  else
    Glide();
  if (const float turns = Input::Wheel(); turns != 0 && !IsBehindWindow())
    Carry(Screen::Size() / 2, Screen::Size() / 2, std::pow(kWheelZoom, turns));
}

void PinchMapComponent::Pan(const Touch& touch) {
  if (touch.phase == Touch::Began) {
    dragStart_ = touch.position;
    speed_ = {};
    return;
  }
  const Vec2 before = CameraPosition();
  Carry(touch.position - touch.delta, touch.position, 1);
  const float seconds = Clock::Delta();
  // The speed is that of the camera and not of the finger, so pushing against the edge builds up
  // no glide. A frame of 0.02 seconds counts for half, one of 0.04 or more replaces the old speed.
  // The release is left out, as it would dilute the flick.
  if (seconds > 0 && !IsUp(touch))
    speed_ = Lerp(speed_, (CameraPosition() - before) / seconds, std::min(1.0f, seconds / kSpeedMemory));
  if (IsUp(touch) && (touch.position - dragStart_).Length() >= kDragPixels) DecorationHooks::Instance().onCameraMoved();
}

void PinchMapComponent::Pinch(const Touch& first, const Touch& second) {
  speed_ = {};
  // A finger that has just landed has no earlier position to compare with.
  if (first.phase == Touch::Began || second.phase == Touch::Began) return;
  const Vec2 firstBefore = first.position - first.delta, secondBefore = second.position - second.delta;
  const float apart = (first.position - second.position).Length(), before = (firstBefore - secondBefore).Length();
  // Fingers that go from 100 to 200 pixels apart give a zoom of 2, which halves the view; their
  // midpoint is carried along.
  if (apart > 0 && before > 0)
    Carry((firstBefore + secondBefore) / 2, (first.position + second.position) / 2, apart / before);
}

// What lay under one point of the screen comes to lie under the other, enlarged by the zoom.
void PinchMapComponent::Carry(Vec2 fromScreen, Vec2 toScreen, float zoom) {
  // Must be read before the size changes, while toScreen is read after it; the difference is the
  // way the camera has to go.
  const Vec2 held = Eye().ToWorld(fromScreen);
  // Skipped for a plain drag, so a size that a focus has set outside the player's range isn't
  // corrected until they zoom.
  if (zoom != 1) Eye().halfHeight = std::clamp(Eye().halfHeight / zoom, MinCameraSize, MaxCameraSize);
  ShowBounded({CameraPosition() + held - Vec2(Eye().ToWorld(toScreen)), CurrentCameraScale()});
}

void PinchMapComponent::Glide() {
  if (speed_.Length() < kSlowestGlide) {
    speed_ = {};
    return;
  }
  // The power makes the slowing independent of the frame rate: 0.1 seconds leave about 47 percent
  // of the speed, in one step or in several.
  speed_ = speed_ * std::pow(kGlideLeft, Clock::Delta());
  ShowBounded({CameraPosition() + speed_ * Clock::Delta(), CurrentCameraScale()});
}
