/*
 * Feeds touches to small canvases and compares what the listeners tell with the expected order of
 * events. The fixture makes one canvas, Panel puts touchable nodes with a Hearer on it, and every
 * event that a Hearer handles adds a word to the shared story. Told empties that story, so each
 * expectation covers only what has happened since the last one. A finger is fed first and heard of
 * only when the engine steps. The fixture's destructor clears the engine, the screen size and the
 * story, which would otherwise reach into the next test.
 */
#include <gtest/gtest.h>

#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Input.h"
#include "engine/scene/Mouse.h"
#include "engine/scene/Pointer.h"
#include "engine/ui/Controls.h"

namespace engine {
namespace {

std::string story;
std::string Told() { return std::exchange(story, ""); }

// Tells of the events that it handles.
struct Hearer : Component, PointerListener {
  // Kinds that aren't listed go on to the parents and leave no word in the story.
  std::vector<PointerEvent::Kind> hears;
  Callback<void(PointerEvent::Kind)> then;
  bool OnPointer(PointerEvent& event) override {
    // Indexed by the kind, so the names must keep the order of the enumerators.
    constexpr const char* kNames[] = {"down", "up", "click", "begin", "drag", "end", "enter", "exit", "catch", "wheel"};
    if (!std::ranges::count(hears, event.kind)) return false;
    story += GetNode()->Name() + "." + kNames[event.kind] + " ";
    // Comes after the story is written and the name is read, because it may destroy this very
    // node.
    then(event.kind);
    return true;
  }
};

struct InputTest : testing::Test {
  Node* canvas = Node::Create("Canvas");
  InputTest() {
    canvas->Add<Canvas>();
    // The setting is static and would outlast a test that stopped before it switched it back.
    Input::SetMultiTouch(true);
  }
  ~InputTest() override {
    // Shutdown goes before Told, so that words told while the nodes go away are dropped too.
    Engine::Shutdown();
    Screen::SetSize({Screen::kWidth, Screen::kHeight});
    Told();
  }

