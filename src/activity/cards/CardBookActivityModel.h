#pragma once
// CardBookActivityModel is the card event: while a run is open, its theme is the one in use, packages are kept, and the
// album has its tiles in the order strip. The cards themselves belong to CardBookModel and stay.

#include "activity/ActivityOf.h"
#include "activity/cards/CardBookStates.h"
#include "sdk/storage/StorageCardCollectionActivity.h"

class CardBookActivityModel : public ActivityOf<StorageCardCollectionActivity>,
                              public Singleton<CardBookActivityModel> {
 public:
  static constexpr std::string_view kCollectionEntry = "Dc_GameCardCollection", kPackageEntry = "Dc_GameCardPackage";

  CardBookActivityModel();

  std::optional<CardBookThemeState> CurrentTheme() const;      // of the run that is known, whatever its phase
  std::optional<CardBookThemeState> GetThemeOnOpened() const;  // the same, while the run is open for the player
  bool TakesSecondWeights(std::uint64_t getTime) const;        // a package that came at that time
  // The theme in use, while it lacks a card. Until the server has listed its runs, the theme of the last run which the
  // player has met counts as the one in use.
  std::optional<CardBookThemeState> ThemeOfNewPackages() const;

  void OnSecond() override;
  std::string PathOf(std::string_view path) const override;

  EntryState Entry(const ActivityInfo::Entry& entry) const override;
  void OnEntryTap(const ActivityInfo::Entry& entry) override;
  bool CheckEntryGuide(const ActivityInfo::Entry& entry) override;

  bool IsJoined() const override;  // has seen the poster, or has a full album, which needs none
  void OnPosterSeen(const Poster& poster) override;
  void AfterPoster(const Poster& poster, bool byButton) override;

  void Clear() override;
  void AddDebugRows() override;

 private:
  bool IsReady() const override;
  void OnPhase(Phase before, Phase now) override;
  bool IsDue(const Popup&) const override { return IsRunning(); }
  bool OpenPopup(const Popup& popup) override;
  void OnRunBegun() override;
  void OnPeriodBegun(StorageCardCollectionActivity&) override;
  void OnTimesChanged(StorageCardCollectionActivity& record) override { KeepTheme(record); }
  bool IsSettled(const StorageCardCollectionActivity&) const override { return false; }  // records stay for ever

  void KeepTheme(StorageCardCollectionActivity& record);
  void ConsumeSpareCardsOfOtherThemes();

  double nextFetch_ = 0;  // Clock::RealTime, of the theme's files
};
