#pragma once
// TreasureHuntModel turns energy that is spent on the board into hammers, and a hammer breaks one cell of the current
// level. The key has no fixed cell: each blow draws whether it finds the key, which ends the level, or a small reward.
// The hunt keeps the wallet's hammers; they lapse with the next run, which begins with one.

#include "activity/ActivityOf.h"
#include "activity/treasurehunt/TreasureHuntConfigManager.h"
#include "sdk/storage/StorageTreasureHunt.h"

class TreasureHuntModel : public ActivityOf<StorageTreasureHunt, OneRecord>, public Singleton<TreasureHuntModel> {
 public:
  using Level = TreasureHunt::LevelConfig;

  TreasureHuntModel();

  // --- Hammers ---
  int GetHammer() const { return inSave_.hammer; }
  int GetCastEnergy() const;  // that the next award takes

  // --- Levels ---
  int LevelCount() const;
  const Level* GetTreasureHuntLevelConfig() const;  // the current one, after the end the last; none without levels
  static constexpr int kMostCells = 100;            // more are a slip in the table, and nobody could tell them apart
  static int CellsOf(const Level& level);
  std::vector<ResData> FinalRewards() const;
  bool IsBreak(int index) const { return Saved().breakItems.Contains(index); }

  // --- Playing ---
  bool IsJoined() const override { return Saved().isStart; }
  void Join() override;
  // One blow, with all that it pays; then TREASURE_HUNT_ITEM_BREAK tells the cell, whether the key was found, and the
  // id and count of a random reward. False, and no blow, without a hammer, on a broken cell or after the end.
  bool BreakItem(int index);

  void AddDebugRows() override;

 private:
  bool DrawKey(const Level& level, int cellsLeft) const;
  ResData PayRandomReward(const Level& level, int cellsLeft);
  void FinishLevel(const Level& level);
  void FlyHammer(const MergeTap& tap);

  bool IsListening() const override { return IsRunning(); }  // energy counts before the player has joined
  bool IsReady() const override;
  void OnPeriodBegun(StorageTreasureHunt& record) override { record.hammer = 1; }
  void OnPaidTap(MergeTap& tap) override;
  int GetRes(int) const override { return GetHammer(); }
  void ChangeRes(int id, int by, const ItemChangeReasonArgs&) override;
  Ref<Node> FlyTarget(int id) const override;
  std::optional<PackGoods> PackOf(int shopId, const Origin&) const override;
  Delivery PurchaseSuccess(const Purchase& purchase) override;
  EntryState Entry(const ActivityInfo::Entry&) const override;
  std::optional<std::vector<ResData>> PrizesOf(const Poster& poster) const override;
  void OnPosterSeen(const Poster& poster) override;
  void AfterPoster(const Poster& poster, bool byButton) override;

  StorageTreasureHunt& inSave_;  // also while no run is known, so that a gift of hammers isn't lost without a network
};
