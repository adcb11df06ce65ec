#include <gtest/gtest.h>

#include "engine/draw/Screen.h"
#include "engine/scene/Engine.h"
#include "framework/time/CoroutineManager.h"
#include "library/scene/GameObjectWrapper.h"
#include "library/scene/ScreenAdapters.h"
#include "library/scene/TransformFly.h"
#include "library/scene/TransformUtil.h"

namespace {

struct FlyTest : testing::Test {
  FlyTest() {
    coroutines.Init();
    coroutines.ToGlobal();
  }
  ~FlyTest() override {
    coroutines.Release();
    Engine::Shutdown();
  }
  CoroutineManager coroutines;
};

TEST_F(FlyTest, CoinsArriveOneAfterTheOther) {
  auto* chest = Node::Create("Coin");
  auto* effects = Node::Create("Effects");
  auto* bar = Node::Create("Bar");
  bar->SetPosition({4, 0});
  std::vector<std::pair<int, double>> arrived;
  const double start = Clock::Time();
  const float total = TransformFly::FlyToTargetTransform(
      {}, bar, chest, nullptr, effects, {}, [&](int coin) { arrived.emplace_back(coin, Clock::Time() - start); });
  EXPECT_NEAR(total, 0.8, 1e-5);
  ASSERT_EQ(effects->Children().size(), 3u);
  Ref<Node> lost = effects->Children()[1];
  Engine::Step(0.01);
  bar->SetPosition({9, 0});
  for (int i = 0; i < 30; ++i) Engine::Step(0.01);
  lost->Destroy();
  Ref<Node> last = effects->Children().back();
  EXPECT_GT(last->Position().x, 1);
  float furthest = 0;
  for (int i = 0; i < 60; ++i) {
    Engine::Step(0.01);
    if (last) furthest = last->Position().x;
  }
  EXPECT_GT(furthest, 8) << "it follows the bar";
  ASSERT_EQ(arrived.size(), 2u) << "the destroyed one says nothing";
  EXPECT_EQ(arrived[0].first, 0);
  EXPECT_NEAR(arrived[0].second, 0.5, 0.03);
  EXPECT_EQ(arrived[1].first, 2);
  EXPECT_NEAR(arrived[1].second, 0.7, 0.03);
  EXPECT_TRUE(effects->Children().empty());
}

TEST_F(FlyTest, WhatWaitsForAFlightGoesOnWithoutPictureOrTarget) {
  int arrived = 0;
  TransformFly::FlyToTargetTransform({}, nullptr, nullptr, nullptr, nullptr, {}, [&] { ++arrived; });
  for (int i = 0; i < 80; ++i) Engine::Step(0.01);
  EXPECT_EQ(arrived, 3);
}

TEST_F(FlyTest, TheWayBendsToItsSide) {
  using enum TransformFly::ControlType;
  const auto left = TransformFly::getControlType(Left, {}, {4, 0}),
             right = TransformFly::getControlType(Right, {}, {4, 0});
  EXPECT_NEAR(left.x, 1.5528, 1e-3);
  EXPECT_NEAR(left.y, -0.8944, 1e-3);
  EXPECT_NEAR(right.x, 2.4472, 1e-3);
  EXPECT_NEAR(right.y, 0.8944, 1e-3);
  EXPECT_EQ(TransformFly::getControlType(Left, {}, {}), Vec2());
  EXPECT_EQ(FlyUnit::bezier(1.5f, {}, {1, 1}, {2, 0}), Vec2(2, 0));
}

TEST_F(FlyTest, AWrapperScalesAndTurnsItsNodeInTheWorld) {
  auto* parent = Node::Create();
  auto* node = Node::Create("Child", parent);
  const GameObjectWrapper wrapper(node);
  parent->SetLocalScale({2, 4, 1});
  wrapper.SetScale({2, 2, 2}, GameObjectWrapper::World);
  wrapper.SetScale({1, -1, 1}, GameObjectWrapper::Local);
  EXPECT_EQ(node->LocalScale(), Vec3(1, 0.5f, 2));

  parent->SetLocalScale(1);
  parent->SetLocalRotation(Quat::FromAxis({0, 1, 0}, 30));
  wrapper.SetRotationH({3, 7, 0});
  EXPECT_NEAR(TransformUtil::GetAngleH(node->WorldRotation()), 90, 1e-3);
  wrapper.SetAngleH(45);
  EXPECT_NEAR(TransformUtil::GetAngleH(node->WorldRotation()), 45, 1e-3);
}

TEST_F(FlyTest, NodesTurnAndScaleAsAsked) {
  const auto east = *TransformUtil::ToRotationH({3, 7, 0});
  EXPECT_NEAR((east * Vec3(0, 0, 1)).x, 1, 1e-5);
  EXPECT_NEAR(TransformUtil::GetAngleH(east), 90, 1e-3);
  EXPECT_FALSE(TransformUtil::ToRotationH({0, 7, 0}));

  const auto size = Screen::Size();
  auto* node = Node::Create();
  node->SetActive(false);
  auto* adapter = node->Add<UITransformScaleAdapter>();
  adapter->min = 0.8f;
  for (auto [height, scale] : {std::pair(1920.f, 0.8002f), {2400.f, 1.f}}) {
    Screen::SetSize({1080, height});
    node->SetActive(true);
    EXPECT_NEAR(node->LocalScale().x, scale, 1e-3);
    node->SetActive(false);
  }
  Screen::SetSize(size);
}

}  // namespace
