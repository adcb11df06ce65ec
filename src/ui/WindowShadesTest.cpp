/*
 * Opens two popups over white paper and reads single pixels of small screenshots, to check that
 * the darkness behind windows keeps one depth and that a window vanishes under the reward popup.
 * The fixture stages the paper and serves both windows before a test begins. The tests then let
 * time pass and compare the light in a corner, or a pixel of a window, with a value measured
 * earlier in the same test.
 */
#include "app/UserData.h"
#include "economy/rewards/CommonRewardManager.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Template.h"
#include "ui/ServeWindow.h"
#include "ui/StageFixture.h"
#include "ui/popups/WaitingManager.h"

namespace {

// White paper lies behind the windows, so a pixel tells how much light the shades leave.
class WindowShadesTest : public StageTest {
 protected:
  static constexpr int kWidth = 18, kHeight = 32;  // of the pictures that are taken

  WindowShadesTest() {
    Stage(R"(<Image name="Paper" anchors="fill" sprite="UI/Pixel"/>)");
    for (auto* path : {"First", "Second"}) {
      Provide(path, ParseTemplate(R"(<Use template="Common/Popup" name="Plain">
          <Node name="Root"><Use template="Common/GreenButton" name="Button" size="500 400"/></Node></Use>)",
                                  path));
      ServeWindow<UIWindowController>(path);
    }
  }

  static std::uint32_t PixelAt(int x, int y) {
    return Renderer::Screenshot(kWidth, kHeight)->pixels[static_cast<std::size_t>(y * kWidth + x)];
  }
  static int LightInCorner() { return static_cast<int>(PixelAt(1, 1) >> 16 & 255); }
  static bool IsMiddleGreen() {
    const auto pixel = PixelAt(kWidth / 2, kHeight / 2);
    // A gray button has nearly equal channels and fails here, as green must lead red by more than
    // 50 and blue by more than 20.
    return (pixel >> 8 & 255) > (pixel >> 16 & 255) + 50 && (pixel >> 8 & 255) > (pixel & 255) + 20;
  }
  // Thirty frames are half a second, longer than the 0.2 s hold and the 0.12 s fade of
  // WindowShades together, so a lapse between two windows would show as a lighter frame.
  void ExpectSteadyLight(int light, const char* when) {
    for (int frame = 0; frame < 30; ++frame) {
      Pass(1.0 / 60);
      ASSERT_NEAR(LightInCorner(), light, 4) << when << ", frame " << frame;
    }
  }
};

TEST_F(WindowShadesTest, TheShadeIsEquallyDeepUnderOneWindowUnderSeveralAndBetweenTwo) {
  const int paper = LightInCorner();
  auto* first = Open("First");
  Pass(0.5);
  const int shaded = LightInCorner();
  ASSERT_LT(shaded, paper / 2);

  Ref<UIWindow> second;
  first->AnimCloseWindow([&] { second = UIManager::Instance().OpenWindow("Second"); });
  ExpectSteadyLight(shaded, "one follows the other");
  first = UIManager::Instance().OpenWindow("First");
  ExpectSteadyLight(shaded, "one over the other");
  WaitingManager::Instance().OpenWindow(10, 0);
  ExpectSteadyLight(shaded, "the spinner over both");
  WaitingManager::Instance().CloseWindow();
  first->AnimCloseWindow();
  ExpectSteadyLight(shaded, "the upper one goes");

  second->AnimCloseWindow();
  // The spare shade holds for 0.2 s and is gone 0.12 s later, so 0.4 s leaves a little room.
  Pass(0.4);
  EXPECT_EQ(LightInCorner(), paper);
}

TEST_F(WindowShadesTest, AWindowIsHiddenUnderTheRewardPopupAndItsButtonIsGrayWhileTouchesAreOff) {
  Open("First");
  Pass(0.5);
  ASSERT_TRUE(IsMiddleGreen());
  {
    const InputBlock block;
    Pass(0.1);
    EXPECT_FALSE(IsMiddleGreen());
  }
  Pass(0.1);
  EXPECT_TRUE(IsMiddleGreen());

  auto besideTheCards = [] { return PixelAt(3, kHeight / 2 + 5); };
  const auto before = besideTheCards();
  CommonRewardManager::Instance().PopRoomBoxReward({{ResourceId::Coin, 1}});
  Pass(0.2);
  EXPECT_EQ(besideTheCards(), PixelAt(1, 1));
  UIManager::Instance().CloseWindow(UINameConst::UIPopupReward, true);
  Pass(0.1);
  EXPECT_EQ(besideTheCards(), before);
}

}  // namespace
