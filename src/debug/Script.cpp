/*
 * Runs a text script against one fresh Trial. RunScript takes the first word of a line, looks it
 * up in kSteps and passes the remaining words to that step, which parses its own arguments with
 * the small readers above the table. Readers and steps report trouble by throwing, and RunScript
 * turns the first exception into a message and stops. Since the steps share the Trial, each begins
 * in the state the earlier ones left.
 */
#include "debug/Script.h"

#include <cstdio>
#include <iostream>
#include <sstream>

#include "app/UserData.h"
#include "debug/Trial.h"

namespace {

using Words = std::istringstream;

std::string Rest(Words& words) {
  // Blanks before the text are dropped, those after it stay. With nothing left the result is
  // empty.
  std::string rest;
  std::getline(words >> std::ws, rest);
  return rest;
}

// A node by its path, or "cell N" of the board.
std::string Place(Words& words) {
  std::string place, number;
  words >> place;
  // Takes two words for a cell and one for a path, so drag can read two places from one line.
  if (place == "cell" && words >> number) place += ' ' + number;
  return place;
}

double Number(Words& words) {
  double number = 0;
  if (!(words >> number)) throw std::runtime_error("a number is missing");
  return number;
}

CalendarTime Moment(const std::string& text) {
  CalendarTime time;
  // The date is enough: "2026-05-04" fills three fields, and the time keeps CalendarTime's
  // defaults.
  if (std::sscanf(text.c_str(), "%d-%d-%d %d:%d:%d", &time.year, &time.month, &time.day, &time.hour, &time.minute,
                  &time.second) < 3)
    throw std::runtime_error("\"" + text + "\" is no date and time");
  return time;
}

std::string Value(const Trial& trial, const std::string& name) {
  // A resource's name wins over a path of the save that is spelled the same.
  if (auto id = EnumValue<ResourceId::Id>(name)) return std::to_string(UserData::Instance().GetRes(*id));
  return trial.Saved(name).Write(2);
}

const std::map<std::string, void (*)(Trial&, Words&), std::less<>> kSteps{
    {"open", [](Trial& trial, Words& words) { trial.Open(Rest(words)); }},
    {"press", [](Trial& trial, Words& words) { trial.Press(Rest(words)); }},
    {"drag",
     [](Trial& trial, Words& words) {
       // Read in a statement of its own, because C++ doesn't fix the order in which arguments are
       // evaluated.
       const auto from = Place(words);
       trial.Drag(from, Place(words));
     }},
    {"wait", [](Trial& trial, Words& words) { trial.Pass(Number(words)); }},
    {"restart", [](Trial& trial, Words&) { trial.Restart(); }},
    {"clock", [](Trial& trial, Words& words) { trial.SetClock(Moment(Rest(words))); }},
    {"screen",
     [](Trial& trial, Words& words) {
       const auto width = Number(words);
       trial.SetScreen({static_cast<float>(width), static_cast<float>(Number(words))});
     }},
    {"shot", [](Trial& trial, Words& words) { trial.Screenshot(Rest(words)); }},
    {"print",
     [](Trial& trial, Words& words) {
       const auto name = Rest(words);
       std::cout << name << " = " << Value(trial, name) << std::endl;
     }},
};

}  // namespace

bool RunScript(std::istream& script) {
  Trial trial;
  std::string line;
  for (int number = 1; std::getline(script, line); ++number) {
    // Without a "#", find gives npos and substr takes the whole line.
    Words words(line.substr(0, line.find('#')));
    std::string step;
    if (!(words >> step)) continue;
    try {
      const auto found = kSteps.find(step);
      if (found == kSteps.end()) throw std::runtime_error("there is no step \"" + step + "\"");
      found->second(trial, words);
    } catch (const std::exception& error) {
      std::cerr << "line " << number << ": " << error.what() << std::endl;
      return false;
    }
  }
  return true;
}
