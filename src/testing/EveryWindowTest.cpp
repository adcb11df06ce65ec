// Opens every window that the game has, with its samples, and looks at it.
#include "app/localisation/LocalizationManager.h"
#include "engine/draw/Screen.h"
#include "engine/testing/LogRecorder.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Text.h"
#include "merge/balloon/MergeMainBalloon.h"
#include "sdk/ConfigurationController.h"
#include "testing/GameTest.h"
#include "testing/TestServer.h"
#include "ui/UIManager.h"
#include "ui/WindowSamples.h"

namespace {

// Whatever lies in a scrolling area may lie outside of it, and the balloon comes from beyond the edge.
bool Scrolls(const Node* node) { return node->GetInParents<Mask>() || node->GetInParents<MergeMainBalloon>(); }

// What is read or touched lies wholly on the screen, and what is read or pressed clear of a notch. A mere picture, such
// as rays, may reach beyond the edge.
bool IsOutside(const Graphic& graphic) {
  auto* node = graphic.GetNode();
  const bool isText = dynamic_cast<const Text*>(&graphic), isButton = node->Get<Button>() &&
                                                                      !dynamic_cast<const TouchArea*>(&graphic) &&
                                                                      node->Size().y < Screen::kHeight;
  const Rect room = isText || isButton ? Screen::SafeArea() : Rect::Between({}, Screen::Size());
  auto isBeyond = [room = Rect::Between(room.Min() - Vec2(2, 2), room.Max() + Vec2(2, 2))](const Vec3& place) {
    return !room.Contains(Screen::FromWorld(place));
  };
  if (graphic.touchable || isText) return std::ranges::any_of(node->WorldCorners(), isBeyond);
  return isBeyond(node->ToWorld(node->LocalRect().Center()));
}

// A mark on a card that is a button itself must leave room for the card.
bool FitsAFingertip(const Node& button) {
  constexpr float kLeast = 92, kRounding = 0.1f;
  if (button.Parent()->Get<Button>()) return true;
  return std::ranges::any_of(button.AllBelow<Graphic>(false), [](Graphic* part) {
    const auto size = part->GetNode()->Size() * std::max(1.0f, part->GetNode()->LocalScale().x);
    return part->touchable && std::min(size.x, size.y) > kLeast - kRounding;
  });
}

std::string Faults(const UIWindow& window, bool hasData) {
  std::string faults;
  for (auto* graphic : window.GetNode()->AllBelow<Graphic>(false)) {
    auto* node = graphic->GetNode();
    if (!Scrolls(node) && IsOutside(*graphic)) faults += "\n  " + node->Name() + " lies outside the screen";
    if (node->Get<Button>() && !FitsAFingertip(*node)) faults += "\n  " + node->Name() + " is too small for a finger";
    auto* text = dynamic_cast<Text*>(graphic);
    if (text && text->CutOff()) faults += "\n  \"" + text->text + "\" is cut off";
    if (text && hasData && text->text.find("{0") != std::string::npos)
      faults += "\n  \"" + text->text + "\" lacks its values";
  }
  return faults;
}

class EveryWindowTest : public NotStartedTest, public testing::WithParamInterface<std::string_view> {
 protected:
  // With a server, a store and videos, as ./play has them. The phone has no network, so that nobody is asked anything.
  void StartWithAll() {
    server_.emplace();
    UseStandIns();
    Start();
  }

  // Leaves the windows as they were.
  std::string Look(const std::string& path, const Callback<void()>& sample) {
    auto& windows = UIManager::Instance();
    std::map<std::string, bool> loaded;  // and whether it was shown
    for (auto& [other, info] : windows.Table())
      if (windows.GetWindowByPath(other)) loaded[other] = Shows(other);

    const LogRecorder log;
    if (sample)
      sample();
    else if (!Shows(path))
      windows.OpenWindow(path);
    for (int frame = 0; frame < 6; ++frame) Engine::Step(0.1);
    auto* window = windows.GetOpenedWindowByPath(path);
    auto faults = window ? Faults(*window, static_cast<bool>(sample)) : "\n  isn't open: does it need a sample?";
    if (log.errors > 0) faults += "\n" + log.lines;

    for (auto& [other, info] : windows.Table())
      if (Shows(other) && !(loaded.contains(other) && loaded[other]))
        windows.CloseWindow(other, !loaded.contains(other));
    return faults;
  }

  void LookAtAll() {
    int seen = 0;
    for (auto& [path, info] : UIManager::Instance().Table()) {
      if (!HasAsset<NodeTemplate>(path)) continue;
      auto samples = WindowSamples::Instance().Of(path);
      if (samples.empty()) samples.emplace_back();
      for (auto& sample : samples) EXPECT_EQ(Look(path, sample), "") << path << ", " << Screen::Size().x << " wide";
      ++seen;
    }
    EXPECT_GT(seen, 0);
  }

 private:
  std::optional<TestServer> server_;
};

TEST_P(EveryWindowTest, FitsItsScreen) {
  StartWithAll();
  SetLanguage(GetParam());
  for (const Vec2 screen : {Vec2{768, 1365}, Vec2{1536, 2048}}) {
    SetScreen(screen);
    LookAtAll();
  }
}

TEST_F(EveryWindowTest, FitsItsScreenInAReleaseWithoutServerStoreAndVideosToo) {
  auto& settings = ConfigurationController::Instance();
  settings.version = VersionStatus::RELEASE;
  settings.API_Server_URL_Release = "";
  Start();
  for (auto* language : {"en", "de", "ru", "fr"}) {
    SetLanguage(language);
    LookAtAll();
  }
}

TEST_F(EveryWindowTest, KeepsClearOfTheNotch) {
  StartWithAll();
  SetScreen({1170, 2532});
  SetNotch(141, 102);
  LookAtAll();
  GoHome();
  EXPECT_EQ(Look(std::string(UINameConst::UIMainHome), {}), "");
  SetScreen({1536, 2048});
  SetNotch(48, 40);
  LookAtAll();
}

INSTANTIATE_TEST_SUITE_P(In, EveryWindowTest, testing::ValuesIn(LocalizationManager::supportedLocale),
                         [](auto& test) { return std::string(test.param); });

}  // namespace
