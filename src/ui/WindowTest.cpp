#include <set>

#include "assets/ResourcesManager.h"
#include "debug/GameTest.h"
#include "engine/Screen.h"
#include "engine/Template.h"
#include "framework/CommonUtils.h"
#include "ui/UIManager.h"
#include "ui/UIPopupNoticeController.h"
#include "ui/UIRoot.h"
#include "ui/WaitingManager.h"

namespace {

std::string told;

// Stands for windows that this test gives an empty template.
struct PlainWindow : UIWindowController {
  void OnOpenWindow(const Args&) override { told += Tag() + "open "; }
  void OnReloadWindow() override { told += Tag() + "reload "; }
  void OnCloseWindow(bool) override { told += Tag() + "close "; }
  std::string Tag() const { return WindowName().substr(WindowName().size() - 1) + "."; }
};

class WindowTest : public GameTest, private AssetSource {
 protected:
  WindowTest() {
    SetAssetSource(this);
    windows.ClearAllWindows();
    told.clear();
  }
  ~WindowTest() override { SetAssetSource(&ResourcesManager::Instance()); }

  void Provide(const std::string& path) {
    templates_[path] = ParseTemplate(R"(<Node name="Plain" anchors="fill"><Animator clips="Common/Window"/><Node name="Root"/></Node>)", path);
    UIWindows::Register(path.substr(path.rfind('/') + 1) + "Controller", TypeOf<PlainWindow>());
  }
  int Order(std::string_view path) { return windows.GetOpenedWindowByPath(path)->GetCanvas().order; }

  UIManager& windows = UIManager::Instance();
  std::set<std::string, std::less<>> asked;  // what was loaded

 private:
  std::shared_ptr<Asset> Load(std::string_view path, std::string_view kind) override {
    asked.emplace(path);
    auto found = templates_.find(path);
    return found != templates_.end() ? found->second : ResourcesManager::Instance().Load(path, kind);
  }
  bool Has(std::string_view path, std::string_view kind) override {
    return templates_.contains(path) || ResourcesManager::Instance().Has(path, kind);
  }
  std::map<std::string, std::shared_ptr<Asset>, std::less<>> templates_;
};

TEST_F(WindowTest, LayersStandInTheirOrderAndOpenWindowsOpenAgain) {
  for (auto path : {UINameConst::UIMainHome, UINameConst::UICurrencyGroup, UINameConst::UIPopupSet}) Provide(std::string(path));
  windows.OpenWindow(UINameConst::UIPopupSet);
  auto* home = windows.OpenWindow(UINameConst::UIMainHome);
  windows.OpenWindow(UINameConst::UICurrencyGroup);
  windows.OpenWindow(UINameConst::UINotice);
  EXPECT_EQ(Order(UINameConst::UIMainHome), 5);
  EXPECT_EQ(Order(UINameConst::UICurrencyGroup), 15);
  EXPECT_EQ(Order(UINameConst::UIPopupSet), 25);
  EXPECT_EQ(Order(UINameConst::UINotice), 35);

  EXPECT_EQ(windows.OpenWindow(UINameConst::UIMainHome), home);
  EXPECT_TRUE(windows.CloseWindow(UINameConst::UIMainHome));
  EXPECT_FALSE(windows.GetOpenedWindowByPath(UINameConst::UIMainHome));
  EXPECT_EQ(windows.GetWindowByPath(UINameConst::UIMainHome), home) << "a hidden window stays loaded";
  EXPECT_FALSE(windows.CloseWindow(UINameConst::UIMsgBox));
  EXPECT_EQ(windows.OpenWindow("Home/UINowhere"), nullptr);
}

TEST_F(WindowTest, ATapBesideAWindowClosesItOnceItHasAppeared) {
  Provide("Home/UIPopupSet");
  windows.OpenWindow(UINameConst::UIPopupSet);
  Pass(0.3);
  Press("UIMask");
  Pass(0.3);
  ASSERT_TRUE(windows.GetOpenedWindowByPath(UINameConst::UIPopupSet));
  Pass(1);  // the mask rests for a moment after each tap
  Press("UIMask");
  EXPECT_TRUE(windows.GetOpenedWindowByPath(UINameConst::UIPopupSet)) << "it disappears first";
  Pass(0.5);
  EXPECT_FALSE(windows.GetWindowByPath(UINameConst::UIPopupSet));
}

TEST_F(WindowTest, StackedWindowsShowWhatLiesBelowThem) {
  const WindowInfo plain{.windowType = UIWindowType::Normal, .windowLayer = UIWindowLayer::Tips};
  for (auto* path : {"A", "B", "C"}) {
    Provide(path);
    windows.OpenTollanWindow(path, plain);
  }
  EXPECT_EQ(std::exchange(told, ""), "A.open B.open C.open ");
  windows.OpenTollanWindow("A", plain);
  EXPECT_EQ(std::exchange(told, ""), "C.close B.reload B.close A.reload A.open ");
  EXPECT_FALSE(windows.GetWindowByPath("B"));
}

TEST_F(WindowTest, ANoticeAnswersAfterItHasClosed) {
  NoticeUIData notice;
  notice.DescString = "Leave the garden?";
  notice.HasCancelButton = true;
  notice.CancelCallback = [] {
    told += UIManager::Instance().GetWindowByPath(UINameConst::UINotice) ? "still there " : "gone ";
    CommonUtils::OpenCommonConfirmWindow({});
  };
  CommonUtils::OpenCommonConfirmWindow(notice);
  Pass(0.5);
  Press("Root/ButtonGroup/ButtonReturn");
  Pass(1);
  EXPECT_EQ(told, "gone ");
  EXPECT_TRUE(windows.GetOpenedWindowByPath(UINameConst::UINotice)) << "the answer may ask again";
  EXPECT_FALSE(Find("Root/ButtonGroup/ButtonReturn")->Active());
}

TEST_F(WindowTest, TheSpinnerTakesTouchesBeforeItIsSeen) {
  Provide("Home/UIPopupSet");
  windows.OpenWindow(UINameConst::UIPopupSet);
  Pass(1);
  WaitingManager::Instance().OpenWindow(10, 0.5f, [] { told += "time-out "; });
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
  struct { Vec2 screen; bool pad, padBoard; float scale; } cases[] = {
      {{2048, 1536}, true, true, 0.8f}, {{2560, 1600}, true, false, 0.8f}, {{1920, 1080}, false, false, 1}};
  for (auto& [screen, pad, padBoard, scale] : cases) {
    SetScreen(screen);
    windows.ClearAllWindows();
    asked.clear();
    EXPECT_EQ(windows.OpenWindow(UINameConst::UIPopupSet)->GetNode()->LocalScale().x, scale);
    windows.OpenWindow(UINameConst::MergeMain);
    EXPECT_EQ(asked.contains("Home/UIPopupSet_Pad"), pad);
    EXPECT_EQ(asked.contains("Merge/MergeMain_Pad"), padBoard);
  }
}

}  // namespace