  static Node* Panel(const char* name, Node* parent, Vec2 position, Vec2 size,
                     std::vector<PointerEvent::Kind> hears = {PointerEvent::Click}) {
    auto* node = Node::Create(name, parent);
    node->SetLayout({.position = position, .size = size});
    node->Add<TouchArea>();
    node->Add<Hearer>()->hears = std::move(hears);
    return node;
  }
  // Layout units from the middle of the screen.
  static Vec2 At(float x, float y) { return Screen::Size() / 2 + Vec2(x, y) * Screen::PixelsPerUnit(); }
};

TEST_F(InputTest, ATouchRunsFromDownToEndOfDrag) {
  using enum PointerEvent::Kind;
  auto* list = Panel("list", canvas, {0, 0}, {600, 600}, {BeginDrag, Drag, EndDrag, Catch});
  auto* button = Panel("button", list, {100, 100}, {100, 100}, {Down, Up, Click});

  Pointer::Press(button);
  EXPECT_EQ(Told(), "button.down list.catch button.up button.click ");
  // From (100, 100) this is a step of about 7 units, too short to begin a drag.
  Pointer::Drag(button, At(105, 105), 0);
  EXPECT_EQ(Told(), "button.down list.catch button.up button.click ") << "a trembling finger still clicks";
  // 200 units do begin one. The button doesn't hear BeginDrag, so the list takes it, and the
  // button gets its up at once and no click.
  Pointer::Drag(button, At(300, 100), 0);
  EXPECT_EQ(Told(), "button.down list.catch list.begin button.up list.drag list.end ");

  auto* board = Panel("board", canvas, {0, 0}, {600, 600}, {Down, BeginDrag, Drag, Up, Click, EndDrag});
  // Here one node takes both press and drag, so its up waits for the finger to lift.
  Pointer::Drag(board, At(100, 0), 0);
  EXPECT_EQ(Told(), "board.down board.begin board.drag board.up board.end ");

  // A quick finger, down and up between two frames.
  Input::Feed(0, Touch::Began, At(0, 0));
  // Both are fed before the first step, yet the end is held back for the second, so no frame
  // misses the press.
  Input::Feed(0, Touch::Ended, At(0, 0));
  Engine::Step(0.02);
  EXPECT_EQ(Input::Touches().front().phase, Touch::Began);
  Engine::Step(0.02);
  EXPECT_EQ(Input::Touches().front().phase, Touch::Ended);
  EXPECT_EQ(Told(), "board.down board.up board.click ");
}

TEST_F(InputTest, TheTopmostNodeThatTakesTouchesIsHit) {
  auto* low = Panel("low", canvas, {0, 0}, {400, 400});
  auto* high = Panel("high", canvas, {0, 0}, {200, 200});
  auto press = [](float x, float y) {
    Pointer::Press(At(x, y));
    return Told();
  };
  // Half of 200 is 100 and half of 400 is 200: x = 0 lies on both panels, 150 on the low one alone
  // and 250 on neither.
  EXPECT_EQ(press(0, 0), "high.click ");
  EXPECT_EQ(press(150, 0), "low.click ");
  EXPECT_EQ(press(250, 0), "");
  EXPECT_TRUE(Pointer::Reaches(high));
  EXPECT_FALSE(Pointer::Reaches(low));
  EXPECT_TRUE(Input::IsOverUI(At(150, 0)));
  EXPECT_FALSE(Input::IsOverUI(At(250, 0)));
  EXPECT_EQ(Input::HitAll(At(0, 0)), (std::vector{high, low}));

  auto* canvasOfLow = low->Add<Canvas>();
  EXPECT_EQ(press(0, 0), "high.click ") << "a canvas without an order follows the tree";
  canvasOfLow->SetOrder(5);
  EXPECT_EQ(press(0, 0), "low.click ");
  canvasOfLow->takesTouches = false;
  EXPECT_EQ(press(0, 0), "high.click ");

  auto* group = high->Add<CanvasGroup>();
  group->blocksTouches = false;
  // The low canvas still takes no touches, so a press that passes through the high panel finds
  // nothing below it.
  EXPECT_EQ(press(0, 0), "");
  group->SetEnabled(false);
  high->Get<Graphic>()->touchable = false;
  EXPECT_EQ(press(0, 0), "");
  high->Get<Graphic>()->touchable = true;
  high->SetLocalScale(0);
  EXPECT_EQ(press(0, 0), "") << "shrunk to nothing";
  high->SetLocalScale(1);

  // The child spans x from 50 to 250, its parent from -100 to 100. Without a mask a press at 150
  // hits the child; with one only the shared part from 50 to 100 counts, where 80 lies.
  Panel("child", high, {150, 0}, {200, 50});
  EXPECT_EQ(press(150, 0), "child.click ");
  high->Add<Mask>();
  EXPECT_EQ(press(150, 0), "");
  EXPECT_EQ(press(80, 0), "child.click ");
  high->SetActive(false);
  EXPECT_EQ(press(80, 0), "");
}

struct Hole : Component, TouchFilter {
  // The place is in the node's own coordinates, so the hole moves with the node.
  bool Takes(Vec2 local) const override { return local.Length() > 50; }
};

TEST_F(InputTest, AFilterLetsTouchesThroughByPlace) {
  Panel("game", canvas, {0, 0}, {600, 600});
  // Its middle is at x = 100, so the two presses fall 20 and 60 units from it, inside and outside
  // the hole of 50.
  auto* shade = Panel("shade", canvas, {100, 0}, {600, 600});
  shade->Add<Hole>();
  Pointer::Press(At(100, 20));
  EXPECT_EQ(Told(), "game.click ");
  Pointer::Press(At(100, 60));
  EXPECT_EQ(Told(), "shade.click ");
}

TEST_F(InputTest, AHandlerMayDestroyAnything) {
  using enum PointerEvent::Kind;
  for (auto kind : {Down, Up, Click, BeginDrag, Drag, EndDrag}) {
    auto* window = Panel("window", canvas, {0, 0}, {600, 600}, {Down, Up, Click, BeginDrag, Drag, EndDrag});
    // The child takes Down and BeginDrag in every round, so that the press and the drag are its
    // own; the kind of the round decides when everything goes.
    auto* child = Panel("child", window, {0, 0}, {100, 100}, {Down, BeginDrag, kind});
    child->Get<Hearer>()->then = [&](auto heard) {
      if (heard == kind) canvas->DestroyChildren();
    };
    // The press brings Down, Up and Click, the drag the other three. If the press has emptied the
    // canvas already, the drag must cope with finding nothing.
    Pointer::Press(At(0, 0));
    Pointer::Drag(At(0, 0), At(200, 0));
    EXPECT_TRUE(canvas->Children().empty());
  }
  // Goes further than the loop: the whole engine shuts down in the middle of delivering an event.
  Panel("all", canvas, {0, 0}, {600, 600}, {Down})->Get<Hearer>()->then = [](auto) { Engine::Shutdown(); };
  Pointer::Press(At(0, 0));
  EXPECT_TRUE(Engine::Roots().empty());
}

TEST_F(InputTest, TouchesRestWhileAnybodyHoldsABlock) {
  using enum PointerEvent::Kind;
  auto* panel = Panel("panel", canvas, {0, 0}, {600, 600}, {Down, Up, Click, BeginDrag, EndDrag});
  {
    InputBlock window, flight;
    Pointer::Press(panel);
    EXPECT_EQ(Told(), "");
    // The finger stays down past the end of the blocks, so that its release comes when touches are
    // delivered again. The raw touch shows all along.
    Pointer::Down(panel);
    EXPECT_EQ(Input::Touches().size(), 1u);
  }
  Pointer::Up();
  EXPECT_EQ(Told(), "") << "this finger came down while touches rested";

  Pointer::Down(panel);
  // Drag isn't among the kinds this panel hears, so the story stops at begin.
  Pointer::MoveTo(At(100, 0));
  EXPECT_EQ(Told(), "panel.down panel.begin ");
  {
    InputBlock block;
    // The block is noticed in a step, which closes the drag without a click. The real release
    // below then has nothing left to end.
    Engine::Step(0.02);
    EXPECT_EQ(Told(), "panel.up panel.end ") << "a drag ends where the block begins";
  }
  Pointer::Up();
  EXPECT_EQ(Told(), "");
}

TEST_F(InputTest, FingersAreToldApart) {
  using enum PointerEvent::Kind;
  auto* left = Panel("left", canvas, {-200, 0}, {200, 200}, {Down, Up, Click});
  auto* right = Panel("right", canvas, {200, 0}, {200, 200}, {Down, Up, Click});
  auto both = [&] {
    Pointer::Down(left, 0);
    Pointer::Down(right, 1);
    Pointer::Up(0);
    Pointer::Up(1);
    return Told();
  };
  EXPECT_EQ(both(), "left.down right.down left.up left.click right.up right.click ");
  Input::SetMultiTouch(false);
  // The second finger is ignored from its press to its release.
  EXPECT_EQ(both(), "left.down left.up left.click ");
  Input::SetMultiTouch(true);
}

TEST_F(InputTest, TheMouseCanBeTwoFingersOfWhichTheSecondPressesNothing) {
  Panel("button", canvas, {200, 300}, {100, 100});
  auto click = [](Vec2 place) {
    Mouse::Feed(Touch::Began, place);
    Engine::Step(Pointer::kFrame);
    // A copy, since the list belongs to one frame and another step follows.
    const auto touches = Input::Touches();
    Mouse::Feed(Touch::Ended, place);
    Engine::Step(Pointer::kFrame);
    return touches;
  };
  Mouse::SetTwoFingers(true);
  // The mirror image of (-200, -300) about the middle is (200, 300), right on the button, and
  // still nothing clicks.
  EXPECT_EQ(click(At(-200, -300)).at(1).position, At(200, 300));
  EXPECT_EQ(Told(), "");
  // This press starts on the interface, so no second finger joins it.
  EXPECT_EQ(click(At(200, 300)).size(), 1);
  EXPECT_EQ(Told(), "button.click ");
  Mouse::SetTwoFingers(false);
  EXPECT_EQ(click(At(-200, -300)).size(), 1);
}

TEST_F(InputTest, AnyScreenShowsTheWholeLayout) {
  // The layout is at least 768 wide and 1365 high, and the side that needs more units per pixel
  // decides. For 1536 x 2048 that is the height: 1365 / 2048 * 1536 = 1023.75. For 384 x 853 it is
  // the width: 768 / 384 = 2, and 2 * 853 = 1706.
  struct {
    Vec2 pixels, layout;
  } cases[] = {{{768, 1365}, {768, 1365}}, {{1536, 2048}, {1023.75f, 1365}}, {{384, 853}, {768, 1706}}};
  auto* corner = Panel("corner", canvas, {0, 0}, {100, 100});
  // Anchors and pivot at (1, 1) hold it in the upper right corner at any size, where the press 5
  // pixels inside must find it.
  corner->SetLayout({{1, 1}, {1, 1}, {1, 1}, {0, 0}, {100, 100}});
  for (auto& [pixels, layout] : cases) {
    Screen::SetSize(pixels);
    EXPECT_EQ(canvas->Size(), layout);
    Pointer::Press(pixels - Vec2(5, 5));
    EXPECT_EQ(Told(), "corner.click ");
  }
  // The last layout is 1706 high, so its upper edge is 853 units above the middle: 100 units make
  // 1 in the world.
  EXPECT_FLOAT_EQ(canvas->WorldCorners()[2].y, 8.53f);
}

TEST_F(InputTest, ACanvasInTheWorldIsTouchedThroughTheCamera) {
  auto* sign = Node::Create("Sign");
  // Switched off while it is built, so that inWorld is set before the canvas is enabled.
  sign->SetActive(false);
  sign->Add<Canvas>()->inWorld = true;
  sign->SetPosition({20, 5});
  auto* door = Panel("door", sign, {0, 0}, {100, 100});
  sign->SetActive(true);
  auto* camera = Node::Create("Camera")->Add<Camera>();
  camera->GetNode()->SetPosition({20, 4, -10});
  camera->halfHeight = 2;
  // The camera at y = 4 with a half height of 2 shows 2 to 6, and the door at 5 is three quarters
  // of the way up.
  EXPECT_NEAR(Input::PositionOf(door).y, Screen::kHeight * 0.75f, 0.01f);
  Pointer::Press(door);
  EXPECT_EQ(Told(), "door.click ");
  // A window on the screen's canvas covers the door and takes its touch.
  Panel("window", canvas, {0, 0}, {768, 1365});
  Pointer::Press(door);
  EXPECT_EQ(Told(), "window.click ");
}

TEST_F(InputTest, AButtonShowsItsStateAndClicks) {
  auto* node = Panel("button", canvas, {0, 0}, {100, 100}, {});
  auto* button = node->Add<Button>();
  auto* graphic = node->Get<Graphic>().get();
  int clicks = 0;
  button->onClick += [&] { ++clicks; };
  // Without a rest the next presses count at once.
  button->rest = 0;
  Pointer::Press(node);
  EXPECT_EQ(clicks, 1);

  Pointer::Down(node);
  EXPECT_LT(graphic->shade.r, 1);
  Pointer::MoveTo(At(80, 0));
  EXPECT_EQ(graphic->shade, Color()) << "the finger has left it";
  Pointer::MoveTo(At(0, 0));
  EXPECT_LT(graphic->shade.r, 1);
  // 80 is outside the half width of 50, so the release there makes no click.
  Pointer::MoveTo(At(80, 0));
  Pointer::Up();
  EXPECT_EQ(clicks, 1);

  // A group above the button holds back its click just as the button's own flag does below.
  canvas->Add<CanvasGroup>()->interactable = false;
  Pointer::Press(node);
  canvas->Get<CanvasGroup>()->interactable = true;
  button->interactable = false;
  Engine::Step(0.1);
  EXPECT_EQ(graphic->shade, Color()) << "it may only rest after the click";
  Engine::Step(1.2);
  Pointer::Press(node);
  // A click from code is refused as well while the button isn't interactable.
  button->Click();
  EXPECT_EQ(clicks, 1);
  EXPECT_LT(graphic->shade.a, 1);
}

TEST_F(InputTest, AButtonIsHeardOnceAndRestsWhoeverListens) {
  auto* node = Panel("button", canvas, {0, 0}, {100, 100}, {});
  auto* button = node->Add<Button>();
  int clicks = 0, sounds = 0;
  Control::onSound += {button, [&] { ++sounds; }};
  // The rest must run out in unscaled time, so it is tested with the game's time standing still.
  Clock::SetTimeScale(0);
  for (int tap = 0; tap < 2; ++tap) {
    // A fresh listener for the second tap shows that the rest belongs to the button and not to the
    // listener.
    button->onClick.Clear();
    button->onClick += [&] { ++clicks; };
    Pointer::Press(node);
  }
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(sounds, 1);
  // The rest also runs out while the node is switched off.
  node->SetActive(false);
  Engine::Step(1);
  node->SetActive(true);
  Pointer::Press(node);
  Clock::SetTimeScale(1);
  EXPECT_EQ(clicks, 2);
}

TEST_F(InputTest, AButtonSinksFromWhateverScaleItHasAndReturnsThere) {
  auto* node = Panel("button", canvas, {0, 0}, {100, 100}, {});
  int clicks = 0;
  node->Add<Button>()->onClick += [&] { ++clicks; };
  // Sunk to 0.94, the half width is 47, so a finger at 49 is no longer on the drawn button.
  Pointer::Press(At(49, 0), 0.2);
  EXPECT_EQ(clicks, 1) << "its edge counts, although it has sunk from under the finger";
  Pointer::Down(node);
  Engine::Step(0.1);
  EXPECT_FLOAT_EQ(node->LocalScale().x, 0.94f);
  // A scale set during the press becomes the new full size: 2 * 0.94 = 1.88, and the release
  // returns to 2.
  node->SetLocalScale(2);
  Engine::Step(0.1);
  EXPECT_FLOAT_EQ(node->LocalScale().x, 1.88f);
  Pointer::Up();
  Engine::Step(0.2);
  EXPECT_EQ(node->LocalScale().x, 2);
  Pointer::Down(node);
  // Switching it off gives the full scale back without waiting for a step.
  node->SetActive(false);
  EXPECT_EQ(node->LocalScale().x, 2);
}

}  // namespace
}  // namespace engine
