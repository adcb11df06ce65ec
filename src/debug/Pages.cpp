/*
 * Builds the options, state and camera pages. Commands and new values from the option rows are
 * queued with Later, so they run when the frame's widgets are done, and what a command reports
 * opens in a panel of its own. ShowFPS gathers frame times in Measure and keeps the last rate for
 * Text. CameraPage saves the camera's state on the first Compose and restores it in Exit, so
 * leaving the page has to call Exit.
 */
#include "debug/Pages.h"

#include <imgui.h>

#include <thread>

#include "ads/AdLogicManager.h"
#include "ads/mediation/AdsManager.h"
#include "config/ChangeableConfig.h"
#include "debug/DebugTmpPanelController.h"
#include "debug/ImGuiSheet.h"
#include "debug/Widgets.h"
#include "engine/io/Preferences.h"
#include "framework/DebugRows.h"
#include "framework/scene/CameraManager.h"
#include "net/APIManager.h"
#include "net/AccountManager.h"
#include "sdk/device/WrenlyNativeBridge.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "store/payments/IAPManager.h"

// --- Options ---

namespace {

using Row = DebugRows::Row;

constexpr float kValueColumn = 500;

// Runs the command and gives what it has noted in the log or found wrong. Warnings are for developers alone, and other
// threads have their own tales.
std::string ReportOf(const Callback<void()>& command) {
  const auto report = std::make_shared<std::string>();
  // The former listener is taken out first so that the new one can pass every line on to it. It is
  // put back once the command has run.
  const auto before = Log::Listen({});
  Log::Listen([before, report, thread = std::this_thread::get_id()](Log::Level level, const std::string& line) {
    if (before) before(level, line);
    if (level != Log::Warnings && std::this_thread::get_id() == thread) *report += line + "\n";
  });
  Guarded("debug row", command);
  Log::Listen(before);
  return *report;
}

// A command without a report leaves the panel as it is. One that closes the panel and also reports
// calls closePanel twice, so closePanel has to bear that.
void RunCommand(const Row& row, const Callback<void()>& closePanel) {
  if (row.closes) closePanel();
  const auto report = ReportOf(row.run);
  if (report.empty()) return;
  closePanel();
  DebugTmpPanelController::Open(report);
}

void ComposeCommand(const Row& row, const Callback<void()>& closePanel) {
  // The row is captured by reference and has to live until the queued call, whereas closePanel is
  // copied.
  if (Widgets::Button(row.label, row.name))
    ImGuiSheet::Composing().Later([&row, closePanel] { RunCommand(row, closePanel); });
  Widgets::Hint(row.name);
}

void ComposeValue(const Row& row) {
  Widgets::Label(row.label);
  Widgets::Hint(row.name);
  Json value;
  // A getter that throws shows its message in place of the value, and the remaining rows are still
  // laid out.
  try {
    value = row.get();
  } catch (const std::exception& error) {
    return Widgets::Label(error.what());
  }
  const auto shown = Widgets::Written(*row.kind, value);
  const bool hasLines = shown.find('\n') != std::string::npos;
  // Read-only text of several lines is the one case that does not move to the value column.
  if (row.set || !hasLines) Widgets::Column(kValueColumn);
  if (!row.set) return Widgets::Label(shown);
  if (const auto written = Widgets::Edit(row.name, *row.kind, value))
    ImGuiSheet::Composing().Later([&row, written] { row.set(*written); });
}

}  // namespace

void ComposeOptions(const Callback<void()>& closePanel) {
  std::map<std::string, std::vector<const Row*>> categories;
  for (auto& row : DebugRows::Instance().All()) categories[row.category].push_back(&row);
  auto& sheet = ImGuiSheet::Composing();
  for (auto& [category, rows] : categories) {
    const bool isOpen = ImGui::CollapsingHeader(sheet.Letters(category));
    sheet.NameWidget(category);
    if (!isOpen) continue;
    // A stable sort keeps rows of equal priority in the order in which DebugRows lists them.
    std::ranges::stable_sort(rows, {}, &Row::priority);
    // The category becomes part of the ImGui ids, so that equal names in two categories do not
    // collide.
    ImGui::PushID(category.c_str());
    for (auto* row : rows) {
      if (row->run)
        ComposeCommand(*row, closePanel);
      else
        ComposeValue(*row);
    }
    ImGui::PopID();
  }
}

// --- State ---

