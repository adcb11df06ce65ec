#pragma once
// WeeklyEvent is a live event whose items are tapped on the board for a score, and whose score stands on a leaderboard
// of the server. It joins that board, keeps its standings, and after the end pays the final rank; until then the next
// week waits. README.md tells the way of a week.
//   class CatSwimmingModel : public WeeklyEvent<StorageCatSwimming>, public Singleton<CatSwimmingModel> { ... };

#include "activity/ActivityOf.h"
#include "activity/leaderboard/LeaderBoardExchange.h"
#include "activity/leaderboard/LeaderBoardTables.h"

// What tells one event's leaderboard from another's.
struct LeaderBoardInfo {
  std::string_view type;  // the server's name for it
  const Table<LeaderBoard::GlobalConfig>& globals;
  const Table<LeaderBoard::RewardConfig>& rewards;
  bool joins = true;                // else the player never counts as being on it, and no rank is paid
  GuideTriggerPosition guide = {};  // when its window opens; the step's target has the same number
  ItemChangeReason reason = {};     // these three tell of the rank's rewards
  GameEventType gameEvent = {};
  MergeEventType itemEvent = {};
  std::string_view endTimeRow = {};  // of the debug panel
};

template <class Week> class WeeklyEvent : public ActivityOf<Week> {
  using Base = ActivityOf<Week>;

 public:
  using Base::HasRecord, Base::Info, Base::IsRunning, Base::onChanged, Base::Saved;
  using Popup = ActivityInfo::Popup;

  int TotalScore() const { return Saved().totalScore; }
  int LeastEnterBoardScore() const;
  bool IsOnLeaderboard() const { return HasJoined(Saved()); }
  std::optional<int> MyRank() const;  // this week; none before the server has told it since the start

  void TryEnter();  // does nothing without the score for it, or without a network
  void OpenLeaderboard();
  Standings GetStandings() const override;
  void CollectRank(Callback<void()> shown) override;

  void Clear() override;
  void AddDebugRows() override;

 protected:
  using Base::Edit;
  WeeklyEvent(StorageDictionary<std::string, Week>& weeks, ActivityInfo info, LeaderBoardInfo board);

  void SetTotalScore(int score);  // of the running week; the leaderboard follows

  // --- The tile in the order strip ---
  std::string RankText() const;                   // "No.7", or the way to the leaderboard, "40/100"
  Task<> FlyToTile(int item, int cell);           // always ends, at once when the tile isn't seen
  Task<> FlyFromTile(std::vector<ResData> paid);  // ends when all of it has landed
  static void FlyAmount(const ResData& paid, Vec3 from, Callback<void()> landed = {});
  Ref<Node> Tile() const;  // none while it isn't seen

  bool IsDue(const Popup& popup) const override;
  bool OpenPopup(const Popup& popup) override;

 private:
  // --- The record ---
  void OnPeriodBegun(Week& week) override;
  void OnTimesChanged(Week& week) override;
  void OnRunBegun() override;
  void KeepRewardRows(Week& week) const;
  bool HasJoined(const Week& week) const;
  bool BlocksNext(const Week& week) const override;
  bool IsSettled(const Week& week) const override;

  // --- The server ---
  Task<> EnterLeaderBoard(std::string activityId);
  Task<bool> ForceUpdate(std::string activityId);
  Task<> UpdateInNextFrame();
  void TryUpdate();
  const LeaderBoardPlayerSortController* PlayersOf(const Week& week) const;

  // --- After the end ---
  Week* GetFirstWeekCanGetReward() const;
  bool CanCollect() const;
  void OnSecond() override;
  Task<> FetchFinalStandings(std::string activityId);
  Task<> Collect(Callback<void()> shown);

  const LeaderBoardInfo board_;
  LeaderBoardExchange exchange_{board_.type};
  std::uint64_t refreshedAt_ = 0;  // server time
  double nextFinalFetch_ = 0;      // Clock::RealTime
  TaskHandle entering_, fetchingFinal_, collecting_;
  bool hasTriedToEnter_ = false;
  bool hasOfferedRank_ = false;
};
