#pragma once
// PinchMapComponent moves the camera over the map: the ground stays under the fingers that pan and zoom it, glides on
// after a flick, and never shows what lies beyond the children "MinPosition" and "MaxPosition". While the game moves
// the camera, fingers don't. A size is half the height that the camera shows, in world units; a scale is a size as a
// part of OriginCameraSize.

#include "engine/scene/Input.h"

class PinchMapComponent : public Component {
 public:
  float MinCameraSize = 0, OriginCameraSize = 0, MaxCameraSize = 0;

  Vec2 CameraPosition() const;
  float CurrentCameraScale() const;
  float UsualScale() const;              // 1; less in a wide window, which would show more fog than village
  float GetRelativeCameraScale() const;  // -1 when nearest, 0 at the origin size, 1 when farthest
  Vec2 BoundaryPosition(Vec2 position, float scale) const;  // the nearest that the camera may take

  // The signal comes on arrival, and also when the move is replaced or reset.
  Signal FocusPosition(Vec2 position, float scale, float seconds);
  Signal FocusDefaultCameraSize();                                                  // to the scale before the last move
  void FocusTargetPosition(Vec2 position, float scale, bool checkBoundary = true);  // at once
  void UpdateTargetPosition(Vec2 position) { to_.position = position; }
  bool IsFocusing() const { return arrival_.has_value(); }
  void Reset();

 protected:
  void Awake() override;
  void Update() override;
  void OnDisable() override { EndFocus(); }

 private:
  struct Shot {
    Vec2 position;
    float scale = 1;
  };
  void Show(const Shot& shot);
  void ShowBounded(const Shot& shot);
  Shot Bounded(Shot shot) const;  // shows nothing beyond the map's sides
  void FollowWindow();
  void EndFocus();
  void Fly();
  void FollowFingers();
  void Pan(const Touch& touch);
  void Pinch(const Touch& first, const Touch& second);
  void Carry(Vec2 fromScreen, Vec2 toScreen, float zoom);
  void Glide();

  Rect limits_;
  float aspect_ = 1, usualScale_ = 1;  // for the window's shape as it was last seen
  Shot from_;                          // where the last move began
  Shot to_;  // what the game or the player wants to see, also where the map's sides don't allow all of it
  float focusTime_ = 0, elapsed_ = 0;
  std::optional<Signal> arrival_;
  std::vector<int> fingers_;  // those that came down on the map
  Vec2 dragStart_;
  Vec2 speed_;  // of the camera, in world units a second
};
