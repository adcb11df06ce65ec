#pragma once
// ConchMusicModel adds dog biscuits to every order. A tap on one feeds Biscuit, whose score climbs a ladder of stages.
// A stage is paid with the tap that reaches it, one a tap; the tile in the order strip tells of it when the biscuit has
// landed there.

#include "activity/conchmusic/ConchMusicConfigManager.h"
#include "activity/kit/ScoreLadder.h"
#include "activity/leaderboard/WeeklyEvent.h"
#include "sdk/storage/StorageConchMusic.h"

// The first argument of the main window. The second is true to open it without its way to the board.
enum class DogMainShowType { Open, Failed };

class ConchMusicModel : public WeeklyEvent<StorageConchMusic>, public Singleton<ConchMusicModel> {
 public:
  static constexpr int kDogCookie = 20101;

  ConchMusicModel();

  // --- The stages ---
  ScoreLadder<ConchMusic::Reward> Stages() const;
  int GetCurIndex() const { return Saved().curIndex; }  // how many are paid
  bool IsComplete() const { return Stages().LevelAt(TotalScore()) == Stages().Top(); }

  // --- Playing ---
  static int GetDogCoin(int price);  // the biscuits of an order that is worth so many coins
  bool IsJoined() const override { return Saved().isShowStartView; }
  bool IsListening() const override { return IsRunning(); }
  void Join() override;
  std::vector<ResData> AddScore(int score);  // gives what it has paid
  void EndActivity();                        // the time has run out under the open window

  void AddDebugRows() override;

 private:
  // --- Orders ---
  void OnOrderMade(StorageOrderItem& order, int price) override;
  void FillCard(const StorageOrderItem& order, OrderCardInfo& card) const override;
  void OnOrderDone(const StorageOrderItem& order, OrderStep step, const Vec3& from) override;

  // --- Biscuits ---
  struct Meal {
    int worth = 0;
    int stages = 0;  // that it has paid
    std::vector<ResData> paid;
  };
  void OnItemUsed(int item, int cell) override;
  Task<> Feed(int item, int cell, Meal meal);
  Task<> Sing(std::string song);
  void CheckActivitySuccess();

  // --- Hooks ---
  EntryState Entry(const ActivityInfo::Entry& entry) const override;
  void OnEntryTap(const ActivityInfo::Entry& entry) override;
  bool IsDue(const Popup& popup) const override;
  void OnPosterSeen(const Poster& poster) override;
  std::optional<std::vector<ResData>> PrizesOf(const Poster&) const override;
  void OnPhase(Phase before, Phase now) override;
  std::vector<ResData> Owed(const StorageConchMusic& week) const override;
  void OnOwedPaid(StorageConchMusic& week) override;

  // What is in the save, and what the tile doesn't show yet.
  int flyingScore_ = 0, untoldStages_ = 0;
  bool isSinging_ = false;
};
