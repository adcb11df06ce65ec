#pragma once
// CatSwimmingModel lets paid taps drop bananas, whose worth takes a cat up a lane of levels and the player up the
// leaderboard. A banana counts at once, and the levels that it reaches are owed from then on. Each is paid when the
// player sees it reached: by a full bar in the order strip, by the cat in the main window, or else after the end.

#include "activity/catswimming/CatSwimmingConfigManager.h"
#include "activity/kit/ScoreLadder.h"
#include "activity/leaderboard/WeeklyEvent.h"
#include "sdk/storage/StorageCatSwimming.h"

class CatSwimmingModel : public WeeklyEvent<StorageCatSwimming>, public Singleton<CatSwimmingModel> {
 public:
  CatSwimmingModel();

  // --- The lane ---
  ScoreLadder<CatSwimming::Config> Levels() const;
  int CurScore() const { return Saved().lastScore; }  // the part of the total whose levels are paid
  int CurLevel() const { return Levels().LevelAt(CurScore()); }
  bool IsMaxLevel() const { return CurLevel() >= Levels().Top(); }
  // How far the total has come, as long as no level lies between; else the score of that level.
  int NextStop() const;
  int SeenLevel() const;  // at which the player last saw the cat; after a start, the one at which it began
  void MarkSeen() { seenScore_ = CurScore(); }
  Progress ProgressAt(int score) const { return Levels().Towards(CurLevel() + 1, score); }

  // --- Playing ---
  bool IsJoined() const override { return Saved().isShowStartView; }
  void ShowStartView();  // the main window has been seen: bananas drop, and the tile is in the strip
  void AddScore(int score);
  // Lets CurScore follow the total, to the next stop at most, and gives what it has paid for a level there. Nothing
  // moves back, or after the end, so that tile and window may both call it.
  std::vector<ResData> SwimTo(int score);

  void AddDebugRows() override;

 private:
  // --- Bananas ---
  void OnPaidTap(MergeTap& tap) override;
  int DrawBanana(const MergeTap& tap) const;
  void OnItemUsed(int item, int cell) override;
  Task<> Feed(int item, int cell, int worth);
  Task<> FillBar();
  int ScoreOnTile() const;
  void SetScoreAtOnce(int total);

  // --- Hooks ---
  EntryState Entry(const ActivityInfo::Entry& entry) const override;
  void OnEntryTap(const ActivityInfo::Entry& entry) override;
  bool IsDue(const Popup& popup) const override;
  void OnPosterSeen(const Poster&) override;
  std::optional<std::vector<ResData>> PrizesOf(const Poster&) const override;
  void AfterPoster(const Poster& poster, bool byButton) override;
  void OnPhase(Phase before, Phase now) override;
  void OnOwedPaid(StorageCatSwimming& week) override;

  std::optional<int> seenScore_;  // none while the cat hasn't moved since the start

  // Parts of the total that the tile's bar doesn't show yet.
  int flying_ = 0, landed_ = 0;
  bool isFilling_ = false;
};
