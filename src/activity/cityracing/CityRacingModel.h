#pragma once
// CityRacingModel leads the player through the rounds of a city race. Every coin that is gained is a star of the round
// that has started; paying its box makes the next one. A week ends with its medals, after the last round or when its
// time is over, and until then holds up the next.

#include "activity/ActivityOf.h"
#include "activity/cityracing/CityRacingUtils.h"

class CityRacingModel : public ActivityOf<StorageCityRacing>, public Singleton<CityRacingModel> {
 public:
  using Week = StorageCityRacing;
  using Round = StorageCityRacingRound;

  CityRacingModel();

  // --- The round ---
  std::shared_ptr<Round> CurRound() const;  // none before the race has begun
  bool IsJoined() const override;           // the current round has started
  void Join() override;
  int GetStar() const;
  void AddStar(int count);
  void OpenRoundRewardPopup(Round& round);  // pays its box, once, and shows it

  // --- The end ---
  // The oldest week that is over, or has no round left, and whose medals the player has yet to see.
  Week* GetFirstWeekCanGetReward() const;

  void Clear() override;
  void AddDebugRows() override;

 private:
  void CreateRound();
  bool HasRoundLeft() const;
  void AfterBox();

  // --- The ways in ---
  void ShowRace();
  void ShowStartPopup();
  void EnterRound();
  bool IsDue(const Popup& popup) const override;
  bool OpenPopup(const Popup& popup) override;
  void OnPosterSeen(const Poster& poster) override;
  void AfterPoster(const Poster& poster, bool byButton) override;
  EntryState Entry(const ActivityInfo::Entry& entry) const override;
  void OnEntryTap(const ActivityInfo::Entry&) override { ShowRace(); }
  void OnEntryClaim() override { ShowRace(); }

  // --- Hooks ---
  int PreheatHours() const override;
  bool IsReady() const override { return !Saved().isFinish; }
  void OnRunBegun() override { CreateRound(); }
  void OnTimesChanged(Week& week) override;
  void OnPhase(Phase before, Phase now) override;
  void OnSecond() override;
  void OnCoins(int count) override;

  // --- After the end ---
  bool ShowEnd() override;
  bool IsResExist(const Week& week) const;
  void CompletedStorageActivity();
  bool IsSettled(const Week& week) const override { return week.isFinish; }
  bool BlocksNext(const Week& week) const override { return !week.isFinish; }
};
