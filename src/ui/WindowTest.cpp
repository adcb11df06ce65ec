/*
 * Drives the window manager through opening, closing, stacking and loading, mostly with windows
 * made from one bare template, and checks what the player would meet. The windows and callbacks
 * append words to one shared string, so an expected text proves the order of events as well as
 * their number. Further tests cover notices, hints, the spinner, the tutorial's mask and placement
 * on the screen. The last one lets windows open and close at random from within their own hooks
 * and checks that the manager and the scene still agree.
 */
#include <set>

#include "app/UserData.h"
#include "config/tables/MergeConfigManager.h"
#include "engine/core/Random.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Template.h"
#include "engine/testing/LogRecorder.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/helpers/Global.h"
#include "library/widgets/UIUtils.h"
#include "testing/GameTest.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/guide/Guide.h"
#include "ui/guide/TutorialMask.h"
#include "ui/popups/UIPopupExtraView.h"
#include "ui/popups/UIPopupMsgBoxController.h"
#include "ui/popups/UIPopupNoticeController.h"
#include "ui/popups/UIPublicTextFlyController.h"
#include "ui/popups/WaitingManager.h"

namespace {

// Entries end in a space, and a test that has several stages takes the text with std::exchange, so
// that the next stage starts from an empty one.
std::string told;

// Stands for windows that this test gives an empty template.
struct PlainWindow : UIWindowController {
  void OnOpenWindow(const Args&) override { told += Tag() + "open "; }
  void OnReloadWindow() override { told += Tag() + "reload "; }
  void OnCloseWindow(bool) override {
    told += Tag() + "close ";
    CloseWindowWithinUIMgr();  // closes already
  }
  // The last letter of the window's name tells windows apart: "A" gives "A." and a name that ends
  // in UIPopupSet gives "t.".
  std::string Tag() const { return WindowName().substr(WindowName().size() - 1) + "."; }
};

class WindowTest : public GameTest {
 protected:
  WindowTest() {
    // Windows left from an earlier test may still write while they close, so the text is cleared
    // after them.
    windows.ClearAllWindows();
    told.clear();
  }

  void Provide(const std::string& path) {
    Trial::Provide(
        path,
        ParseTemplate(
            R"(<Node name="Plain" anchors="fill"><Animator clips="Common/Window"/><Node name="Root"/></Node>)", path));
    // The controller is named after the last part of the path: "Home/UIPopupSet" gives
    // "UIPopupSetController". A path without a slash is taken whole, since npos + 1 is 0, so "A"
    // gives "AController".
    UIWindows::Register(path.substr(path.rfind('/') + 1) + "Controller", TypeOf<PlainWindow>());
  }
  int Order(std::string_view path) { return windows.GetOpenedWindowByPath(path)->GetCanvas().order; }

  UIManager& windows = UIManager::Instance();
  std::set<std::string, std::less<>> asked;  // what was loaded

