// Opens every window that the game has, with its samples, and looks at it.
#include "app/localisation/LocalizationManager.h"
#include "debug/GameTest.h"
#include "engine/LogRecorder.h"
#include "engine/Screen.h"
#include "engine/ui/Text.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"

namespace {

// Whatever lies in a scrolling area may lie outside of it.
bool Scrolls(const Node* node) { return static_cast<bool>(node->GetInParents<Mask>()); }

// What is read or touched lies wholly on the screen. A mere picture, such as rays, may reach beyond its edge.
bool IsOutside(const Graphic& graphic) {
  // Places are measured from the middle of the screen, with one unit of tolerance. On a layout 768
  // wide the limit is 385 to either side, so 385 still passes and 386 doesn't.
  auto isBeyond = [size = Screen::LayoutSize() / 2 + Vec2{1, 1}](const Vec3& place) {
    const auto at = UIRoot::Instance().GetNode()->ToLocal(place);
    return std::abs(at.x) > size.x || std::abs(at.y) > size.y;
  };
  auto* node = graphic.GetNode();
  if (graphic.touchable || dynamic_cast<const Text*>(&graphic))
    return std::ranges::any_of(node->WorldCorners(), isBeyond);
  return isBeyond(node->ToWorld(node->LocalRect().Center()));
}

std::string Faults(const UIWindow& window, bool hasData) {
  std::string faults;
  for (auto* graphic : window.GetNode()->AllBelow<Graphic>(false)) {
    auto* node = graphic->GetNode();
    // Scrolled parts are spared only this check; their texts must still not be cut off.
    if (!Scrolls(node) && IsOutside(*graphic)) faults += "\n  " + node->Name() + " lies outside the screen";
    auto* text = dynamic_cast<Text*>(graphic);
    if (text && text->CutOff()) faults += "\n  \"" + text->text + "\" is cut off";
    // A "{0" left in a text is a placeholder that got no value. It counts only with a sample, as a
    // window opened without arguments has nothing to fill it with.
    if (text && hasData && text->text.find("{0") != std::string::npos)
      faults += "\n  \"" + text->text + "\" lacks its values";
  }
  return faults;
}

class EveryWindowTest : public GameTest, public testing::WithParamInterface<std::string_view> {
 protected:
  // Leaves the windows as they were.
  std::string Look(const std::string& path, const Callback<void()>& sample) {
    std::map<std::string, bool> loaded;  // and whether it was shown
    for (auto& [other, info] : windows.Table())
      if (windows.GetWindowByPath(other)) loaded[other] = Shows(other);

    // Recording starts just before the window opens, so earlier errors aren't blamed on it.
    const LogRecorder log;
    if (sample)
      sample();
    else if (!Shows(path))
      windows.OpenWindow(path);
    // Six steps give the window 0.6 seconds to open and settle.
    for (int frame = 0; frame < 6; ++frame) Engine::Step(0.1);
    auto* window = windows.GetOpenedWindowByPath(path);
    auto faults = window ? Faults(*window, static_cast<bool>(sample)) : "\n  isn't open: does it need a sample?";
    if (log.errors > 0) faults += "\n" + log.lines;

    // A sample may open other windows besides its own. Whatever is shown now but wasn't before is
    // closed, and the second argument is true just for those that weren't loaded before.
    for (auto& [other, info] : windows.Table())
      if (Shows(other) && !(loaded.contains(other) && loaded[other]))
        windows.CloseWindow(other, !loaded.contains(other));
    return faults;
  }

  UIManager& windows = UIManager::Instance();
};

TEST_P(EveryWindowTest, FitsItsScreen) {
  SetLanguage(GetParam());
  int seen = 0;
  for (const Vec2 screen : {Vec2{768, 1365}, Vec2{1536, 2048}}) {
    SetScreen(screen);
    for (auto& [path, info] : windows.Table()) {
      if (!HasAsset<NodeTemplate>(path)) continue;
      auto samples = WindowSamples::Instance().Of(path);
      // A window without samples gets one empty callback, which makes Look open it without
      // arguments.
      if (samples.empty()) samples.emplace_back();
      for (auto& sample : samples) EXPECT_EQ(Look(path, sample), "") << path << ", " << screen.x << " wide";
      ++seen;
    }
  }
  // Guards against a pass in which no window had a template and nothing was looked at.
  EXPECT_GT(seen, 0);
}

// Each locale is a test of its own, named after it.
INSTANTIATE_TEST_SUITE_P(In, EveryWindowTest, testing::ValuesIn(LocalizationManager::supportedLocale),
                         [](auto& test) { return std::string(test.param); });

}  // namespace
