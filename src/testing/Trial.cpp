/*
 * Runs the game inside the test's own process, in a temporary data folder and from a fixed date
 * and random seed, and plays it by stepping the engine. Launch prepares a game up to its first
 * frame, GoIn leads the player through the opening windows, and Restart, Kill and SwitchPhone end
 * one game and start the next on the disk it should find. Waiting goes through PassUntil, which
 * runs frames until a condition holds or the time is used up. Assets are asked for here first, so
 * a test can put its own in place of the shipped ones.
 */
#include "testing/Trial.h"

#include <unistd.h>

#include <charconv>
#include <filesystem>
#include <stdexcept>

#include "activity/ActivityManager.h"
#include "app/MyMain.h"
#include "app/PrivacyModel.h"
#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "app/audio/AudioPlayer.h"
#include "app/localisation/LocalizationManager.h"
#include "assets/ResourcesManager.h"
#include "assets/versions/VersionManager.h"
#include "decoration/DecorationHooks.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "engine/core/Random.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "engine/scene/Input.h"
#include "engine/testing/WorkerPace.h"
#include "framework/DebugRows.h"
#include "framework/text/StringExtension.h"
#include "platform/NamedDevice.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageGlobal.h"
#include "story/MergeGuideLogic.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/guide/Guide.h"
#include "ui/popups/AutoPopUIManager.h"

namespace {

namespace fs = std::filesystem;

constexpr auto kStandIns = "QUILLBARROW_STAND_INS";

// Takes away what would disturb a settled player, at each start before the first frame. The tables aren't loaded yet:
// what needs them joins SceneHooks::onReady here.
void Settle() {
  StorageManager::Instance().GetStorage<StorageGlobal>().isFirstLogin = true;    // has been here before
  if (auto& versions = VersionManager::Instance(); versions.IsFirstInstall()) {  // and spares each test the copying
    versions.SaveInitialVersionFileToDownloadPath();
    versions.SetInitialPacketExported();
  }
  Tutorial().isOn = StoryHooks::Instance().isOn = false;
  // The popups are registered with a condition that is never met.
  for (auto* popup :
       {"UIDailyBonusController.CanShowUI", "UIDailyRVController.CanShowUI", "UIPopupRateUsController.CanShowUI"})
    AutoPopUIManager::Instance().Add(popup, [] { return false; }, {});
}

bool IsOnBoard() { return SceneFsm::Instance().GetCurrSceneType() == StatusType::Game; }
bool IsAtHome() { return SceneFsm::Instance().IsInSceneHome(); }
// While the game changes between board and home neither holds, and Await waits for that to pass.
bool HasArrived() { return IsOnBoard() || IsAtHome(); }

std::string Lower(std::string_view path) {
  std::string lower(path);
  // The cast matters: std::tolower is undefined for negative values, which a plain char can have.
  for (auto& letter : lower) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  return lower;
}

void SavePicture(const Texture& picture, const std::string& file) {
  if (!Renderer::SavePng(picture, file)) throw std::runtime_error("the picture can't be written to " + file);
}

}  // namespace

// The folder's name carries the process id, so tests that run side by side don't share a disk, and
// what an earlier process with the same id left is removed first. Date, seed, language and missing
// network are set here so that runs begin alike.
Trial::Trial(Player player, Beginning beginning)
    : player_(player), firstFolder_(fs::temp_directory_path() / ("quillbarrow-" + std::to_string(getpid()))) {
  fs::remove_all(folder_);
  Files::SetFolders(folder_, Files::ShippedFolder());
  OpenPreferences();
  Device::Get().language = "en";
  Device::Get().reachability = Reachability::None;
  SetClock({.year = 2026, .month = 5, .day = 4, .hour = 10});
  Clock::SetServerMs(Clock::UtcMs());
  Random::Seed(1);
  // Named in full because a constructor doesn't reach a derived class's version of Start.
  if (beginning == Started) Trial::Start();
}

Trial::~Trial() {
  EndGame();
  // The asset source was this object, so it has to be taken back before the object is gone.
  SetAssetSource(nullptr);
  Preferences::Open("");
  unsetenv(kStandIns);
  // Device, screen and notch are shared by the whole process and go back to what the next test
  // expects.
  Device::Get() = machine_;
  Screen::SetReference({Screen::kWidth, Screen::kHeight});
  Screen::SetSize({Screen::kWidth, Screen::kHeight});
  notch_ = chin_ = 0;
  ShowNotch();
  std::error_code error;
  fs::remove_all(firstFolder_, error);
}

// --- The game's life ---

