#pragma once
// A settled player for whom the tutorial and the stories go on, with rows of the test's own.

#include "testing/GameTest.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

class StoryFixture : public NotStartedTest {
 protected:
  // Tables of the global document by their keys; the others stay as they are shipped.
  void Begin(const std::map<std::string, std::string>& tables = {}) {
    constexpr std::string_view kDocument = "configs/global/globalconfig";
    Launch();
    auto document = LoadAsset<TextAsset>(kDocument)->text;
    End();
    for (auto& [key, rows] : tables) {
      const auto name = '"' + key + '"';
      document.insert(document.find(name + ':') + name.size(), ": [" + rows + "], \"shipped " + key + '"');
    }
    Write(kDocument, document);
    Start();
  }
  void Start() override {
    NotStartedTest::Start();
    Tutorial().isOn = StoryHooks::Instance().isOn = true;
  }

  static int Step() { return Tutorial().CurrentConfig() ? Tutorial().CurrentConfig()->Id : 0; }
  int ShownStep() const { return Shows(UINameConst::UIGuidePortrait) ? Step() : 0; }
  static float AlphaOf(Node& node) { return node.Get<CanvasGroup>() ? node.Get<CanvasGroup>()->alpha : 1; }
  static float WindowsAlpha() {
    return AlphaOf(*UIManager::Instance().GetWindowByPath(UINameConst::UICurrencyGroup)->GetNode());
  }
};
