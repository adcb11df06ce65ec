#pragma once
// ActivityEntityBase is what all live events have in common: the run that the server has announced, its phases by the
// server's clock, the windows that open by themselves, and what is still owed after the end. An event's model derives
// from ActivityOf, which adds the record in the save, or from this class when the save has single values for it.
// docs/events.md tells how to write one.

#include "activity/ActivityInfo.h"
#include "economy/HeadIconUtils.h"
#include "framework/ResData.h"

class UIWindow;

// How far the player is in one stage. A bar counts up within a stage, and jumps to another. Where nothing is needed
// any more, it is full and shows the score alone.
struct Progress {
  int have = 0, need = 0, stage = 0;

  bool IsFull() const { return have >= need; }
  float Part() const { return IsFull() ? 1 : static_cast<float>(have) / static_cast<float>(need); }
  std::string Text() const { return need > 0 ? Format("{0}/{1}", {have, need}) : std::to_string(have); }
  bool operator==(const Progress&) const = default;
};

// What an entry shows. A part that its template lacks is passed over.
struct EntryState {
  bool isShown = true;
  bool hasRedPoint = false;
  int number = 0;                // stands in the red point, and from 1 on brings that by itself
  std::optional<int> held = {};  // what the player holds for the event, on the bead "Number"
  std::optional<Progress> bar = {};
  int reward = 0;                           // its icon stands at the bar's end
  bool canClaim = false;                    // the button comes once the bar is full
  std::string text = {};                    // stands in place of the time
  std::string mark = {};                    // for a Text "Mark" that the event adds to the template; hidden while empty
  std::string picture = {};                 // "Atlas/sprite", in place of the template's hero
  std::optional<std::int64_t> endsAt = {};  // the time counts down to this, and not to the end of the run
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
  using Poster = ActivityInfo::Poster;
  using Popup = ActivityInfo::Popup;

  const ActivityInfo& Info() const { return info_; }
  std::string_view Guid() const { return info_.guid; }

  // --- The run ---
  const ActivityRun& CurrentRun() const { return run_; }
  const std::string& ActivityId() const { return run_.id; }
  std::string StorageKey() const { return StorageKeyOf(run_.id); }
  std::string StorageKeyOf(std::string_view activityId) const;
  bool IsInitFromServer() const { return initedFromServer_; }
  bool CanDownLoadRes() const { return FunctionUnlock::IsUnlockSoon(info_.unlock); }

  // --- Time ---
  Phase GetPhase() const;
  bool IsOpenForPlayer() const;  // in the preheat too
  bool IsPreheating() const { return GetPhase() == Phase::Preheat; }
  bool IsRunning() const { return GetPhase() == Phase::Running; }
  bool IsListening() const override { return IsRunning() && IsJoined(); }
  // Its items go from the main board when it is over or hasn't begun. Never before the server has spoken.
  bool LeavesNoItems() const;
  // These two ask for times and files alone, whoever the player is.
  bool IsOpened() const { return IsOpenUntil(run_.endTime); }
  bool IsInReward() const { return IsOpenUntil(run_.rewardEndTime); }
  std::int64_t GetActivityLeftTime() const;  // milliseconds, never below 0
  std::int64_t GetActivityRewardLeftTime() const;
  std::string GetActivityLeftTimeString() const;
  std::string CountDown() const;  // of the preheat while it lasts, then of the run
  std::int64_t PreheatEnd() const;
  static bool IsSkipActivityPreheating();
  int GetDayNum(std::int64_t stamp = 0) const;  // whole days since the start; 0 is now

  // --- Playing ---
  virtual bool IsJoined() const { return true; }
  virtual void Join() {}
  bool Buy(int shopId, Origin origin = {}) const;  // begins a payment for the current run, unless the origin names one
  bool PrepareDelivery(Purchase& purchase) override;

  // --- Entries ---
  virtual EntryState Entry(const ActivityInfo::Entry&) const { return {}; }  // asked while the event is open
  virtual void OnEntryTap(const ActivityInfo::Entry&) { OpenWindow(); }
  virtual void OnEntryClaim() {}
  // Whether the tutorial now points at an entry of the strip that has a guide. Asked while the event is open.
  virtual bool CheckEntryGuide(const ActivityInfo::Entry& entry);
  Ref<Node> FlyTarget(int id) const override;  // the first entry that is on the screen
  // The picture of an item or resource flies to an entry. The task always ends, at once when the entry isn't seen.
  static Task<> FlyTo(std::string_view key, int item, Vec3 from, double seconds = 0.8, double delay = 0);
  static void ScrollTo(std::string_view key);  // brings an entry of the strip into view

