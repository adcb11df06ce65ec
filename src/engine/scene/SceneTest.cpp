/*
 * Plays small scenes frame by frame and checks callbacks, copies, rectangles, tweens and tasks.
 * Teller components write their callbacks into one shared story, which Told hands out and empties,
 * so a check sees only what came since the last one. The engine is global, so the fixture shuts it
 * down after a test.
 */
#include <gtest/gtest.h>

#include "engine/animation/Tween.h"
#include "engine/scene/Engine.h"

namespace engine {
namespace {

std::string story;

struct Teller : Component {
  std::string name;
  Ref<Node> friendly;
  FIELDS(Teller, name, friendly)
  void Tell(const char* what) { story += name + "." + what + " "; }
  void Awake() override { Tell("awake"); }
  void OnEnable() override { Tell("on"); }
  void Start() override { Tell("start"); }
  void Update() override { Tell("update"); }
  void OnDisable() override { Tell("off"); }
  void OnDestroy() override { Tell("end"); }
};

std::string Told() { return std::exchange(story, ""); }

struct SceneTest : testing::Test {
  ~SceneTest() override {
    // Shutdown comes first, because ending the scene may still add to the story; Told then empties
    // it for the next test.
    Engine::Shutdown();
    Told();
  }
};

TEST_F(SceneTest, CallbacksComeInTheirOrder) {
  auto* parent = Node::Create("Parent");
  parent->SetActive(false);
  auto* child = Node::Create("Child", parent);
  child->Add<Teller>()->name = "a";
  EXPECT_EQ(Told(), ".awake ") << "a component wakes inside Add, on a hidden node too";
  Engine::Step(0.1);
  EXPECT_EQ(Told(), "");
  parent->SetActive(true);
  Engine::Step(0.1);
  EXPECT_EQ(Told(), "a.on a.start a.update ");
  parent->SetActive(false);
  parent->SetActive(true);
  Engine::Step(0.1);
  EXPECT_EQ(Told(), "a.off a.on a.update ");

  Ref<Node> held = child;
  parent->Destroy();
  EXPECT_FALSE(held);
  EXPECT_EQ(Told(), "a.off ");
  Engine::Step(0.1);
  EXPECT_EQ(Told(), "a.end ");
}

TEST_F(SceneTest, ACopyPointsIntoItself) {
  auto* original = Node::Create("Original");
  auto* friendly = Node::Create("Friend", original);
  auto* teller = original->Add<Teller>();
  teller->name = "b";
  teller->friendly = friendly;
  auto* copy = original->Clone();
  EXPECT_EQ(copy->Get<Teller>()->name, "b");
  EXPECT_EQ(copy->Get<Teller>()->friendly, copy->Find("Friend"));
}

TEST_F(SceneTest, RectanglesFollowTheirAnchors) {
  auto* outer = Node::Create("Outer");
  outer->SetSize({200, 100});
  auto* inner = Node::Create("Inner", outer);
  // The anchors span the outer rectangle, so the size is 200 - 20 by 100 - 40. The pivot is the
  // upper left corner, which in the outer rectangle lies at (-100, 50); adding (10, -10) gives
  // (-90, 40).
  inner->SetLayout({{0, 0}, {1, 1}, {0, 1}, {10, -10}, {-20, -40}});
  EXPECT_EQ(inner->Size(), Vec2(180, 60));
  EXPECT_EQ(Vec2(inner->LocalPosition()), Vec2(-90, 40));
  outer->SetSize({400, 100});
  EXPECT_EQ(inner->Size(), Vec2(380, 60));
  EXPECT_EQ(Vec2(inner->Position()), Vec2(-190, 40));
  inner->SetParent(nullptr, Node::KeepWorld);
  EXPECT_EQ(Vec2(inner->Position()), Vec2(-190, 40));
}

TEST_F(SceneTest, TweensEndExactlyAndOnce) {
  auto* node = Node::Create();
  int ended = 0;
  auto count = [&] { ++ended; };
  Sequence(node)
      .Append(MoveTo(node, {10, 0}, 1).OnComplete(count))
      .AppendInterval(1)
      .AppendCallback(count)
      .OnComplete(count);
  // 1.1 seconds end the move but not the interval: one count. 2.1 seconds also pass the callback
  // and the end of the sequence: three.
  for (int i = 0; i < 11; ++i) Engine::Step(0.1);
  EXPECT_EQ(node->LocalPosition(), Vec3(10, 0));
  EXPECT_EQ(ended, 1);
  for (int i = 0; i < 10; ++i) Engine::Step(0.1);
  EXPECT_EQ(ended, 3);

  MoveTo(node, {0, 0}, 1).OnComplete(count);
  // Kill alone drops the tween without OnComplete; with true the tween jumps to its end and
  // counts, hence four and not five.
  Tweens::Kill(node);
  MoveTo(node, {5, 0}, 1).OnComplete(count);
  Tweens::Kill(node, true);
  EXPECT_EQ(node->LocalPosition(), Vec3(5, 0));
  EXPECT_EQ(ended, 4);
}

struct Clockwork : Component {
  int ticks = 0, steps = 0;
  void Tick() { ++ticks; }
  Task<> Walk() {
    while (true) {
      co_await Seconds(1);
      ++steps;
    }
  }
};

TEST_F(SceneTest, RepeatingCallsGoOnWhileHiddenAndTasksDoNot) {
  auto* clockwork = Node::Create()->Add<Clockwork>();
  clockwork->Every(1, &Clockwork::Tick);
  clockwork->Run(clockwork->Walk());
  for (int i = 0; i < 5; ++i) Engine::Step(0.5);
  // Three ticks but two steps in 2.5 seconds: the first tick doesn't wait a whole interval, while
  // Walk waits a second before its first step.
  EXPECT_EQ(clockwork->ticks, 3);
  EXPECT_EQ(clockwork->steps, 2);
  clockwork->GetNode()->SetActive(false);
  clockwork->GetNode()->SetActive(true);
  for (int i = 0; i < 4; ++i) Engine::Step(0.5);
  EXPECT_EQ(clockwork->ticks, 5);
  EXPECT_EQ(clockwork->steps, 2);
}

TEST_F(SceneTest, AComponentMayEndItsOwnScene) {
  struct Leaver : Teller {
    void Update() override {
      // Both tellers are switched off at once and b gets no Update, but the Update that is running
      // goes on to its end. OnDestroy waits until the frame is over.
      Engine::ChangeScene();
      Tell("left");
    }
  };
  Node::Create()->Add<Leaver>()->name = "a";
  Node::Create()->Add<Teller>()->name = "b";
  Told();
  Engine::Step(0.1);
  EXPECT_EQ(Told(), "a.start b.start a.off b.off a.left a.end b.end ");
}

}  // namespace
}  // namespace engine
