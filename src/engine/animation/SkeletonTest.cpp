/*
 * Tests skeletons on a small figure: a body with a head and a hat under a canvas. The fixture
 * writes marks and loop ends into one story string, so that a test can compare what was told and
 * in which order. Time moves by hand through Advance or by frames through Engine::Step, and the
 * destructor shuts the engine down after each test.
 */
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

namespace engine {
namespace {

struct SkeletonTest : testing::Test {
  SkeletonTest() {
    auto* canvas = Node::Create("Canvas");
    canvas->Add<Canvas>();
    // Body comes first, since the other two take it as their parent.
    for (const char* path : {"Body", "Body/Head", "Body/Hat"}) {
      const std::string_view name(path);
      auto* parent = name == "Body" ? canvas : body;
      auto* node = Node::Create(std::string(name.substr(name.rfind('/') + 1)), parent);
      if (!body) body = node;
      node->SetSize({100, 50});
      node->Add<Image>();
    }
    body->Find("Hat")->Add<SkinPart>()->skin = "winter";
    body->Find("Head")->SetAnchoredPosition({0, 50});
    figure = body->Add<Skeleton>();
    figure->clips = ParseClips(R"(<Clips>
      <Clip name="jump"><position node="Head" keys="0 0 0, 1 0 80 Linear"/><Mark time="0" name="up"/><Mark time="0.5" name="high"/></Clip>
      <Clip name="nod"><rotation node="Head" keys="0 0, 0.5 20"/></Clip></Clips>)",
                               "Figure.xml");
    figure->onEvent += [this](const std::string& name) { story += name + " "; };
    figure->onLoopEnd += [this](Skeleton::Entry& entry) { story += entry.name + "! "; };
  }
  ~SkeletonTest() override { Engine::Shutdown(); }
  float HeadHeight() { return body->Find("Head")->AnchoredPosition().y; }

  Node* body = nullptr;
  Skeleton* figure = nullptr;
  std::string story;
};

TEST_F(SkeletonTest, AnimationsTellTheirMarksAndTheEndOfEveryLoop) {
  figure->Set("jump", true);
  EXPECT_EQ(HeadHeight(), 0) << "the pose shows at once";
  // A step of no time tells nothing, not even the mark at 0. The quarter second after it tells
  // that mark and lifts the head by a quarter of 80.
  figure->Advance(0);
  figure->Advance(0.25f);
  EXPECT_FLOAT_EQ(HeadHeight(), 20);
  EXPECT_EQ(story, "up ");
  // From 0.25 to 1.75: the rest of the first loop, its end, then both marks of the second.
  figure->Advance(1.5f);
  EXPECT_EQ(story, "up high jump! up high ");

  story.clear();
  figure->Set("jump", false);
  for (int i = 0; i < 20; ++i) Engine::Step(0.1);
  EXPECT_EQ(story, "up high jump! ");
  EXPECT_NEAR(figure->Current()->time, 2, 0.01) << "time goes on past the end";
  EXPECT_FLOAT_EQ(HeadHeight(), 80);
  // This clip only turns the head, so its height goes back to the 50 from the fixture.
  figure->Set("nod", false);
  EXPECT_FLOAT_EQ(HeadHeight(), 50) << "what an animation leaves alone is as it was made";

  story.clear();
  figure->onLoopEnd += [this](Skeleton::Entry& entry) {
    // Calling Set inside the handler makes Advance return at once, so jump tells no mark in this
    // step.
    if (entry.name == "missing") figure->Set("jump", true);
  };
  figure->Set("missing", false);
  Engine::Step(0.1);
  EXPECT_EQ(story, "missing! ") << "what is missing lasts no time";
  EXPECT_EQ(figure->Current()->name, "jump");
}

TEST_F(SkeletonTest, WhatHasLoopedForDaysKeepsItsSpeed) {
  // Near 518400 seconds a float can only move in steps of 1/32, so adding 1/60 to one would run
  // almost twice as fast. The 15 frames below make 0.25 seconds: 20 of the height of 80 and 22.5
  // of the turn of 90.
  constexpr int kSixDays = 6 * 24 * 3600;
  auto* head = &*body->Find("Head");
  auto* turning = head->Add<Animator>();
  turning->clips = ParseClips(
      R"(<Clips><Clip name="turn" loop="true"><rotation keys="0 0, 1 90 Linear"/></Clip></Clips>)", "Head.xml");
  turning->Play("turn");
  turning->Advance(kSixDays);
  figure->Set("jump", true);
  figure->Current()->time = kSixDays;
  for (int frame = 0; frame < 15; ++frame) Engine::Step(1 / 60.0);
  EXPECT_NEAR(HeadHeight(), 20, 0.1);
  EXPECT_NEAR(head->LocalRotation().Euler().z, 22.5f, 0.1f);
}

TEST_F(SkeletonTest, SkinsShowTheirParts) {
  auto hat = body->Find("Hat");
  // The hat belongs to winter, so any other skin that isn't a mix with winter in it hides the hat.
  figure->SetSkin("summer");
  EXPECT_FALSE(hat->Active());
  EXPECT_EQ(figure->Bounds().height, 100);
  figure->SetSkin("mixed", {"summer", "winter"});
  EXPECT_TRUE(hat->Active());
  hat->Get<Image>()->SetAlpha(0.5f);
  figure->ResetSlots();
  EXPECT_EQ(hat->Get<Image>()->color.a, 1);
  figure->FitInto({50, 50});
  EXPECT_EQ(body->LocalScale().x, 0.5f);
}

TEST_F(SkeletonTest, AnAnimationBringsBackWhatTheOneBeforeHasFaded) {
  RegisterEngineComponents();
  const auto made = ParseTemplate(R"(<Node name="Ghost"><Node name="Sheet"/><Skeleton>
      <Clip name="vanish"><alpha node="Sheet" keys="0 1, 1 0"/></Clip><Clip name="stand"/></Skeleton></Node>)",
                                  "Ghost.xml");
  auto* ghost = made->Create();
  // Sheet has no CanvasGroup until Bind adds one for the alpha curve. As stand has no curves, the
  // 1 at the end comes from the reset in Set.
  ghost->Get<Skeleton>()->Set("vanish", false);
  Engine::Step(1);
  EXPECT_EQ(ghost->Find("Sheet")->Get<CanvasGroup>()->alpha, 0);
  ghost->Get<Skeleton>()->Set("stand", false);
  EXPECT_EQ(ghost->Find("Sheet")->Get<CanvasGroup>()->alpha, 1);
}

}  // namespace
}  // namespace engine