  // --- Windows ---
  // The window that a path of the row stands for. All of them pass through here: an event may have several looks.
  virtual std::string PathOf(std::string_view path) const { return std::string(path); }
  UIWindow* Open(std::string_view path, const Args& args = {}) const;  // by PathOf; none when it can't open
  void OpenWindow() const;  // the poster that joins, and once the player has, the main window
  // At its opening and then each second, while the event is open or the poster is an end.
  virtual void OnPosterSeen(const Poster&) {}
  // Up to three rewards, the best first, in place of the template's pictures.
  virtual std::optional<std::vector<ResData>> PrizesOf(const Poster&) const { return std::nullopt; }
  // The player has left it and it has gone. A way out that joins leads on to its guide or the main window.
  virtual void AfterPoster(const Poster& poster, bool byButton);
  bool LetsJoin(const Poster& poster, bool byButton) const;  // that way out, now
  virtual Standings GetStandings() const { return {}; }
  virtual void CollectRank(Callback<void()> /*shown*/) {}  // pays the final rank; `shown` closes the leaderboard

  // --- Driven by ActivityManager ---
  bool GoesOn(const ActivityRun& run) const;  // the player is in the middle of it: it is open, and the save knows it
  void InitFromServerData(ActivityRun run);
  virtual void KeepTimesOf(const ActivityRun& /*other*/) {}  // of a run that is listed beside the current one
  void UpdateActivityState();                                // every second, and after every list of the server
  void ClearItems();                                         // if it leaves none
  // The steps of the popup queue. They answer with the windows to wait for, or with nothing when none has opened.
  std::optional<std::vector<std::string>> TryPopup(std::string_view step);
  std::optional<std::vector<std::string>> TryEnd();

  // --- For the debug panel ---
  std::int64_t SetTempEndTime(bool isStep, int seconds);  // that moment; the run ends then, unless `isStep`
  void SetTempPreheatEnd(int seconds);                    // moves the start, so that the preheat ends then
  virtual void EndSoon() { SetTempEndTime(false, 10); }
  virtual void Clear();          // as if the player had never met the event
  void AddDebugRows() override;  // those of the row

  Event<> onChanged;  // the model has changed its record

 protected:
  explicit ActivityEntityBase(ActivityInfo info);

  virtual int PreheatHours() const { return 0; }
  virtual bool IsReady() const { return true; }  // a condition of its own for being open
  virtual void OnPhase(Phase /*before*/, Phase /*now*/) {}
  // The run is open and the player has its level; IsReady isn't asked. It comes again after a restart and for another
  // save: make only what the save lacks.
  virtual void OnRunBegun() {}

  // --- Popups ---
  virtual bool IsDue(const Popup& popup) const;  // by its phase, audience and cooling key
  // May join, pay or start a guide instead. True makes the queue wait and count it, and stamps the cooling key.
  virtual bool OpenPopup(const Popup& popup) { return Open(popup.path) != nullptr; }

  // --- After the end ---
  // The step of `owed`; true when a window has opened. Unless overridden, the common window pays what is owed.
  virtual bool ShowEnd();
  void QueueEnd();               // that step at once, or as soon as the event's windows and other popups have closed
  void ReleaseSettledRecords();  // also happens at each new run and before that step

  // Tells the analytics nothing of the merge items among the rewards but their ids.
  static void ReportItemIds(const std::vector<ResData>& rewards, MergeEventType type);

  // --- The records, which ActivityOf keeps ---
  struct EndedRun {
    std::string activityId;
    std::int64_t endTime = 0;
    std::vector<ResData> owed;
    bool isSettled = false;
  };
  virtual bool HasRecordOf(const std::string& /*activityId*/) const { return false; }
  virtual bool HasOpenRecord() const { return false; }  // the end of some run lies ahead, by the save alone
  virtual void KeepRecord(bool /*mayBegin*/) {}  // makes that of the run if it may, and brings its times up to date
  virtual std::vector<EndedRun> EndedRuns() const { return {}; }  // by the save alone; the latest first
  virtual bool WaitsForEndedRun() const { return false; }
  virtual void MarkPaid(const std::string& /*activityId*/) {}
  virtual void ReleaseRecord(const std::string& /*activityId*/) {}
  virtual void ReleaseAllRecords() {}
  virtual std::string RecordAsJson() const { return {}; }

 private:
  bool MayBegin() const;
  void BeginRun();
  bool IsOpenUntil(std::int64_t end) const;
  std::int64_t PreheatMs() const;
  std::vector<std::string> WindowsWith(const std::vector<std::string_view>& more) const;
  void LogState() const;

  const ActivityInfo info_;
  ActivityRun run_;
  bool initedFromServer_ = false;
  bool hasBegun_ = false;        // OnRunBegun was called for this run and save
  Phase phase_ = Phase::Closed;  // when it was last looked at
  bool isOwedShown_ = false;
};
