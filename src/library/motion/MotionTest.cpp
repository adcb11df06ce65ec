/*
 * Checks the curves at single points, the repeating values at a chosen time, and movements frame
 * by frame. The tests push time on with Engine::Step, so the frames of a movement can be counted.
 */
#include <gtest/gtest.h>

#include "engine/scene/Engine.h"
#include "library/motion/AutoMotion.h"

namespace {

TEST(Motion, Curves) {
  struct {
    EaseType type;
    float time, way;
  } cases[] = {
      {EaseType::QuadInOut, 0.5f, 0.5f},
      {EaseType::QuadInOut, 0.75f, 0.875f},
      {EaseType::BackIn, 0.5f, -0.0877f},
      {EaseType::ExpoIn, 0, 0.000977f},
      {EaseType::ExpoOut, 0, 0},
      {EaseType::ExpoInOut, 1, 0.99951f},
      {EaseType::ElasticOut, 0, 0},
      {EaseType::ElasticOut, 1, 1.00049f},
      {EaseType::Snap, 0.999f, 0},
      {EaseType::Snap, 1, 1},
      {static_cast<EaseType>(20), 0.3f, 0.3f},
      {static_cast<EaseType>(-1), 0.3f, 0.3f},
  };
  for (auto& [type, time, way] : cases) EXPECT_NEAR(Easer(type)(time), way, 1e-4) << static_cast<int>(type);
}

TEST(Motion, ValuesRepeatWithTheGamesTime) {
  Clock::SetUtcMs(0);
  const double now = Clock::Time();
  // Lands on a multiple of four plus three, wherever the clock stood: from 5 it steps 6, to 11. A
  // period of 2 is then half through a round, and a period of 4 is at three quarters, the lowest
  // point of Wave.
  Engine::Step(std::ceil(now / 4) * 4 + 3 - now);  // three seconds into a round of four
  EXPECT_NEAR(AutoMotion::Loop(2, 0, 10), 5, 1e-3);
  EXPECT_NEAR(AutoMotion::Loop(2, 0, 10, 0.25f), 7.5f, 1e-3);
  EXPECT_NEAR(AutoMotion::Wave(4, 0, 10), 0, 1e-3);
  const auto half = AutoMotion::Loop(2, Quat(), Quat::FromAxis({0, 0, 1}, 90));
  EXPECT_NEAR(half.Euler().z, 45, 0.1);
}

TEST(Motion, AMovementEndsExactlyOneFrameAfterItsCurve) {
  auto* node = Node::Create();
  Engine::Step(0.25);
  auto task = Tasks::Start(nullptr, AutoMotion::MoveTo(node, {8, 0}, 1, EaseType::ExpoOut));
  // Starting the task already uses up the 0.25 of the step before, so three more complete the
  // second. ExpoOut ends at 1 - 1/1024, which leaves the node near 7.992 until the next frame sets
  // 8.
  for (int i = 0; i < 3; ++i) Engine::Step(0.25);
  EXPECT_NEAR(node->LocalPosition().x, 8, 0.01);
  EXPECT_NE(node->LocalPosition().x, 8);
  Engine::Step(0.25);
  EXPECT_EQ(node->LocalPosition().x, 8);
  EXPECT_FALSE(task.Running());
  // With zero seconds the node jumps away and is back before Start returns.
  Tasks::Start(nullptr, AutoMotion::MoveFrom(node, {1, 0}, 0));
  EXPECT_EQ(node->LocalPosition().x, 8);
  Tasks::Start(nullptr, AutoMotion::Shake(node, {1, 1, 0}, 0.5f));
  EXPECT_NE(node->LocalPosition().x, 8);
  Engine::Step(0.25);
  Engine::Step(0.25);
  EXPECT_EQ(node->LocalPosition().x, 8);
  Engine::Shutdown();
}

}  // namespace