std::string StateText() {
  auto& save = StorageManager::Instance();
  std::string text;
  const auto line = [&](std::string_view label, const auto& value) { text += Format("{0}: {1}\n", {label, value}); };
  line("PLAYERID", save.GetStorage<StorageCommon>().playerId());
  line("NETWORK", APIManager::Instance().HasNetwork() ? "True" : "False");
  line("LOGIN", EnumName(AccountManager::Instance().Status()));
  line("LOCAL_VER", save.LocalVersion());
  line("REMOTE_ACK", save.RemoteVersionACK());
  line("REMOTE_LOCAL", save.RemoteVersionSYN());
  line("已拥有商品", IAPManager::Instance().GetOwnedProductsFormatString());  // "products owned"
  line("奖励视频", AdsManager::Instance().RewardVideoStatus());               // "rewarded videos"
  line("插屏广告情况", AdsManager::Instance().InterstitialStatus());          // "interstitials"
  line("广告位曝光次数", AdLogicManager::Instance().ValidShouleTotalCnt);     // "times a video button was seen"
  line("versionName", WrenlyNativeBridge::GetVersionName());
  line("versionCode", WrenlyNativeBridge::GetVersionCode());
  line("group", ChangeableConfig::Instance().GetRemoteStringValue("group"));
  return text;
}

void ShowFPS::Measure(float seconds) {
  seconds_ += seconds;
  ++frames_;
  // The fields start at 30 frames and 1 second, so a first frame of 0.02 seconds already passes
  // and gives 31 / 1.02, about 30.4. After that, a rate covers a little more than one second.
  if (seconds_ <= 1) return;
  rate_ = static_cast<float>(frames_) / seconds_;
  frames_ = 0;
  seconds_ = 0;
}

void ShowFPS::Toggle() {
  isShown_ = !isShown_;
  Preferences::SetInt("CloseFPSSaveKey", isShown_);
}

std::string ShowFPS::Text() const {
  return Format("FPS:{0:f1}\nANDROID_ID:{1}\nDEVICEID:{2}",
                {rate_, WrenlyNativeBridge::getAndroidID(), WrenlyNativeBridge::getDeivceId()});
}

// --- Camera ---

namespace {

// In a second of holding.
struct CameraMove {
  const char* name;
  Vec3 step;  // in the camera's own space
  float degrees = 0;
};
const CameraMove kMoves[] = {
    {"Left", {-1, 0, 0}},   {"Right", {1, 0, 0}}, {"Down", {0, -1, 0}},     {"Up", {0, 1, 0}},
    {"Forward", {0, 0, 1}}, {"Back", {0, 0, -1}}, {"RotateLeft", {}, -100}, {"RotateRight", {}, 100},
};
constexpr int kMovesInARow = 4;

}  // namespace

void CameraPage::Compose() {
  if (!isEntered_) Enter();
  // Enter runs once per visit, so if it finds no camera, this label stays until the page is left
  // and entered again.
  if (!camera_) return Widgets::Label("There is no main camera.");
  auto& node = *camera_->GetNode();
  // Unscaled time keeps the camera moving while the game's time stands still.
  const float seconds = Clock::UnscaledDelta();
  for (auto& move : kMoves) {
    // Entries 0 and 4 begin a new row; the others stay beside their predecessor.
    if ((&move - kMoves) % kMovesInARow != 0) ImGui::SameLine();
    Widgets::Button(move.name, move.name);
    // This asks about the widget laid out last, so it has to follow the button directly. It is
    // true for as long as the button is held.
    if (!ImGui::IsItemActive()) continue;
    // The world rotation turns the step from the camera's axes into the world's. At 0.02 seconds a
    // frame, "Forward" moves by 0.02 units and "RotateRight" turns by 2 degrees.
    node.SetPosition(node.Position() + node.WorldRotation() * (move.step * seconds));
    node.SetLocalRotation(node.LocalRotation() * Quat::FromEuler({0, move.degrees * seconds, 0}));
  }
}

void CameraPage::Enter() {
  isEntered_ = true;
  camera_ = Camera::Main();
  if (!camera_) camera_ = CameraManager::MainCamera();
  if (!camera_) return;
  auto& node = *camera_->GetNode();
  // The state is saved before the node and the camera are switched on below, or Exit would restore
  // the wrong one.
  wasActive_ = node.Active();
  wasEnabled_ = camera_->Enabled();
  position_ = node.Position();
  rotation_ = node.LocalRotation();
  node.SetActive(true);
  camera_->SetEnabled(true);
}

void CameraPage::Exit() {
  // Cleared even when the camera is gone, so that the next Compose enters afresh. Without a
  // camera, nothing else is done.
  isEntered_ = false;
  if (!camera_) return;
  auto& node = *camera_->GetNode();
  node.SetPosition(position_);
  node.SetLocalRotation(rotation_);
  node.SetActive(wasActive_);
  camera_->SetEnabled(wasEnabled_);
  camera_ = nullptr;
}
