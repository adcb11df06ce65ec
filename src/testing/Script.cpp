/*
 * Reads a script line by line, cuts off comments, and hands the first word as the step and the
 * rest as its arguments to a Stage. The Stage collects the choice of player and server until the
 * first step of another kind, starts the game with them, and from then on looks up steps in a
 * table of functions that act on its one Trial. A step reports trouble by throwing; the loop turns
 * that into a message with the line's number and ends the script.
 */
#include "testing/Script.h"

#include <sndfile.h>

#include <cstdio>
#include <iostream>
#include <sstream>

#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "debug/DebugPanel.h"
#include "decoration/DecoManager.h"
#include "engine/media/Audio.h"
#include "engine/sdl/Window.h"
#include "framework/text/StringExtension.h"
#include "net/APIManager.h"
#include "platform/DeepLinks.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "testing/ChapterPlayer.h"
#include "testing/HandGamePlayer.h"
#include "testing/TestServer.h"
#include "testing/Trial.h"

namespace {

// What follows the name of a step.
class Words : public std::istringstream {
 public:
  using std::istringstream::istringstream;

  // Throws when the words have run out, and also when the next one can't be read as a T, so "wait
  // soon" says that a number is missing.
  template <class T> T Next() {
    T value{};
    if (!(*this >> value))
      throw std::runtime_error(std::is_arithmetic_v<T> ? "a number is missing" : "a word is missing");
    return value;
  }
  // Takes the remaining words as one text, blanks between them included, and trims both ends. With
  // nothing left it gives an empty text and doesn't throw: find_last_not_of then returns npos, and
  // npos + 1 is 0.
  std::string Rest() {
    std::string rest;
    std::getline(*this >> std::ws, rest);
    return rest.erase(rest.find_last_not_of(" \t\r") + 1);
  }
  // A cell is written as two words, and "cell 31" comes back as one text in the form that
  // Trial::At reads. Other places are a single word here, so a path with a blank in it can't be
  // dragged.
  std::string Place() {
    const auto place = Next<std::string>();
    return place == "cell" ? place + ' ' + Next<std::string>() : place;
  }
};

// Three fields are enough: "2026-05-04" sets the date, "2026-05-04 23:59" the hour and minute too,
// and what isn't named keeps the value of a new CalendarTime.
CalendarTime Moment(const std::string& text) {
  CalendarTime time;
  if (std::sscanf(text.c_str(), "%d-%d-%d %d:%d:%d", &time.year, &time.month, &time.day, &time.hour, &time.minute,
                  &time.second) < 3)
    throw std::runtime_error("\"" + text + "\" is no date and time");
  return time;
}

void SetClock(Trial& trial, Words& words) {
  trial.SetClock(Moment(words.Rest()));
  if (Device::Get().reachability == Reachability::None) return;
  APIManager::Instance().HeartBeat();  // online, a calendar that jumps counts once the server has said the same
  trial.Pass(0.2);
}

void Drag(Trial& trial, Words& words) {
  // Read in a statement of its own, because C++ doesn't fix the order in which arguments are
  // evaluated; in one call the two places could be swapped. Put, SetScreen and Row read ahead for
  // the same reason.
  const auto from = words.Place();
  trial.Drag(from, words.Place());
}

void PlayByHand(Trial&, Words& words) {
  for (auto deeds = words.Next<int>(); deeds > 0; --deeds) HandGamePlayer::Act();
}

void Put(Trial& trial, Words& words) {
  const auto cell = words.Next<int>();
  trial.PutItem(cell, words.Next<int>());
}

void Give(Trial&, Words& words) {
  const auto name = words.Next<std::string>();
  const auto resource = EnumValue<ResourceId::Id>(name);
  // A name that is no resource is taken as the number of an item.
  const int id = resource ? *resource : StringExtension::ToInt(name);
  const int count = words.Next<int>();
  auto& wallet = UserData::Instance();
  // Items can be given but not taken: "give Coin -100" consumes 100 if the player has them, while
  // a negative count of an item ends in the error below.
  if (count >= 0)
    wallet.AddRes(id, count, {});
  else if (UserData::IsResource(id) && wallet.CanAfford(id, -count))
    wallet.ConsumeRes(id, -count, {});
  else
    throw std::runtime_error(Format("the player doesn't have {0} {1}", {-count, name}));
  EventDispatcher::Instance().DispatchEvent(EventEnum::UserDataUpdate);  // no flight tells the bar
}

void Level(Trial&, Words& words) {
  // The level is written straight into the save, so the events and the attempt at new orders have
  // to be set off by hand.
  StorageManager::Instance().GetStorage<StorageHome>().level = words.Next<int>();
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::OnLevelUp);
  EventDispatcher::Instance().DispatchEvent(EventEnum::UserDataUpdate);
  SceneHooks::Instance().orders.AutoTryCreateOrder();
}

