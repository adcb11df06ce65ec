#pragma once
// ActivityEntityBase is what all live events have in common: the run that the server has announced, its phases by the
// server's clock, the windows that open by themselves, and what is still owed after the end. An event's model derives
// from ActivityOf, which adds the record in the save. docs/events.md tells how to write one.

#include "activity/ActivityInfo.h"
#include "economy/HeadIconUtils.h"
#include "framework/ResData.h"

// How far the player is in one stage. A bar counts up within a stage, and jumps to another.
struct Progress {
  int have = 0, need = 0, stage = 0;

  bool IsFull() const { return have >= need; }
  float Part() const { return IsFull() ? 1 : static_cast<float>(have) / static_cast<float>(need); }
  std::string Text() const { return std::to_string(have) + "/" + std::to_string(need); }
  bool operator==(const Progress&) const = default;
};

// What an entry shows beside the time that is left.
struct EntryState {
  bool isShown = true;
  bool hasRedPoint = false;
  std::optional<Progress> bar = {};
  int reward = 0;         // its icon stands at the bar's end
  bool canClaim = false;  // the button comes once the bar is full
};

// What a leaderboard shows. It may be that of a week before the current run.
struct Standings {
  struct Player {
    AvatarViewState avatar;
    int score = 0;
    std::vector<ResData> rewards = {};
  };
  std::vector<Player> players;  // the best first
  std::int64_t endTime = 0;
  bool canCollect = false;
};

class ActivityEntityBase : public LiveFeature {
 public:
  const ActivityInfo& Info() const { return info_; }
  std::string_view Guid() const { return info_.guid; }

  // --- The run ---
  const ActivityRun& CurrentRun() const { return run_; }
  const std::string& ActivityId() const { return run_.id; }
  std::string StorageKey() const { return std::string(info_.keyPrefix) + run_.id; }
  bool IsInitFromServer() const { return initedFromServer_; }
  bool CanDownLoadRes() const { return FunctionUnlock::IsUnlockSoon(info_.unlock); }
  void InitFromServerData(ActivityRun run);

  // --- Time ---
  Phase GetPhase() const;
  bool IsOpenForPlayer() const;  // in the preheat too
  bool IsPreheating() const { return GetPhase() == Phase::Preheat; }
  bool IsRunning() const { return GetPhase() == Phase::Running; }
  bool IsListening() const override { return IsRunning() && IsJoined(); }
  bool IsOver() const override;  // or not begun. Never before the server has spoken: it may still be running.
  // These two ask for times and files alone, whoever the player is.
  bool IsOpened() const { return IsOpenUntil(run_.endTime); }
  bool IsInReward() const { return IsOpenUntil(run_.rewardEndTime); }
  std::int64_t GetActivityLeftTime() const;  // milliseconds, never below 0
  std::int64_t GetActivityRewardLeftTime() const;
  std::string GetActivityLeftTimeString() const;
  std::string CountDown() const;  // of the preheat while it lasts, then of the run
  static bool IsSkipActivityPreheating();
  int GetDayNum(std::int64_t stamp = 0) const;  // whole days since the start; 0 is now

  // --- Playing ---
  virtual bool IsJoined() const { return true; }
  virtual void Join() {}
  virtual void OnPosterSeen() {}
  virtual EntryState Entry(const ActivityInfo::Entry&) const { return {}; }  // asked while the event is open
  virtual void OnEntryTap(const ActivityInfo::Entry&) { OpenWindow(); }
  virtual void OnEntryClaim() {}
  void OpenWindow() const;  // the poster that joins, and once the player has, the main window
  virtual Standings GetStandings() const { return {}; }
  virtual void CollectRank(Callback<void()> /*shown*/) {}  // pays the final rank; `shown` closes the leaderboard
  Ref<Node> FlyTarget(int id) const override;              // the entry that is on the screen
  bool PrepareDelivery() override;

  // --- Driven by ActivityManager ---
  void UpdateActivityState();  // every second, and after every list of the server
  bool TryPopup(std::string_view step);
  bool TryPayOwed();

  // --- For the debug panel ---
  std::int64_t SetTempEndTime(bool isStep, int seconds);  // that moment; the run ends then, unless `isStep`
  virtual void Clear();                                   // as if the player had never met this run
  void AddDebugRows() override;                           // these two

  Event<> onChanged;  // the model has changed its record

 protected:
  explicit ActivityEntityBase(ActivityInfo info) : info_(std::move(info)) {}

  virtual int PreheatHours() const { return 0; }
  virtual bool IsReady() const { return true; }  // a condition of its own for being open
  virtual void OnPhase(Phase /*before*/, Phase /*now*/) {}

  // --- The records, which ActivityOf keeps ---
  struct Ended {
    std::string key;
    std::vector<ResData> owed;
  };
  virtual void KeepRecord() = 0;                        // makes that of an open run, and brings its times up to date
  virtual std::vector<Ended> EndedRecords() const = 0;  // by the save alone; the latest first
  virtual void MarkPaid(const std::string& key) = 0;
  virtual void ReleaseRecord(const std::string& key) = 0;
  virtual void ReleaseCurrentRecord() = 0;

 private:
  bool IsOpenUntil(std::int64_t end) const;
  std::int64_t PreheatMs() const;
  bool IsDue(const ActivityInfo::Popup& popup) const;
  void ReleaseSettledRecords();

  const ActivityInfo info_;
  ActivityRun run_;
  bool initedFromServer_ = false;
  Phase phase_ = Phase::Closed;  // when it was last looked at
  bool isOwedShown_ = false;
};