void Trial::Launch() {
  // Who has settled has agreed to the privacy policy, also where a test names a server only later.
  if (player_ == Settled) Preferences::SetInt("GDPR", 1);
  StartGame();
  ResourcesManager::Instance();
  // From here on assets are asked for through Load and Has below, which fall back on the
  // ResourcesManager.
  SetAssetSource(this);
  if (player_ == Settled) Settle();
  // Events begun by StartEvent begin again with each later game of this Trial.
  SceneHooks::Instance().loading.onServices += [this] { startEvents_(); };
}

void Trial::Start() {
  Launch();
  GoIn();
}

// Clicks away the privacy and login windows if they show, then waits for board or home. A settled
// player is taken on to the board; a newcomer stays where the start has led him.
void Trial::GoIn() {
  // Whoever only passes through home on the way to the board needs none of its pictures.
  const Callback<void(DecoWorld&)> pauseMap = [] { DecorationHooks::Instance().map.PauseStreaming(true); };
  if (player_ == Settled) DecorationHooks::Instance().onWorldShown += pauseMap;
  // One frame has to run before it can be seen which window has opened.
  Pass(Pointer::kFrame);
  auto answer = [this](std::string_view window, std::string_view button) {
    if (Shows(window)) {
      Pass(0.3);
      Press(button);
    }
  };
  answer(PrivacyModel::kWindow, "PrivacyPolicy/UI/AgreeButton");
  answer(UINameConst::UILogin, "PlayButton");
  Await(&HasArrived, "the game doesn't get through its start");
  if (player_ != Settled) return;
  GoToBoard();
  // The same callback object is taken off again, so a later way home shows its pictures.
  DecorationHooks::Instance().onWorldShown -= pauseMap;
  DecorationHooks::Instance().map.PauseStreaming(false);
}

void Trial::End() { EndGame(); }

void Trial::Restart() {
  End();
  Start();
}

void Trial::Kill() {
  // The disk must be copied before End, which may still save. If KeepDisk was called earlier, that
  // older state is the one the player comes back to.
  if (!fs::exists(KeptDisk())) KeepDisk();
  End();
  // The preferences move off the folder before it is deleted and replaced.
  Preferences::Open("");
  fs::remove_all(folder_);
  // The rename uses up the copy, so the next Kill makes a new one unless KeepDisk was called in
  // between.
  fs::rename(KeptDisk(), folder_);
  OpenPreferences();
  Start();
}

void Trial::KeepDisk() {
  // fs::copy without an overwrite option fails on files that already exist, so the older copy goes
  // first.
  fs::remove_all(KeptDisk());
  fs::copy(folder_, KeptDisk(), fs::copy_options::recursive);
}

void Trial::GoHome() {
  Await(&HasArrived, "the player is between two screens");
  if (!IsAtHome()) SceneFsm::Instance().BackHome();
  Await(&IsAtHome, "the way home doesn't end");
  // Waits at most one second for input to be free. The result is ignored, so a block that lasts
  // longer is no error here.
  PassUntil([] { return !InputBlock::Any(); }, 1);
  Pass(0.1);
}

void Trial::GoToBoard() {
  Await(&HasArrived, "the player is between two screens");
  if (!IsOnBoard()) SceneFsm::Instance().TransitionGame();
  Await(&IsOnBoard, "the way to the board doesn't end");
  Pass(0.1);
}

