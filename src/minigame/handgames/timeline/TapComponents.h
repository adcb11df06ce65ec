#pragma once
// The components that the templates of time-line levels carry.
//   <Node name="Root"><MouseDown interval="0.1"/>
//     <OperateTarget name="Wick" TimeLineId="7"><PolygonCollider points="-1 -1, 1 -1, 1 1, -1 1"/></OperateTarget>

#include "minigame/handgames/Fingers.h"

// What can be tapped, within the PolygonCollider beside it. It vanishes and starts its time line.
class OperateTarget : public Component {
 public:
  int TimeLineId = -1;  // below 0 it does nothing
  FIELDS(OperateTarget, TimeLineId)

  void ExecuteTask();
};

// Taps the frontmost target of its level under a finger that is down, while no time line runs.
class MouseDown : public Component {
 public:
  float interval = 1;  // seconds between two taps
  FIELDS(MouseDown, interval)

 private:
  void Update() override;

  Fingers fingers_;
  float totalTime_ = 0;  // since the last tap
};

// Lets the camera beside it show the same width on every screen.
class ASMRCamera : public Component {
  void Awake() override { LateUpdate(); }
  void LateUpdate() override;
};
