#pragma once
// Small behaviours of things on the map.

#include "engine/core/Clock.h"
#include "engine/scene/Component.h"

// What stands further up the map lies further back.
class IsometricObject : public Component {
 public:
  static constexpr float TAN_30 = 0.57735f;
  float floorHeight = 0;       // of the ground that it stands on
  float spriteLowerBound = 0;  // how far its feet lie below its origin
  FIELDS(IsometricObject, floorHeight, spriteLowerBound)

  void SetPosition(Vec2 position) {
    const Vec3 place(position, (position.y - spriteLowerBound + floorHeight) * TAN_30);
    if (place != GetNode()->Position()) GetNode()->SetPosition(place);
  }
  void CaculatePosition() { SetPosition(GetNode()->Position()); }
};

// Keeps its depth right, whoever moves it.
class IsometricMoving : public IsometricObject {
 protected:
  void LateUpdate() override { CaculatePosition(); }
};

// Circles on the level around the place where it began, looking outwards.
class CircleMove : public Component {
 public:
  float radius = 5;
  float speed = 1, angle = 0;  // in radians
  FIELDS(CircleMove, radius, speed, angle)

 protected:
  void Start() override { centre_ = GetNode()->Position(); }
  void Update() override {
    constexpr float kDegrees = 57.29578f;
    constexpr double kCircle = 6.283185307179586;
    const auto turn = static_cast<float>(std::fmod(angle + Clock::Time() * speed, kCircle));
    GetNode()->SetPosition(centre_ + Vec3(std::cos(turn), 0, std::sin(turn)) * radius);
    GetNode()->SetLocalRotation(Quat::FromAxis({0, 1, 0}, 90 - turn * kDegrees));
  }

 private:
  Vec3 centre_;
};