// The frames come as fast as they can at first. Then they slow down to a real game's, for what other threads do.
void Trial::Await(const Callback<bool()>& condition, const char* what) {
  // Up to 360 frames without sleeping, with the worker let in after each.
  for (int frame = 0; frame < 6 * 60; ++frame) {
    if (PassUntil(condition, Pointer::kFrame)) return;
    LetTheWorkerWork();
  }
  // Then up to 1800 frames with 16 ms of sleep before each, close to 29 seconds of real time,
  // before it gives up and throws.
  for (int frame = 0; frame < 30 * 60; ++frame) {
    usleep(16'000);
    if (PassUntil(condition, Pointer::kFrame)) return;
  }
  throw std::runtime_error(what);
}

void Trial::OpenPreferences() const { Preferences::Open(folder_ + "/preferences.db"); }

// --- Time ---

void Trial::Pass(double seconds) {
  PassUntil([] { return false; }, seconds);
}

// Moves the calendar alone; no frame runs, so nothing in the game reacts until the next Pass.
void Trial::Skip(std::int64_t seconds) { Clock::SetUtcMs(Clock::UtcMs() + seconds * 1000); }

// Asks the condition before the first frame and after each one. With 0 seconds it only asks, and
// true means that the condition held.
bool Trial::PassUntil(const Callback<bool()>& condition, double seconds) {
  for (double left = seconds; !condition(); left -= Pointer::kFrame) {
    // Half a frame of tolerance rounds to whole frames and absorbs rounding errors: at 60 frames a
    // second, 0.1 seconds are six frames, even if the subtractions leave a tiny rest.
    if (left <= Pointer::kFrame / 2) return false;
    Engine::Step(Pointer::kFrame);
  }
  return true;
}

void Trial::SetClock(const CalendarTime& local) { Clock::SetUtcMs(Clock::FromLocal(local)); }

// --- The phone ---

void Trial::SetScreen(Vec2 pixels) {
  Screen::SetSize(pixels);
  // The safe area is computed from the screen's size, so it has to follow each change of it.
  ShowNotch();
  Pass(0.1);
}

void Trial::SetNotch(float top, float bottom) {
  notch_ = top;
  chin_ = bottom;
  ShowNotch();
  Restart();
}

// Measured from the lower left: on a screen 1365 high, a notch of 110 and a strip of 60 leave an
// area that begins at 60 and is 1365 - 110 - 60 = 1195 high.
void Trial::ShowNotch() const { Screen::SetSafeArea({0, chin_, Screen::Size().x, Screen::Size().y - notch_ - chin_}); }

void Trial::SetLanguage(std::string_view locale) {
  if (!LocalizationManager::IsSupported(locale))
    throw std::runtime_error("the game doesn't speak " + std::string(locale));
  LocalizationManager::Instance().SetCurrentLocale(locale);
  Pass(0.1);
}

void Trial::SwitchPhone(std::string_view name) {
  End();
  // Goes back to the first phone's folder and id before a name is applied, so an empty name means
  // the first phone, and names don't build on one another.
  Files::SetFolders(firstFolder_, Files::ShippedFolder());
  Device::Get().uniqueId = machine_.uniqueId;
  if (!name.empty() && !BecomeDevice(name)) throw std::runtime_error(std::string(name) + " is no name for a phone");
  // Becoming another device may have moved the data folder, so it is read back before the
  // preferences open.
  folder_ = Files::DataFolder();
  OpenPreferences();
  Start();
}

void Trial::UseStandIns() { setenv(kStandIns, "1", 1); }

// Paths are kept in lower case, as Load and Has look them up. A second asset for the same path
// replaces the first.
void Trial::Provide(std::string_view path, std::shared_ptr<Asset> asset) { provided_[Lower(path)] = std::move(asset); }

void Trial::Write(std::string_view path, std::string text) {
  auto asset = std::make_shared<TextAsset>();
  asset->text = std::move(text);
  Provide(path, asset);
}

std::shared_ptr<Asset> Trial::Load(std::string_view path, std::string_view kind) {
  const auto found = provided_.find(Lower(path));
  return found != provided_.end() ? found->second : ResourcesManager::Instance().Load(path, kind);
}

bool Trial::Has(std::string_view path, std::string_view kind) {
  return provided_.contains(Lower(path)) || ResourcesManager::Instance().Has(path, kind);
}

// --- Playing ---

UIWindow* Trial::Open(std::string_view window, const Args& args) {
  auto* opened = UIManager::Instance().OpenWindow(window, args);
  if (!opened) throw std::runtime_error("no window opens as " + std::string(window));
  Pass(0.6);  // until it has appeared and a tap beside it counts
  return opened;
}

bool Trial::Shows(std::string_view window) const { return UIManager::Instance().GetOpenedWindowByPath(window); }

// Looks through the visible windows from the highest canvas order down, then through the whole
// scene, and throws instead of returning null. Of two windows with the same path in them the upper
// one wins.
Node* Trial::Find(std::string_view path) const {
  auto windows = UIRoot::Instance().WindowParent()->Children();
  // Windows without a Canvas must go before the sort, which reads the order from it.
  std::erase_if(windows, [](Node* window) { return !window->ActiveInScene() || !window->Get<Canvas>(); });
  std::ranges::stable_sort(windows, std::greater(), [](Node* window) { return window->Get<Canvas>()->order; });
  for (auto* window : windows)
    if (auto found = window->Find(path)) return found.get();
  if (auto found = Engine::Find(path)) return found.get();
  throw std::runtime_error("nothing on the screen is called " + std::string(path));
}

// Reads three forms: "384,600" as pixels, "cell 31" as cell 31 of the board on show, and the rest
// as the path of a node.
Pointer::Place Trial::At(std::string_view path) const {
  if (Vec2 pixels; std::sscanf(std::string(path).c_str(), "%f,%f", &pixels.x, &pixels.y) == 2) return pixels;
  constexpr std::string_view kCell = "cell ";
  if (!path.starts_with(kCell)) return Find(path);
  auto* board = MergeGuideLogic::Instance().BoardOnShow();  // that of an event, while its window is open
  if (!board) throw std::runtime_error("the merge screen is closed");
  return Input::PositionOf(board->mContent(), board->IndexToPos(StringExtension::ToInt(path.substr(kCell.size()))));
}

void Trial::Type(const std::string& text) {
  if (!Input::onText) throw std::runtime_error("no field waits for a text");
  Input::onText(text);
  Pass(Pointer::kFrame);
}

void Trial::PutItem(int cell, int item) {
  auto& boards = MergeManager::Instance();
  // Checked before the old item is removed, so an unknown number leaves the board as it was. An
  // item of 0 or less just empties the cell.
  if (item > 0 && !MergeConfigManager::Instance().GetItemConfig(item))
    throw std::runtime_error("there is no item " + std::to_string(item));
  boards.RemoveBoardItem(cell, MergeBoardEnum::Main);
  if (item > 0)
    boards.SetNewBoardItem(cell, item, MergeItemStatus::open, RefreshItemSource::product, MergeBoardEnum::Main);
}

void Trial::StartEvent(std::string_view type, double hoursGone, double hoursLeft, std::string config) {
  auto run = ActivityRun::Around("OPS_EVENT_TYPE_" + std::string(type), hoursGone, hoursLeft);
  run.config = std::move(config);
  // Holds a copy of the run, since it is called again at later starts, long after this method has
  // returned.
  const Callback<void()> start = [run] { ActivityManager::Instance().StartByHand(run); };
  start();
  startEvents_ += start;
  // Announces a level-up though the level hasn't changed.
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::OnLevelUp);
  if (player_ == Settled) EnergyTorrentModel::Instance().RecordShowStart();  // it would be due at that level
  Pass(2.1);  // until the screens have looked for their entries
}

