#pragma once
// ActivityInfo is a live event's row of data: all that the mechanism has to know to download it, open it, show it and
// settle it. ActivityRun is one run of that event, as the server announces it.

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
  // A button at home, or a card in the order strip. ActivityEntry shows it.
  struct Entry {
    std::string_view key;  // has its rank in HomeBars.cpp or BaseOrderController.cpp
    EntryPlace place;
    std::string_view path;
    GuideTargetType guide = GuideTargetType::None;  // the step of the tutorial that points at it
    double countSeconds = 0;                        // that its bar takes to grow
  };

  // A window of nothing but picture, text and time: start, preview, help or end. UIActivityPosterController shows it.
  struct Poster {
    enum Joins { Never, AtItsButton, AtEveryClosing };
    std::string_view path;
    Joins joins = Never;
    std::optional<GuideTriggerPosition> guide = {};  // leads on after joining, in place of the main window
  };

  // A window that opens by itself. Of the rows with one step, the first that is due opens.
  struct Popup {
    enum Audience { Everybody, NotJoined, Joined };
    std::string_view step;  // has its places in AutoPopUIManager.cpp
    std::string_view path;
    Phase phase = Phase::Running;
    Audience audience = Everybody;
    std::string_view onceADay = {};  // a cooling key; without one it comes until the player has joined
  };

  // How what was earned and not collected is paid after the end.
  struct Owed {
    std::string_view step = {};  // of the popup queue
    ItemChangeReason reason = {};
    MergeEventType itemEvent = {};
  };

  std::string_view guid;  // the server's name for this type of event
  FuncUnlockType unlock;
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
};