// As if the player had built them on another day.
void Repair(Trial& trial, Words& words) {
  auto count = words.Next<int>();
  for (auto& [id, node] : DecoManager::Instance().Library().NodeLib) {
    // Counts down before each purchase: with "repairs 2" the first two nodes are bought, and the
    // third finds 0 and stops. If the library has fewer nodes, the loop ends without an error.
    if (count-- <= 0) break;
    node->Buy();
    node->BuyFirstItem(node->Config().ItemList.front());
    node->UnlockNextAfterFirstBuy();
  }
  // Whatever exp is in the save after the purchases is cleared before the game starts again.
  StorageManager::Instance().GetStorage<StorageHome>().exp = 0;
  trial.Restart();
}

void StartEvent(Trial& trial, Words& words) {
  const auto type = words.Next<std::string>();
  // With the type alone, Trial's own defaults for the hours apply. Once one number is given the
  // second is required, so "event COIN_COLLECT 24" fails.
  if ((words >> std::ws).eof()) return trial.StartEvent(type);
  const auto hoursGone = words.Next<double>();
  trial.StartEvent(type, hoursGone, words.Next<double>());
}

void Option(Trial& trial, Words& words) {
  const auto category = words.Next<std::string>();
  const auto name = words.Next<std::string>();
  trial.Option(category, name, words.Rest());
}

void Debug(Trial& trial, Words& words) {
  auto& panel = DebugPanel::Install();
  // Frames have to pass after the installation before a widget is looked for by its place.
  trial.Pass(0.1);
  const auto widget = words.Rest();
  if (widget.empty()) return;
  const auto place = panel.PlaceOf(widget);
  if (!place) throw std::runtime_error("the debug panel shows no " + widget);
  Pointer::Press(*place);
  trial.Pass(0.1);
}

void SetScreen(Trial& trial, Words& words) {
  const auto width = words.Next<float>();
  trial.SetScreen({width, words.Next<float>()});
}

void Row(Trial& trial, Words& words) {
  const auto file = words.Next<std::string>();
  const auto count = words.Next<int>();
  trial.ScreenshotRow(file, count, words.Next<double>());
}

// Writes what sounds in each frame to a file, until the game ends.
class Recorder : public Component {
 public:
  static constexpr int kRate = 48000;
  // The file closes when the component is destroyed; an empty pointer doesn't call sf_close.
  std::unique_ptr<SNDFILE, decltype(&sf_close)> file{nullptr, &sf_close};

  void LateUpdate() override {
    // Takes as much sound as the frame lasted, so the file keeps pace with game time and not with
    // the machine: a frame of 1/60 second asks for 48000 / 60 = 800.
    const auto samples = SoundDevice::Record(static_cast<int>(std::lround(Clock::UnscaledDelta() * kRate)));
    sf_write_float(file.get(), samples.data(), std::ssize(samples));
  }
  void OnDestroy() override { SoundDevice::Close(); }
};

void Record(Trial& trial, Words& words) {
  const auto name = words.Rest();
  SF_INFO format{.samplerate = Recorder::kRate, .channels = 2, .format = SF_FORMAT_WAV | SF_FORMAT_FLOAT};
  // The sound device is changed between two games: the running one ends first, and the next one
  // starts with the recording device already open.
  trial.End();
  SoundDevice::OpenForRecording(Recorder::kRate);
  trial.Start();
  auto* node = Node::Create("Recorder");
  // Without this the recording would end with the scene in which it began.
  node->KeepAcrossScenes();
  auto& file = node->Add<Recorder>()->file;
  file.reset(sf_open(name.c_str(), SFM_WRITE, &format));
  if (!file) throw std::runtime_error("the sound can't be written to " + name);
}

void Notch(Trial& trial, Words& words) {
  const auto top = words.Next<float>();
  float bottom = 0;
  // The strip below may be left out: a failed read leaves 0 here and doesn't throw.
  words >> bottom;
  trial.SetNotch(top, bottom);
}

void Print(Trial& trial, Words& words) {
  const auto name = words.Rest();
  // Names of resources come first; what isn't one is looked up as a path in the save.
  const auto id = EnumValue<ResourceId::Id>(name);
  std::cout << name << " = " << (id ? std::to_string(UserData::Instance().GetRes(*id)) : trial.Saved(name).Write(2))
            << std::endl;
}