// --- Looking ---

void Trial::Option(std::string_view category, std::string_view name, std::string_view text) {
  const auto* row = DebugRows::Instance().Find(category, name);
  if (!row) throw std::runtime_error(Format("{0} has no debug row {1}", {category, name}));
  // A row with an action of its own ignores the text; otherwise the row must accept it.
  if (row->run) return row->run();
  if (!row->set || !row->set(text)) throw std::runtime_error(Format("{0} can't be set to \"{1}\"", {name, text}));
}

void Trial::Screenshot(const std::string& file) {
  const auto size = Screen::Size();
  SavePicture(*Renderer::Screenshot(static_cast<int>(size.x), static_cast<int>(size.y)), file);
}

void Trial::ScreenshotRow(const std::string& file, int count, double secondsApart) {
  if (count < 1 || count > 16) throw std::runtime_error("a row has 1 to 16 pictures");
  constexpr int kGap = 6;
  const int width = static_cast<int>(Screen::Size().x) / 2;
  Texture row;
  // Gaps lie between pictures but not after the last: five on a screen 768 wide are 5 * (384 + 6)
  // - 6 = 1944 pixels.
  row.width = count * (width + kGap) - kGap;
  row.height = static_cast<int>(Screen::Size().y) / 2;
  row.pixels.assign(static_cast<std::size_t>(row.width * row.height), 0xff000000);
  for (int i = 0; i < count; ++i) {
    // Time passes between pictures, not before the first, which shows the present moment.
    if (i > 0) Pass(secondsApart);
    const auto picture = Renderer::Screenshot(width, row.height);
    // Copies line by line, because a line of the row is longer than one of the picture. With a
    // width of 384, the third picture begins at column 2 * 390 = 780.
    for (int y = 0; y < row.height; ++y)
      std::copy_n(picture->pixels.begin() + y * width, width, row.pixels.begin() + y * row.width + i * (width + kGap));
  }
  SavePicture(row, file);
}

std::string Trial::Sounds() const {
  std::string names;
  for (auto* source : Audio::AudioManager::Instance().GetNode()->AllBelow<AudioSource>()) {
    // Loops such as music are left out.
    if (!source->Playing() || source->loop) continue;
    auto& path = source->clip->name;
    // A name without a slash stays whole, as rfind's npos + 1 is 0.
    names += (names.empty() ? "" : " ") + path.substr(path.rfind('/') + 1);
  }
  return names;
}

Json Trial::Saved(std::string_view path) const {
  const auto save = Json::Parse(StorageManager::Instance().ToJson());
  auto* value = &save;
  // Walks down one member for each part between dots: "a.b" takes "a" from 0 to 1, then "b" from 2
  // to 3, and ends as begin becomes 4.
  for (std::size_t begin = 0; begin <= path.size();) {
    const auto end = std::min(path.find('.', begin), path.size());
    const auto member = path.substr(begin, end - begin);
    std::size_t index = 0;
    // In a list a number is an index, so "list.2" means its third entry; a part that doesn't begin
    // with one is looked up by name.
    if (value->IsList() && std::from_chars(member.begin(), member.end(), index).ec == std::errc())
      value = &(*value)[index];
    else
      value = &(*value)[member];
    begin = end + 1;
  }
  // Returned as a copy, because value points into the local save.
  return *value;
}
