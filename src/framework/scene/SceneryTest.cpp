/*
 * Checks scene helpers on node trees: searching, cloning, changing parents, bridges, rectangles,
 * the ends of animations, weighted draws, texts and device views. The tests build their own nodes
 * within the Scenery fixture and step the engine by hand where time matters. Clock, localisation
 * and screen size are shared state, so they are set before a test or put back after use.
 */
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Engine.h"
#include "engine/testing/LogRecorder.h"
#include "engine/ui/Text.h"
#include "framework/AppServices.h"
#include "framework/scene/GameObjectFactory.h"
#include "framework/scene/GameplayInfoManager.h"
#include "framework/scene/RectTransformExtension.h"
#include "library/helpers/ExtendMethods.h"
#include "library/helpers/Global.h"
#include "library/scene/GameObjectVisitor.h"
#include "library/scene/MonoBehaviourBridge.h"

namespace {

// The engine is shut down after each test, since the tests leave their nodes behind.
struct Scenery : testing::Test {
  Scenery() { Clock::SetUtcMs(0); }
  ~Scenery() override { Engine::Shutdown(); }
};

TEST_F(Scenery, ATreeIsSearchedBranchByBranch) {
  auto* root = Node::Create("x");
  auto* a = Node::Create("A", root);
  auto* b = Node::Create("x", root);
  auto* a1 = Node::Create("x", a);
  // The root bears the name too but isn't a result, and the x below A comes before the root's own
  // child x.
  EXPECT_EQ(GameObjectVisitor::FindChild(root, "x"), Ref<Node>(a1));
  std::vector<Ref<Node>> found;
  GameObjectVisitor::FindChildren(root, "x", found);
  EXPECT_EQ(found, (std::vector<Ref<Node>>{a1, b}));
  a1->Add<Animator>();
  EXPECT_EQ(GameObjectVisitor::FindComponentInChildren<Animator>(root)->GetNode(), a1);

  GameplayInfoManager infos;
  infos.Register(a->Id(), {7});
  EXPECT_THROW(infos.Register(a->Id(), {8}), std::invalid_argument);
  // One level covers only a1 itself; the second reaches A, which has the info.
  EXPECT_EQ(infos.QueryByTransform(a1, 1), nullptr);
  EXPECT_EQ(infos.QueryByTransform(a1, 2)->id, 7);

  a->SetLocalPosition({5, 0});
  TransformExtension::ChangeParent(a1, b);
  // a1 is at 0 below A, which stands at 5. Its new parent stands at 0, yet a1 has to stay at 5 in
  // the world.
  EXPECT_EQ(a1->Position(), Vec3(5, 0));
  TransformExtension::ChangeParent(a1, a, true);
  EXPECT_EQ(a1->LocalPosition(), Vec3());
  EXPECT_EQ(GameObjectFactory::Clone(a)->Parent(), Ref<Node>(root));
  // These are A, the second x and the clone of A.
  EXPECT_EQ(TransformExtension::GetActiveChildCount(root), 3);
  a->SetLocalScale(2);
  b->SetLocalScale(4);
  b->SetLocalPosition({1, 0});
  auto copy = GameObjectFactory::Clone(a, b);
  // A's scale of 2 has to become 2 / 4 = 0.5 below a parent of scale 4 to look the same.
  EXPECT_EQ(copy->LocalScale().x, 0.5f);
  EXPECT_EQ(copy->Position(), a->Position());
}

TEST_F(Scenery, AMirroredNodeLooksTheSameUnderAnotherParentAndAsACopy) {
  // The node's own scale, then the parent's. Each case mirrors at least one of them. The parents
  // are scaled by the same amount along all axes, so a turn and a scale are enough to keep the
  // look.
  const std::pair<Vec3, Vec3> scales[] = {
      {{-2, 1, 1}, {1, 1, 1}}, {{1, -1, 1}, {2, 2, 2}}, {{1, 1, 1}, {-1, 1, 1}}, {{-1, 1, 1}, {-3, 3, 3}}};
  for (auto& [own, parents] : scales) {
    auto *tool = Node::Create("Tool"), *hand = Node::Create("Hand");
    tool->SetLocalScale(own);
    tool->SetLocalRotation(Quat::FromEuler({0, 0, 30}));
    hand->SetLocalScale(parents);
    hand->SetLocalRotation(Quat::FromEuler({0, 0, 80}));
    // Taken before the node moves; node and copy are both measured against it.
    const auto tip = tool->ToWorld({1, 2, 0});
    const auto copy = GameObjectFactory::Clone(tool, hand);
    tool->SetParent(hand, Node::KeepWorld);
    EXPECT_LT((tool->ToWorld({1, 2, 0}) - tip).Length(), 1e-4f) << own.Print();
    EXPECT_LT((copy->ToWorld({1, 2, 0}) - tip).Length(), 1e-4f) << own.Print();
  }
}

struct SeasonalBridge : MonoBehaviourBridge {
  Component* AddTargetComponent() override { return GetNode()->Add<Text>(); }
};

TEST_F(Scenery, ABridgeGivesWayToItsComponent) {
  auto* original = Node::CreatePrototype("Sign");
  original->Add<SeasonalBridge>();
  // The second bridge is off, and its text has to be off as well.
  original->Add<SeasonalBridge>()->SetEnabled(false);
  auto* sign = original->Clone();
  original->Discard();
  EXPECT_FALSE(sign->Get<SeasonalBridge>());
  EXPECT_TRUE(sign->ActiveInScene());
  const auto texts = sign->AllBelow<Text>();
  ASSERT_EQ(texts.size(), 2u);
  EXPECT_TRUE(texts[0]->Running());
  EXPECT_FALSE(texts[1]->Enabled());
}

TEST_F(Scenery, RectanglesKeepTheirDistanceToTheEdges) {
  auto* parent = Node::Create();
  parent->SetSize({500, 300});
  auto* node = Node::Create("Node", parent);
  node->SetSize({100, 40});
  struct {
    AnchorType type;
    Vec2 place;
  } cases[] = {{AnchorType::LEFT, {-180, 0}},
               {AnchorType::RIGHT_TOP, {180, 120}},
               {AnchorType::BOTTOM, {0, -120}},
               {AnchorType::MIDDLE, {0, 0}}};
  // At the left, (500 - 100) / 2 = 200 to the edge less the margin of 20 gives -180. At the top,
  // (300 - 40) / 2 - 10 = 120.
  for (auto& [type, place] : cases) {
    RectTransformExtension::SetMargin(node, type, {20, 10});
    EXPECT_EQ(Vec2(node->LocalPosition()), place);
    // Puts the node back, so the second function can't pass on the first one's result.
    node->SetLocalPosition({});
    RectTransformExtension::SetAnchorWithMargin(node, type, {20, 10});
    EXPECT_EQ(Vec2(node->LocalPosition()), place);
  }
  parent->SetSize({600, 300});
  RectTransformExtension::SetFullRect(node);
  RectTransformExtension::SetOffsetMax(node, {0, -50});
  // The parent's height of 300 less 50 at the top leaves 250, and the middle sinks by 25.
  EXPECT_EQ(node->LocalRect().Size(), Vec2(600, 250));
  EXPECT_EQ(Vec2(node->Position()), Vec2(0, -25));
}

TEST_F(Scenery, AStateReportsItsEndUnlessAnotherOneFollowed) {
  auto clips = std::make_shared<AnimationClips>();
  clips->clips = {{.name = "ring", .length = 2}, {.name = "rest", .length = 1}};
  auto* bell = Node::Create()->Add<Animator>();
  bell->clips = clips;
  bell->GetNode()->SetActive(false);
  int rings = 0;
  auto count = [&] { ++rings; };
  // There is no such clip: Play refuses and leaves the node switched off.
  EXPECT_FALSE(ExtendMethods::Play(bell, "dance", count));
  EXPECT_FALSE(bell->GetNode()->Active());
  // The clip lasts 2 seconds; played with 0.5, its end is due after 1.
  EXPECT_TRUE(ExtendMethods::Play(bell, "ring", count, 0.5f));
  Engine::Step(0.98);
  EXPECT_EQ(rings, 0);
  Engine::Step(0.02);
  EXPECT_EQ(rings, 1);
  ExtendMethods::Play(bell, "ring", count);
  // The second clip follows before the first has ended, so the count stays at 1.
  ExtendMethods::PlayAnim(bell, "rest");
  Engine::Step(3);
  EXPECT_EQ(rings, 1);
}

TEST_F(Scenery, TheFirstWeightHasOneChanceMore) {
  std::map<int, int> drawn;
  // The weights add up to 5, and the first is expected in one draw of five though it weighs 0:
  // 3000 / 5 = 600. The tolerance of 120 is over five standard deviations, so chance alone hardly
  // fails the test.
  for (int i = 0; i < 3000; ++i) ++drawn[ExtendMethods::GetRandomWithPower({0, 5})];
  EXPECT_NEAR(drawn[0], 600, 120);
  EXPECT_EQ(ExtendMethods::GetRandomWithPower({0, 0}), 0);
  LogRecorder log;
  EXPECT_EQ(ExtendMethods::GetRandomWithPower({}), -1);
}

TEST_F(Scenery, TextsAndViewsFitThePlayersLanguageAndDevice) {
  AppServices::Instance().getLocalizedString = [](std::string_view key) { return "<" + std::string(key) + " {0}>"; };
  auto* view = Node::Create();
  auto* pad = Node::Create("Pad", view);
  auto* phone = Node::Create("Phone", view);
  auto* text = phone->Add<Text>();
  text->SetText(" greeting ");
  Global::SetLocal(view);
  // The blanks around the key are gone before it is looked up.
  EXPECT_EQ(text->text, "<greeting {0}>");
  ExtendMethods::SetString(text, "age", {7});
  EXPECT_EQ(text->text, "<age 7>");
  // An unfinished placeholder is shown as it stands.
  ExtendMethods::SetFormat(text, "{0");
  EXPECT_EQ(text->text, "{0");
  AppServices::Instance().getLocalizedString = nullptr;
  const auto size = Screen::Size();
  // A screen of 3:4 has to pick the pad's view; 1080 to 2340 is far taller and picks the phone's.
  Screen::SetSize({1536, 2048});
  EXPECT_EQ(Global::GetParObjByPlatform(view, "Pad", "Phone"), Ref<Node>(pad));
  Screen::SetSize({1080, 2340});
  EXPECT_EQ(Global::GetParObjByPlatform(view, "Pad", "Phone"), Ref<Node>(phone));
  EXPECT_FALSE(pad->Active());
  Screen::SetSize(size);
}

}  // namespace