void HandOver(Trial&, Words&) {
  constexpr int kFrameRate = 60;
  if (RunWindow("Quillbarrow Dene", kFrameRate) != 0) throw std::runtime_error("there is no window");
}

// Maps the first word of a line to what it does. The functions read their own arguments, and
// std::less<> allows a lookup by string_view without a copy.
const std::map<std::string, void (*)(Trial&, Words&), std::less<>> kSteps{
    {"home", [](Trial& trial, Words&) { trial.GoHome(); }},
    {"board", [](Trial& trial, Words&) { trial.GoToBoard(); }},
    {"open", [](Trial& trial, Words& words) { trial.Open(words.Rest()); }},
    {"press", [](Trial& trial, Words& words) { trial.Press(words.Rest()); }},
    {"drag", &Drag},
    {"down", [](Trial& trial, Words& words) { trial.FingerDown(words.Rest()); }},
    {"move", [](Trial& trial, Words& words) { trial.MoveFinger(words.Rest()); }},
    {"up", [](Trial& trial, Words&) { trial.FingerUp(); }},
    {"type", [](Trial& trial, Words& words) { trial.Type(words.Rest()); }},
    {"hand", &PlayByHand},
    {"chapters", [](Trial&, Words& words) { ChapterPlayer::Settle(words.Next<int>()); }},
    {"repairs", &Repair},
    {"put", &Put},
    {"give", &Give},
    {"level", &Level},
    {"event", &StartEvent},
    {"debug", &Debug},
    {"option", &Option},
    {"wait", [](Trial& trial, Words& words) { trial.Pass(words.Next<double>()); }},
    {"restart", [](Trial& trial, Words&) { trial.Restart(); }},
    {"launch",
     [](Trial& trial, Words&) {
       trial.End();
       trial.Launch();
     }},
    {"kill", [](Trial& trial, Words&) { trial.Kill(); }},
    {"clock", &SetClock},
    {"screen", &SetScreen},
    {"notch", &Notch},
    {"language", [](Trial& trial, Words& words) { trial.SetLanguage(words.Rest()); }},
    {"phone", [](Trial& trial, Words& words) { trial.SwitchPhone(words.Rest()); }},
    {"link", [](Trial&, Words& words) { DeepLinks::Instance().Open(words.Rest()); }},
    {"shot", [](Trial& trial, Words& words) { trial.Screenshot(words.Rest()); }},
    {"row", &Row},
    {"record", &Record},
    {"print", &Print},
    {"window", &HandOver},
};

// The game that a script plays. Its first steps may choose the player and the phone; the first other one starts it.
class Stage {
 public:
  // "newcomer" and "online" count only while no game exists. Later they are looked up like other
  // steps, aren't found, and end the script.
  void Take(const std::string& step, Words& words) {
    if (!trial_ && step == "newcomer") {
      player_ = Trial::Newcomer;
      return;
    }
    if (!trial_ && step == "online") {
      server_.emplace();
      server_->Enter("config/minSupportAppVer.json", R"({"google": 0})");  // any version of the game will do
      server_->Enter("config/function_v1_0_17.json",                       // every function is on, as with ./play
                     R"({"android": {"SignIn": 1, "DailyTask": 1, "RvShop": 1, "RvBalloon": 1, "RvGift": 1}})");
      return;
    }
    // Looked up before the game starts, so a misspelt first step fails at once.
    const auto found = kSteps.find(step);
    if (found == kSteps.end()) throw std::runtime_error("there is no step \"" + step + "\" here");
    if (!trial_) Start();
    found->second(*trial_, words);
  }

 private:
  void Start() {
    trial_.emplace(player_, Trial::NotStarted);
    if (server_) {
      Device::Get().reachability = Reachability::Local;
      trial_->UseStandIns();
    }
    trial_->Start();
  }

  Trial::Player player_ = Trial::Settled;
  // Declared before the trial and so destroyed after it: the game ends while its server still
  // runs.
  std::optional<TestServer> server_;
  std::optional<Trial> trial_;
};

}  // namespace

bool RunScript(std::istream& script) {
  Stage stage;
  std::string line;
  for (int number = 1; std::getline(script, line); ++number) {
    // Without a "#", find gives npos and the whole line is kept.
    Words words(line.substr(0, line.find('#')));
    std::string step;
    if (!(words >> step)) continue;
    try {
      stage.Take(step, words);
    } catch (const std::exception& error) {
      // Skipped lines are counted too, so the number is the one an editor shows.
      std::cerr << "line " << number << ": " << error.what() << std::endl;
      return false;
    }
  }
  return true;
}
