#pragma once
// ActivityInfo is a live event's row of data: all that the mechanism has to know to download it, open it, show it and
// settle it. Rows are filled by field name. ActivityRun is one run of that event, as the server announces it.

#include "activity/LiveFeature.h"
#include "economy/level/FunctionUnlock.h"
#include "protocol/AnalyticsEnums.h"
#include "ui/Entries.h"
#include "ui/guide/GuideEnums.h"

class TableFamily;

// Times are those of the server, in Unix milliseconds.
struct ActivityRun {
  std::string id, type;
  std::int64_t startTime = 0, endTime = 0, rewardEndTime = 0;
  bool manualEnd = false;
  std::string config;  // its tables; the shipped ones stand in for what is incomplete
  std::string subType;
  std::vector<std::string> resources;  // see ActivityResHotUpdate

  bool IsOpen() const { return !manualEnd && startTime < Clock::ServerMs() && Clock::ServerMs() < endTime; }

  // For trials and samples: one that began some hours ago and has some left. Its id is made of its type and start.
  static ActivityRun Around(std::string_view type, double hoursGone, double hoursLeft);
};

enum class Phase {
  Closed,  // no run is known, it hasn't begun, or the player lacks its level, its files or a condition of its own
  Preheat,
  Running,
  Over,  // from the millisecond of its end, or ended by hand
};

struct ActivityInfo {
  // A button at home, or a tile in the order strip.
  struct Entry {
    std::string_view key;  // has its rank in HomeBars.cpp or BaseOrderController.cpp
    EntryPlace place;
    std::string_view path;
    GuideTargetType guide = GuideTargetType::None;  // the step of the tutorial that points at it
    double countSeconds = 0;                        // that its bar takes to grow
    const ComponentType* type = nullptr;            // shows it in place of ActivityEntry; mostly an heir of that
  };

  // A window of nothing but picture, text and time: start, preview, help or end. UIActivityPosterController shows it.
  struct Poster {
    enum Joins { Never, AtItsButton, AtEveryClosing };
    std::string_view path;
    Joins joins = Never;
    std::optional<GuideTriggerPosition> guide = {};  // leads on after joining, in place of the main window
    bool isEnd = false;                              // tells of a run that is over, and so shows no time
  };

  // A window that opens by itself. Of the rows with one step, the first that is due opens.
  struct Popup {
    enum Audience { Everybody, NotJoined, Joined };
    std::string_view step;  // has its places in AutoPopUIManager.cpp
    std::string_view path = {};
    Phase phase = Phase::Running;  // or Preheat; what comes after the end is the step of `owed`
    Audience audience = Everybody;
    std::string_view onceADay = {};  // a cooling key; without one it comes until the player has joined
    bool onlyAtHome = false;
    std::vector<std::string_view> waitsFor = {};  // windows that it may lead to, beside those that this row names
  };

  // The step of the popup queue that settles ended runs, and how it books what was earned and not collected.
  struct Owed {
    std::string_view step = {};
    ItemChangeReason reason = {};
    MergeEventType itemEvent = {};
    bool tellsOnlyIds = false;                    // by that event
    std::vector<std::string_view> waitsFor = {};  // as a popup's
  };

  // Its page of the debug panel, and the commands that most events have there. One without a name is left out.
  struct Debug {
    struct Command {
      std::string_view name = {}, label = {};
      bool closes = true;  // the panel
    };
    std::string_view category = {};
    Command reset = {};    // Clear
    Command end = {};      // EndSoon
    Command show = {};     // opens the main window
    Command console = {};  // logs window, run, unlock and record
  };

  std::string_view guid;  // the server's name for this type of event
  UnlockKey unlock = "";  // of the level from which on it opens; without one it does at the first
  TableFamily* tables = nullptr;
  std::string_view keyPrefix = "Activity_";  // and the run's id are its record's key in the save
  bool showsPreheat = false;                 // else the preheat only puts off the start
  std::string_view mainWindow = {};
  std::string_view leaderboard = {};  // a window on "Activity/Leaderboard"
  std::vector<Entry> entries = {};
  std::vector<Poster> posters = {};
  std::vector<Popup> popups = {};
  Owed owed = {};
  Belongings owns = {};
  std::vector<int> guides = {};  // its steps of the tutorial
  Debug debug = {};
};