 private:
  std::shared_ptr<Asset> Load(std::string_view path, std::string_view kind) override {
    // Noted before the loading, so a path for which nothing is found counts as asked too.
    asked.emplace(path);
    return Trial::Load(path, kind);
  }
};

TEST_F(WindowTest, LayersStandInTheirOrderAndOpenWindowsOpenAgain) {
  for (auto path : {UINameConst::UIMainHome, UINameConst::UICurrencyGroup, UINameConst::UIPopupSet})
    Provide(std::string(path));
  // The popup is opened first although it belongs above the other two, so the orders below can't
  // come from the order of opening.
  windows.OpenWindow(UINameConst::UIPopupSet);
  auto* home = windows.OpenWindow(UINameConst::UIMainHome);
  windows.OpenWindow(UINameConst::UICurrencyGroup);
  CommonUtils::OpenCommonConfirmWindow({});
  EXPECT_EQ(Order(UINameConst::UINotice), 200) << "until the next window opens";
  // This window is open already. Opening it again is what numbers the layers anew, in steps of ten
  // from 5, and brings the notice from 200 down to 35.
  windows.OpenWindow(UINameConst::UICurrencyGroup);
  EXPECT_EQ(Order(UINameConst::UIMainHome), 5);
  EXPECT_EQ(Order(UINameConst::UICurrencyGroup), 15);
  EXPECT_EQ(Order(UINameConst::UIPopupSet), 25);
  EXPECT_EQ(Order(UINameConst::UINotice), 35);

  EXPECT_EQ(windows.OpenWindow(UINameConst::UIMainHome), home);
  EXPECT_TRUE(windows.CloseWindow(UINameConst::UIMainHome));
  EXPECT_FALSE(windows.GetOpenedWindowByPath(UINameConst::UIMainHome));
  EXPECT_EQ(windows.GetWindowByPath(UINameConst::UIMainHome), home) << "a hidden window stays loaded";
  EXPECT_FALSE(windows.CloseWindow(UINameConst::UIMsgBox));
  // No template has this path, and the caller gets null instead of a window.
  EXPECT_EQ(windows.OpenWindow("Home/UINowhere"), nullptr);

  // The node goes without the manager being told. The manager must not hand out the dead window at
  // the next opening.
  windows.OpenWindow(UINameConst::UIPopupSet)->GetNode()->Destroy();
  Pass(0.1);
  auto* anew = windows.OpenWindow(UINameConst::UIPopupSet);
  EXPECT_EQ(windows.GetOpenedWindowByPath(UINameConst::UIPopupSet), anew) << "even if it went without being closed";
}

TEST_F(WindowTest, WhatFollowsAWindowComesOnceHoweverItCloses) {
  Provide("Home/UIPopupSet");
  const auto path = UINameConst::UIPopupSet;
  struct {
    const char* how;
    std::function<void()> meanwhile;
    bool open;
  } ways[] = {{"in its own time", [] {}, false},
              {"hidden meanwhile", [&] { windows.CloseWindow(path); }, false},
              {"opened anew", [&] { windows.OpenWindow(path); }, true},
              {"with all others", [&] { windows.ClearAllWindows(); }, false}};
  // Each way interrupts a closing that already has two continuations waiting, one bound to the
  // window and one without an owner. Neither may be lost or come twice, even where the window is
  // opened again and stays.
  for (auto& [how, meanwhile, open] : ways) {
    auto* window = windows.OpenWindow(path);
    Pass(0.6);
    // The counters live for one round only, so what follows must have come by the end of the
    // second that passes below.
    int first = 0, second = 0;
    window->AnimCloseWindow({window, [&] { ++first; }});
    window->AnimCloseWindow([&] { ++second; });
    meanwhile();
    Pass(1);
    // Both counts in one number: 11 is once each, 10 means that the second was lost, and 21 that
    // the first came twice.
    EXPECT_EQ(first * 10 + second, 11) << how;
    EXPECT_EQ(windows.GetOpenedWindowByPath(path) != nullptr, open) << how;
  }
}

TEST_F(WindowTest, ATapBesideAWindowClosesItOnceItHasAppeared) {
  Provide("Home/UIPopupSet");
  windows.OpenWindow(UINameConst::UIPopupSet);
  Pass(0.3);
  // After 0.3 s the window is still appearing and the tap is ignored; after 0.6 s the same tap
  // counts.
  Press("UIMask");
  Pass(0.3);
  ASSERT_TRUE(windows.GetOpenedWindowByPath(UINameConst::UIPopupSet));
  Press("UIMask");
  EXPECT_TRUE(windows.GetOpenedWindowByPath(UINameConst::UIPopupSet)) << "it disappears first";
  Pass(0.5);
  // Closed by a tap the window is unloaded, whereas CloseWindow with the path alone keeps it
  // loaded and hidden.
  EXPECT_FALSE(windows.GetWindowByPath(UINameConst::UIPopupSet));
}

TEST_F(WindowTest, StackedWindowsShowWhatLiesBelowThem) {
  const WindowInfo plain{.windowType = UIWindowType::Normal, .windowLayer = UIWindowLayer::Tips};
  for (auto* path : {"A", "B", "C"}) {
    Provide(path);
    windows.OpenTollanWindow(path, plain);
  }
  EXPECT_EQ(std::exchange(told, ""), "A.open B.open C.open ");
  // A lies at the bottom, so the windows above it go one by one: C closes and uncovers B, which
  // reloads; B closes and uncovers A, which reloads and is then opened again.
  windows.OpenTollanWindow("A", plain);
  EXPECT_EQ(std::exchange(told, ""), "C.close B.reload B.close A.reload A.open ");
  EXPECT_FALSE(windows.GetWindowByPath("B"));
}

TEST_F(WindowTest, ANoticeAnswersAfterItHasClosed) {
  NoticeUIData notice;
  notice.DescString = "Leave the garden?";
  notice.HasCancelButton = true;
  notice.OKCallback = [] { told += "stays "; };
  // Runs when the old notice is already unloaded. Were it still there, the notice opened here
  // would be the same window, and its closing would take the new question along.
  notice.CancelCallback = [] {
    told += UIManager::Instance().GetWindowByPath(UINameConst::UINotice) ? "still there " : "gone ";
    CommonUtils::OpenCommonConfirmWindow({});
  };
  CommonUtils::OpenCommonConfirmWindow(notice);
  Pass(0.5);
  Press("Root/ButtonGroup/ButtonReturn");
  // The other button is pressed while the notice is closing. Its callback would add "stays " to
  // the text.
  Press("Root/ButtonGroup/ButtonNew");
  Pass(1);
  EXPECT_EQ(told, "gone ") << "the first answer counts";
  EXPECT_TRUE(windows.GetOpenedWindowByPath(UINameConst::UINotice)) << "the answer may ask again";
  // The second notice was asked for without a cancel button and must not show the one that the
  // first had.
  EXPECT_FALSE(Find("Root/ButtonGroup/ButtonReturn")->Active());
}

TEST_F(WindowTest, TheMessageBoxComesAFrameLaterAndAnswersOnce) {
  UIPopupMsgBoxController::PopupInfo info{.content = "Sign out?", .txtOk = "OK", .canBackClose = false};
  // Looks the window up at the moment of the answer, which shows that the box is unloaded before
  // its callback runs.
  info.onButtonOk = [this] { told += windows.GetWindowByPath(UINameConst::UIMsgBox) ? "still there " : "gone "; };
  info.onButtonCancel = [] { told += "cancelled "; };
  UIInterface::Instance().ShowMsgBox(info);
  EXPECT_FALSE(windows.GetWindowByPath(UINameConst::UIMsgBox));
  Pass(0.5);
  // The box has a cancel callback but no text for the button, so the button is hidden. The close
  // button in the corner gives that answer instead, as the end of the test shows.
  EXPECT_FALSE(Find("GeneralPopupContent/ButtonGroup/ButtonCancel")->Active());
  // Back returns true, yet the box stays because canBackClose is false; the OK button can still be
  // pressed afterwards.
  EXPECT_TRUE(windows.Back());
  Press("GeneralPopupContent/ButtonGroup/ButtonOK");
  Pass(0.5);
  EXPECT_EQ(std::exchange(told, ""), "gone ");
  UIInterface::Instance().ShowMsgBox(info);
  Pass(0.5);
  Press("GeneralPopupContent/BgPopupBoand/ButtonClose");
  EXPECT_EQ(told, "cancelled ");
}

TEST_F(WindowTest, TenHintsFlyAndGo) {
  for (int i = 0; i < 11; ++i) Global::ShowHint("Hint " + std::to_string(i));
  auto* window = windows.GetOpenedWindowByPath(UIPublicTextFlyController::kPath);
  ASSERT_TRUE(window);
  // One child is there besides the hints. The eleventh hint doesn't raise the number above ten.
  EXPECT_EQ(window->GetNode()->Children().size(), 1 + 10);
  // The hints last about five seconds: the window is there at 4.9 s and unloaded at 5.1 s.
  Pass(4.9);
  EXPECT_TRUE(windows.GetWindowByPath(UIPublicTextFlyController::kPath));
  Pass(0.2);
  EXPECT_FALSE(windows.GetWindowByPath(UIPublicTextFlyController::kPath));
}

TEST_F(WindowTest, AHintLiesAboveNoticesAndBelowTheRootsAndIsNoWindow) {
  Global::ShowHint("Hint");
  // Counted before the notice opens, while the hint alone is on the screen.
  EXPECT_EQ(windows.GetWindowsCount(), 0);
  EXPECT_EQ(windows.GetCurrentOpenWindowCount(), 0);
  CommonUtils::OpenCommonConfirmWindow({});
  Pass(0.5);
  const auto& root = UIRoot::Instance();
  std::vector orders{Order(UINameConst::UINotice), Order(UIPublicTextFlyController::kPath)};
  for (auto* layer : {root.EffectRoot(), root.GuideRoot(), root.BlackMask()})
    orders.push_back(layer->Get<Canvas>()->order);
  // Finds the first neighbours that don't rise, equal ones included, so reaching the end means
  // that each layer lies strictly above the one before.
  EXPECT_EQ(std::ranges::adjacent_find(orders, std::greater_equal()), orders.end()) << testing::PrintToString(orders);
}

TEST_F(WindowTest, TheSpinnerTakesTouchesBeforeItIsSeen) {
  Provide("Home/UIPopupSet");
  windows.OpenWindow(UINameConst::UIPopupSet);
  Pass(1);
  // Waits 10 s at most and shows its picture after 0.5 s. The checks below come 0.4 s and 0.7 s
  // after this call.
  WaitingManager::Instance().OpenWindow(10, 0.5f, [] {
    told += "time-out ";
    // An error in the callback must not keep the spinner on the screen, or the last tap of this
    // test would not reach the window.
    throw std::runtime_error("no answer");
  });
  told.clear();
  Pass(0.2);
  Press("UIMask");
  Pass(0.2);
  EXPECT_TRUE(windows.GetOpenedWindowByPath(UINameConst::UIPopupSet));
  EXPECT_FALSE(Find("Image")->Active());
  Pass(0.3);
  EXPECT_TRUE(Find("Image")->Active());
  Pass(10);
  EXPECT_EQ(std::exchange(told, ""), "time-out ");
  Press("UIMask");
  Pass(1);
  EXPECT_EQ(told, "t.close ");
}

TEST_F(WindowTest, TabletsHaveTemplatesOfTheirOwn) {
  Provide("Home/UIPopupSet");
  Provide("Home/UIPopupSet_Pad");
  Provide("Merge/MergeMain");
  Provide("Merge/MergeMain_Pad");
  UIWindows::Register("UIPopupSetController", TypeOf<PlainWindow>());
  struct {
    Vec2 screen;
    bool pad, padBoard;
    // The sides have the ratios 1.33, 1.6 and 1.78. The popup takes its tablet template up to 1.6,
    // while the board takes its own only on the first of these screens.
    float scale;
  } cases[] = {{{2048, 1536}, true, true, 0.8f}, {{2560, 1600}, true, false, 0.8f}, {{1920, 1080}, false, false, 1}};
  for (auto& [screen, pad, padBoard, scale] : cases) {
    SetScreen(screen);
    // A window that stays loaded would be returned without asking for its template again, and
    // `asked` would remain empty.
    windows.ClearAllWindows();
    asked.clear();
    EXPECT_EQ(windows.OpenWindow(UINameConst::UIPopupSet)->GetNode()->LocalScale().x, scale);
    windows.OpenWindow(UINameConst::MergeMain);
    EXPECT_EQ(asked.contains("Home/UIPopupSet_Pad"), pad);
    EXPECT_EQ(asked.contains("Merge/MergeMain_Pad"), padBoard);
  }
}

TEST_F(WindowTest, StoriesHideEverythingAndTheHomeScreenCannotBeTouched) {
  Provide("Home/UIHomeMain");
  auto* home = windows.OpenWindow(UINameConst::UIMainHome)->GetNode();
  Pass(1);
  // Hiding comes first, so that the second round checks the way back: the home screen, moved 10000
  // to the side, must return to 0.
  for (const bool show : {false, true}) {
    windows.SetCanvasGroupAlpha(show, true);
    Pass(0.6);
    EXPECT_EQ(home->Get<CanvasGroup>()->alpha, show);
    EXPECT_EQ(home->AnchoredPosition().x, show ? 0 : 10000);
  }
}

TEST_F(WindowTest, WhatPointsAtSomethingStaysOnTheScreen) {
  auto& root = UIRoot::Instance();
  auto* sign = Node::Create("Sign", root.WindowParent());
  sign->SetSize({100, 100});
  struct {
    Vec2 at;
    // The root reaches 384 to the right of its middle and 682.5 below it, and the sign reaches 50
    // from its own. With the margins that leaves 384 - 50 - 10 = 324 and -(682.5 - 50 - 20) =
    // -612.5. The left margin has no effect on a sign that leaves at the right. Touching the edge,
    // as at 334 + 50 = 384, already returns true though nothing moves.
    UIRoot::Margins margins;
    Vec2 to;
    bool moved;
  } cases[] = {{{0, 0}, {}, {0, 0}, false},
               {{334, 0}, {}, {334, 0}, true},  // at the edge
               {{500, -700}, {.bottom = 20, .left = 90, .right = 10}, {324, -612.5f}, true}};
  for (auto& [at, margins, to, moved] : cases) {
    sign->SetAnchoredPosition(at);
    EXPECT_EQ(root.FitUIPos(sign, margins), moved) << at.x;
    EXPECT_NEAR((sign->AnchoredPosition() - to).Length(), 0, 0.01f) << at.x;
  }
  sign->SetAnchoredPosition({});
  // These points count from a corner of the root, where the sign spans 384 - 50 = 334 to 434. The
  // first edge belongs to the area and the second doesn't, so neighbouring areas share no point.
  EXPECT_TRUE(root.IsPointInArea({334, 700}, sign)) << "its left edge";
  EXPECT_FALSE(root.IsPointInArea({434, 700}, sign)) << "its right edge";
  // The sign is 300 from the right edge and 400 from the top. The label is expected 200 away from
  // it, in the same proportion and away from that corner: -120 and -160. The angle is 360 less the
  // 36.87 degrees whose tangent is 120 / 160.
  sign->SetAnchoredPosition({84, 282.5f});
  const BubbleLabelInfo label(sign, root.GetNode());
  EXPECT_EQ(label.area, BubbleLabelInfo::RightTop);
  EXPECT_NEAR((label.LabelPos - Vec3(-120, -160, 0)).Length(), 0, 0.01f);
  EXPECT_NEAR(label.Angle, 323.13f, 0.01f);
}

TEST_F(WindowTest, AnOfferThatHasEndedTellsItsHost) {
  struct Offer : UIPopupExtraView {
    bool CanShow() override { return runs; }
    void Init() override {}
    bool runs = true;
  };
  Offer* offers[3];
  for (auto& offer : offers) {
    offer = Node::Create("Offer", UIRoot::Instance().WindowParent())->Add<Offer>();
    // The offer's place in the array is looked up when the callback runs, so the text names the
    // offer that ended.
    offer->OnViewCanNotShow({offer, [&, offer] { told += std::to_string(std::ranges::find(offers, offer) - offers); }});
  }
  EXPECT_FALSE(UIPopupExtraView::CheckExtraViewOpenState<Offer>());
  // Two offers have ended, but the last one is hidden as well. Only the visible one makes the
  // check true and tells its host.
  offers[1]->runs = offers[2]->runs = false;
  offers[2]->GetNode()->SetActive(false);
  EXPECT_TRUE(UIPopupExtraView::CheckExtraViewOpenState<Offer>());
  EXPECT_EQ(told, "1");
}

TEST_F(WindowTest, APictureKeepsItsShapeInsideItsFrame) {
  auto* frame = Node::Create("Frame", UIRoot::Instance().WindowParent());
  auto* picture = Node::Create("Picture", frame);
  frame->SetSize({600, 400});
  auto* fit = frame->Add<KeepProportionScaleByRectTransform>();
  fit->ControllRect = picture;
  struct {
    Vec2 size;
    float least, scale;
  } cases[] = {{{300, 400}, 0, 1}, {{1200, 2000}, 0, 0.2f}, {{1200, 2001}, 0.5f, 0.5f}};
  // The scale is the smaller of both ratios, raised to MinScale if need be: 600 / 300 and 400 /
  // 400 give 1, and 400 / 2000 gives 0.2. In the last case 400 / 2001 is below 0.5, so the picture
  // stays larger than its frame.
  for (auto& [size, least, scale] : cases) {
    fit->MinScale = least;
    picture->SetSize(size);
    Pass(0.1);
    EXPECT_FLOAT_EQ(picture->LocalScale().x, scale);
  }
}

TEST_F(WindowTest, ARewardCellTellsWhatItHolds) {
  auto* node = LoadAsset<NodeTemplate>("Common/RewardItem")->Create(UIRoot::Instance().WindowParent());
  auto* cell = node->Add<CommonRewardItem>();
  const int item = MergeConfigManager::Instance().MergeItemList.begin()->Id;
  struct {
    int id, count;
    bool tips, shown;
    const char* text;
  } cases[] = {
      {ResourceId::Coin, 1, false, false, "1"}, {ResourceId::Coin, 30, false, true, "30"}, {item, 3, true, true, "3"}};
  // A single piece hides its number, though the text is still filled in. The button for tips
  // belongs to merge items and not to coins.
  for (auto& [id, count, tips, shown, text] : cases) {
    cell->Init({.id = id, .count = count});
    EXPECT_EQ(node->Find("TipsBtn")->Active(), tips);
    EXPECT_EQ(node->Find("Text")->Active(), shown);
    EXPECT_EQ(node->Find("Text")->Get<Text>()->text, text);
    EXPECT_EQ(node->Find("Icon")->Get<Image>()->sprite, UserData::GetResourceIcon(id, UserData::Big));
  }
}

TEST_F(WindowTest, TheTutorialsMaskLetsTouchesThroughAtItsTarget) {
  Provide("Home/UIPopupSet");
  auto* window = windows.OpenWindow(UINameConst::UIPopupSet)->GetNode();
  auto* target = Node::Create("Target", window);
  target->SetSize({100, 40});
  target->SetAnchoredPosition({100, 200});
  target->Add<TouchArea>();
  int pressed = 0;
  target->Add<Button>()->sinks = false;
  target->Get<Button>()->onClick += [&] { ++pressed; };
  auto* mask = Node::Create("Mask", window)->Add<TutorialMask>();
  mask->GetNode()->Stretch();
  Tutorial().RegisterTarget(GuideTargetType::PlayButton, target);
  Global::Guide step{.TargetType = 1, .RayCast = true};
  mask->SetConfig(&step, "");
  EXPECT_FLOAT_EQ(mask->GetRadius(), 60);
  const auto middle = Pointer::Place(target).position;
  // The target itself reaches only 50 to the side. With this child a press at 59 and one at 60.5
  // both lie on something that can be touched, so the mask's radius of 60 alone decides.
  Node::Create("Rim", target)->Add<TouchArea>()->GetNode()->SetSize({200, 200});  // more than the hole
  for (auto [away, through] : {std::pair{59.0f, true}, {60.5f, false}}) {
    pressed = 0;
    Pointer::Press(middle + Vec2{away, 0});
    Pass(1.1);
    EXPECT_EQ(pressed, through) << away;
  }
  // The mask was given the address of `step` and sees this change without another SetConfig, so
  // the step must live as long as the mask uses it.
  step.BlockAll = true;
  pressed = 0;
  Pointer::Press(middle);
  EXPECT_EQ(pressed, 0);
}

// Opens and closes windows at random, also while they open and close.
struct RestlessWindow : UIWindowController {
  static constexpr const char* kPaths[] = {"A", "B", "C"};
  static constexpr WindowInfo kInfos[] = {
      {.addUIMask = true}, {.windowType = UIWindowType::PopupTip}, {.windowLayer = UIWindowLayer::None}};
  // A continuation keeps its index and no reference, as the vector may move its numbers when later
  // closings add to it.
  inline static std::vector<int> answers;  // how often each continuation ran
  inline static int left;                  // of the steps that may still follow from one

