#pragma once
// CoinCompetitionModel counts every coin that the player gains after joining. The score climbs a ladder of levels,
// whose rewards are claimed one after the other; what is reached and not claimed is paid after the end.

#include "activity/ActivityOf.h"
#include "activity/coincompetition/CoinCompetitionConfigManager.h"
#include "sdk/storage/StorageCoinCompetition.h"

class CoinCompetitionModel : public ActivityOf<StorageCoinCompetition>, public Singleton<CoinCompetitionModel> {
 public:
  using Level = CoinCompetition::Reward;

  CoinCompetitionModel();

  // --- The ladder ---
  const Table<Level>& Levels() const { return CoinCompetitionConfigManager::Instance().CoinCompetitionRewardList; }
  const Level* GetCurrentReward() const;          // the first that isn't claimed, else the last; none without levels
  Progress ProgressIn(const Level& level) const;  // from the level before it; may be more than it needs
  int NumberOf(const Level& level) const { return static_cast<int>(&level - Levels().begin()) + 1; }
  bool IsClaimed(const Level& level) const { return Saved().reward.Contains(level.Id); }
  bool IsCanClaim() const;
  bool IsExchangeAll() const;

  // --- Playing ---
  bool IsJoined() const override { return Saved().isShowStartView; }
  void Join() override;
  void AddScore(int score);
  void Claim(Callback<void()> shown = {});  // the current level, if it is reached
  bool RevealChallenge();                   // true the first time
  void SeeEnd();                            // the entries go

  void Clear() override;
  void AddDebugRows() override;

 private:
  void OnCoins(int count) override;
  Task<> HoldBack(int count);
  int LandedScore() const;
  void OnOwedPaid(StorageCoinCompetition& record) override;
  int PreheatHours() const override;
  void OnPhase(Phase before, Phase now) override;
  void OnPosterSeen(const Poster&) override;
  EntryState Entry(const ActivityInfo::Entry& entry) const override;
  void OnEntryClaim() override;

  std::int64_t flying_ = 0;  // coins that are scored, and still on their way to the bar
};
