/*
 * Moves a figure along recorded points, with a pause and an animation for each segment.
 * PathMapConfigManager reads the table on first use and hands out single paths; Awake takes one
 * and sets the figure on its first point. Update then waits, if the segment asks for it, and
 * advances one point a frame, going from the last segment back to the first.
 */
#include "decoration/map/PathMoveLogic.h"

#include "assets/ResourcesManager.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/core/Json.h"

std::shared_ptr<const RT_PathInfo> PathMapConfigManager::GetPathInfo(std::string_view pathId) {
  if (!pathMap_) {
    // An empty table is set first, so a missing file is not looked for again until InitConfig
    // drops the table.
    SetPaths({});
    if (const auto file = ResourcesManager::Instance().LoadResource<TextAsset>("Configs/Decoration/PathMap", false))
      Guarded("PathMap", [&] { ReadJson(file->text, *pathMap_); });
  }
  const auto found = std::ranges::find(pathMap_->_pathInfos, pathId, &RT_PathInfo::_pathId);
  // The pointer shares ownership of the whole table while pointing at one entry, so a path
  // outlives the table's replacement.
  return found != pathMap_->_pathInfos.end() ? std::shared_ptr<const RT_PathInfo>(pathMap_, &*found) : nullptr;
}

void PathMoveLogic::Awake() {
  auto path = PathMapConfigManager::Instance().GetPathInfo(_pathId);
  if (!path || path->_segmentLists.empty()) return;
  // Update indexes the points without a check, so one empty segment rules out the whole path.
  if (std::ranges::any_of(path->_segmentLists, [](auto& segment) { return segment._points.empty(); })) return;
  path_ = std::move(path);
  anchor_ = ParentPosition();
  auto& first = Segment()._points.front();
  GetNode()->SetPosition({first._x, first._y, first._z});
  PlayAnimation(Segment()._defaultAnimName);
  SetRotate(Segment()._rotateAngle);
}

void PathMoveLogic::Update() {
  if (!path_) return;
  if (IsWaitTime()) return PlayAnimation(Segment()._defaultAnimName);
  if (point_ == 0) {
    PlayAnimation(Segment()._playAnimName);
    SetRotate(Segment()._rotateAngle);
  }
  auto& target = Segment()._points[point_++];
  // With 2 segments of 3 points, the third point resets `point_` to 0 and moves on to segment 1;
  // after that one comes segment 0.
  if (point_ == Segment()._points.size()) {
    point_ = 0;
    segment_ = (segment_ + 1) % path_->_segmentLists.size();
  }
  // Adds how far the parent has moved since Awake: a point at (3,2) becomes (103,2) once the
  // parent has shifted by 100 in x. The depth stays as it is.
  GetNode()->SetPosition({Vec2{target._x, target._y} + (ParentPosition() - anchor_), GetNode()->Position().z});
  GetNode()->SetLocalRotation(Quat::FromEuler({0, 0, Segment()._autoRotation ? target._angle : 0}));
}

// Waits only before a segment's first point. With 0.5 seconds and frames of 0.2, it holds for two
// frames and goes on the third; a wait of 0 holds for none.
bool PathMoveLogic::IsWaitTime() {
  if (point_ > 0) return false;
  waited_ += Clock::Delta();
  if (waited_ < Segment()._waitTime) return true;
  waited_ = 0;
  return false;
}

// Runs in every waiting frame, so an animation that is already playing is left alone instead of
// being restarted. An empty name changes nothing.
void PathMoveLogic::PlayAnimation(const std::string& name) {
  if (name.empty()) return;
  if (const auto figure = GetNode()->GetBelow<Skeleton>();
      figure && (!figure->Current() || figure->Current()->name != name))
    figure->Set(name, true);
  if (const auto animator = GetNode()->GetBelow<Animator>(); animator && animator->Current() != name)
    animator->Play(name);
}

// Turns the children, because Update sets the node's own rotation at each point.
void PathMoveLogic::SetRotate(const RT_Point& degrees) {
  for (auto* child : GetNode()->Children())
    child->SetLocalRotation(Quat::FromEuler({degrees._x, degrees._y, degrees._z}));
}