  void OnOpenWindow(const Args&) override { Sometimes(); }
  void OnReloadWindow() override { Sometimes(); }
  void OnCloseWindow(bool) override {
    Sometimes();
    if (Random::Range(0, 20) == 0) throw std::runtime_error("restless");
  }
  static void Sometimes() {
    // One chance in eight, as the upper bound is excluded. A step that starts with 20 left allows
    // at most 19 further acts, which ends the recursion through the hooks.
    if (Random::Range(0, 8) == 0 && --left > 0) Act();
  }

  static void Act() {
    auto& windows = UIManager::Instance();
    // Of 60 numbers 20 open a window, 8 open it on the stack, 6 close it, 4 go back, 2 close
    // everything, and the last 20 close with a continuation if the window is loaded.
    const int which = Random::Range(0, 3), how = Random::Range(0, 60);
    const bool destroy = Random::Range(0, 2);
    auto* window = windows.GetWindowByPath(kPaths[which]);
    if (how < 20)
      windows.OpenWindow(kPaths[which]);
    else if (how < 28)
      windows.OpenTollanWindow(kPaths[which], kInfos[which]);
    else if (how < 34)
      windows.CloseWindow(kPaths[which], destroy);
    else if (how < 38)
      windows.Back();
    else if (how == 38)
      windows.ClearAllWindows();
    else if (how == 39)
      windows.CloseAllWindows();
    else if (window) {
      // The entry must exist before the call, since the index is taken from the new size.
      answers.push_back(0);
      window->AnimCloseWindow({window,
                               [index = answers.size() - 1] {
                                 ++answers[index];
                                 Sometimes();
                               }},
                              destroy);
    }
  }
};

TEST_F(WindowTest, WindowsHoldTogetherWhateverOpensAndClosesMeanwhile) {
  for (int i = 0; i < 3; ++i) {
    Provide(RestlessWindow::kPaths[i]);
    UIWindows::Register(std::string(RestlessWindow::kPaths[i]) + "Controller", TypeOf<RestlessWindow>());
    windows.AddWindowMeta(RestlessWindow::kPaths[i], RestlessWindow::kInfos[i]);
  }
  const LogRecorder silence;
  for (int step = 0; step < 20000; ++step) {
    RestlessWindow::left = 20;
    RestlessWindow::Act();
    // Time passes at one step in four only, so several acts fall into the same frame and meet
    // windows that are half open or half closed.
    if (step % 4 == 0) Pass(0.05);
    for (auto* shown : UIRoot::Instance().WindowParent()->Children())
      if (auto window = shown->Get<UIWindow>(); window && shown->Active()) {
        // A visible window that the manager has forgotten, or a second copy under the same name,
        // fails here.
        ASSERT_EQ(windows.GetWindowByPath(window->WindowName()), window.get()) << "step " << step;
      }
  }
  // With nothing left the hooks start no further act, so the clearing below isn't followed by new
  // windows.
  RestlessWindow::left = 0;
  windows.ClearAllWindows();
  // A 0 would be a continuation that was lost, and a 2 one that came twice.
  EXPECT_EQ(std::ranges::count(RestlessWindow::answers, 1), std::ssize(RestlessWindow::answers));
}

}  // namespace
