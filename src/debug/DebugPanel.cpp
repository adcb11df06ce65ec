/*
 * Draws the testers' panel anew in each frame in one of two forms: a small trigger with an
 * optional frame rate, or a sheet of tabs. The flag isOpen_ alone chooses the form, and the
 * trigger, F1, the Close tab and the rows that close the panel all change it through SetOpen, so
 * that closing also leaves the free camera. Widgets are named right after they are drawn, which is
 * how tests find and press them.
 */
#include "debug/DebugPanel.h"

#include <imgui.h>

#include "app/SceneFsm.h"
#include "debug/InGameMemInspector.h"
#include "debug/Widgets.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Input.h"
#include "framework/DebugRows.h"
#include "sdk/ConfigurationController.h"
#include "ui/UIRoot.h"

namespace {

constexpr int kOrder = UIRoot::kBlackMaskOrder + 1000;
constexpr Vec2 kTriggerSize{110, 20};  // it stays above the energy bar
constexpr float kCameraPageHeight = 330;
constexpr ImGuiWindowFlags kPlain = ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoMove;

// In layout units from the top: what a notch leaves free.
float SafeTop() { return (Screen::Size().y - Screen::SafeArea().Max().y) / Screen::PixelsPerUnit(); }

}  // namespace

bool DebugPanel::MayBeInstalled() { return ConfigurationController::Instance().version != VersionStatus::RELEASE; }

DebugPanel& DebugPanel::Install() {
  if (instance_) return *instance_;
  auto* canvas = Node::Create("DebugPanel");
  canvas->KeepAcrossScenes();
  canvas->Add<Canvas>()->SetOrder(kOrder);
  auto* sheet = Node::Create("Sheet", canvas);
  sheet->Stretch();
  instance_ = sheet->Add<DebugPanel>();
  return *instance_;
}

// Exit runs here even if the camera page was never entered, and again in each frame that shows
// another page, so it must bear repeated calls.
void DebugPanel::SetOpen(bool isOpen) {
  isOpen_ = isOpen;
  if (!isOpen) camera_.Exit();
}

void DebugPanel::Awake() {
  // The base makes the ImGui context, so it goes first.
  ImGuiSheet::Awake();
  Input::onKey += {this, &DebugPanel::OnHotKey};
  // A letter that is new to the font shows as "?" for a frame.
  for (auto& row : DebugRows::Instance().All()) Letters(row.category + row.label);
}

void DebugPanel::Compose() {
  // Unscaled time keeps the rate right while the game's clock is slowed or stopped.
  fps_.Measure(Clock::UnscaledDelta());
  if (isOpen_)
    ComposePanel();
  else
    ComposeTrigger();
}

bool DebugPanel::Covers(Vec2 local) const {
  // Local places have their origin in the middle with y upwards, so a width of 110 spans -55 to
  // 55. ComposeTrigger places the same rectangle from the top left; the two must change together.
  const Rect trigger{-kTriggerSize.x / 2, Bounds().Max().y - SafeTop() - kTriggerSize.y, kTriggerSize.x,
                     kTriggerSize.y};
  // An open panel takes touches on the whole sheet, also below the camera page, whose window is
  // only 330 high.
  return isOpen_ || trigger.Contains(local);
}

void DebugPanel::ComposeTrigger() {
  ImGui::SetNextWindowPos({(Screen::LayoutSize().x - kTriggerSize.x) / 2, SafeTop()});
  ImGui::PushStyleVar(ImGuiStyleVar_WindowPadding, {0, 0});
  ImGui::Begin("Trigger", nullptr, kPlain | ImGuiWindowFlags_NoBackground | ImGuiWindowFlags_AlwaysAutoResize);
  ImGui::PushStyleColor(ImGuiCol_Button, IM_COL32(30, 50, 90, 220));
  if (ImGui::Button("##Trigger", {kTriggerSize.x, kTriggerSize.y})) SetOpen(true);
  ImGui::PopStyleColor();
  NameWidget("Trigger");
  ImGui::End();
  ImGui::PopStyleVar();

  if (!fps_.IsShown()) return;
  ImGui::SetNextWindowPos({0, SafeTop() + 100});
  ImGui::SetNextWindowBgAlpha(0.5f);
  ImGui::Begin("FPS", nullptr, kPlain | ImGuiWindowFlags_NoInputs | ImGuiWindowFlags_AlwaysAutoResize);
  ImGui::TextUnformatted(fps_.Text().c_str());
  ImGui::End();
}

void DebugPanel::ComposePanel() {
  const auto screen = Screen::LayoutSize();
  const float height = camera_.IsEntered() ? kCameraPageHeight : screen.y - SafeTop();
  BeginWindow("Panel", {0, SafeTop(), screen.x, height});
  ImGui::BeginTabBar("Pages");

  if (BeginPage("Options")) {
    if (SceneFsm::Instance().ClientInited)
      ComposeOptions({this, [this] { SetOpen(false); }});
    else
      Widgets::Label("The options come when loading has ended.");
    EndPage();
  }
  if (BeginPage("Inspector")) {
    InGameMemInspector::SetOn(true);
    InGameMemInspector::Instance().Compose();
    EndPage();
  }
  if (BeginPage("State")) {
    if (Widgets::Button("FPS", "FPS")) fps_.Toggle();
    Widgets::Label(StateText());
    EndPage();
  }
  if (BeginPage("Camera")) {
    camera_.Compose();
    EndPage();
  } else {
    camera_.Exit();
  }

  if (ImGui::TabItemButton("Close", ImGuiTabItemFlags_Trailing)) SetOpen(false);
  NameWidget("Close");
  ImGui::EndTabBar();
  EndWindow();
}

// True means that the page is open and EndPage must follow; on false it must not, since ImGui
// wants EndTabItem only for a tab that is shown.
bool DebugPanel::BeginPage(const std::string& title) {
  const bool isShown = ImGui::BeginTabItem(title.c_str());
  // NameWidget reads the last item, so it comes before the child window begins.
  NameWidget(title);
  if (!isShown) return false;
  ImGui::BeginChild(title.c_str());
  ScrollByDrag();
  return true;
}

void DebugPanel::EndPage() {
  ImGui::EndChild();
  ImGui::EndTabItem();
}

void DebugPanel::OnHotKey(const std::string& key) {
  if (key == "F1") SetOpen(!isOpen_);
}
