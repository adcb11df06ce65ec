/*
 * Starts the game in a setting of its own, drives it by stepping frames and clears up afterwards.
 * Preferences, folders, clock and random seed are set before StartGame, so that the start already
 * runs with them. Calls that open or rebuild something let some time pass before they return, so
 * the next call meets a settled screen. The state they set is global to the process, so two Trials
 * can't live side by side.
 */
#include "debug/Trial.h"

#include <unistd.h>

#include <charconv>
#include <filesystem>
#include <stdexcept>

#include "app/MyMain.h"
#include "engine/Files.h"
#include "engine/Preferences.h"
#include "engine/Random.h"
#include "engine/Renderer.h"
#include "engine/Screen.h"
#include "framework/StringExtension.h"
#include "merge/MergeMainController.h"
#include "sdk/StorageManager.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"

namespace {
// The process id keeps programs that run at once apart, and gives the destructor the same folder
// as the constructor.
std::string TrialFolder() {
  return std::filesystem::temp_directory_path() / ("quillbarrow-" + std::to_string(getpid()));
}
}  // namespace

Trial::Trial() {
  Preferences::Open("");
  Preferences::DeleteAll();
  Files::SetFolders(TrialFolder(), Files::ShippedFolder());
  // A fixed morning and a fixed seed let each Trial begin alike.
  Clock::SetUtcMs(Clock::FromLocal({.year = 2026, .month = 5, .day = 4, .hour = 10}));
  Random::Seed(1);
  StartGame();
  Pass(0.5);
}

// The game ends while its folder is still there. The screen's size is global and SetScreen may
// have changed it, so it is put back for whoever comes next.
Trial::~Trial() {
  EndGame();
  Screen::SetSize({Screen::kWidth, Screen::kHeight});
  // With an error code remove_all reports a failure instead of throwing, which a destructor must
  // not do.
  std::error_code error;
  std::filesystem::remove_all(TrialFolder(), error);
}

void Trial::Pass(double seconds) {
  // Stopping at half a frame absorbs rounding: 0.5 seconds are 30 steps, and a tiny remainder
  // doesn't add another.
  for (double left = seconds; left > Pointer::kFrame / 2; left -= Pointer::kFrame) Engine::Step(Pointer::kFrame);
}

// Clock and preferences stay as they are, unlike in a new Trial.
void Trial::Restart() {
  EndGame();
  StartGame();
  Pass(0.5);
}

void Trial::SetClock(const CalendarTime& local) { Clock::SetUtcMs(Clock::FromLocal(local)); }

void Trial::SetScreen(Vec2 pixels) {
  Screen::SetSize(pixels);
  Pass(0.1);
}

UIWindow* Trial::Open(std::string_view window, const Args& args) {
  auto* opened = UIManager::Instance().OpenWindow(window, args);
  if (!opened) throw std::runtime_error("no window opens as " + std::string(window));
  Pass(0.6);  // until it has appeared and a tap beside it counts
  return opened;
}

Node* Trial::Find(std::string_view path) const {
  auto windows = UIRoot::Instance().WindowParent()->Children();
  // Highest order first. Each child of the window parent must have a Canvas, since its order is
  // read unchecked.
  std::ranges::stable_sort(windows, std::greater(), [](Node* window) { return window->Get<Canvas>()->order; });
  for (auto* window : windows)
    if (window->ActiveInScene())
      if (auto found = window->Find(path)) return found.get();
  if (auto found = Engine::Find(path)) return found.get();
  throw std::runtime_error("nothing on the screen is called " + std::string(path));
}

Pointer::Place Trial::At(std::string_view path) const {
  constexpr std::string_view kCell = "cell ";
  if (!path.starts_with(kCell)) return Find(path);
  auto* screen = MergeMainController::Instance();
  if (!screen) throw std::runtime_error("the merge screen is closed");
  auto& board = screen->Board();
  return Input::PositionOf(board.mContent(), board.IndexToPos(StringExtension::ToInt(path.substr(kCell.size()))));
}

void Trial::Screenshot(const std::string& file) {
  const auto size = Screen::Size();
  if (!Renderer::SavePng(*Renderer::Screenshot(static_cast<int>(size.x), static_cast<int>(size.y)), file))
    throw std::runtime_error("the picture can't be written to " + file);
}

Json Trial::Saved(std::string_view path) const {
  const auto save = Json::Parse(StorageManager::Instance().ToJson());
  auto* value = &save;
  // For "a.0" the rounds read "a" and "0", then begin passes the end of the path.
  for (std::size_t begin = 0; begin <= path.size();) {
    const auto end = std::min(path.find('.', begin), path.size());
    const auto member = path.substr(begin, end - begin);
    std::size_t index = 0;
    // A number is an index only inside a list. In an object, "31" is looked up as a key.
    if (value->IsList() && std::from_chars(member.begin(), member.end(), index).ec == std::errc())
      value = &(*value)[index];
    else
      value = &(*value)[member];
    begin = end + 1;
  }
  return *value;
}
