#pragma once
// FishPondCleanupModel keeps a series of boards of 5 by 5 cells. A board is revealed, perhaps unlocked with diamonds,
// and then cleared: each cell takes the item that it asks for from the main board, or tokens in its place. A cell pays
// its own reward, and more when it completes a row, a column, a diagonal or the board.

#include "activity/ActivityOf.h"
#include "activity/fishpond/FishPondCleanupConfigManager.h"
#include "sdk/storage/StorageFishPondCleanup.h"

class FishPondCleanupModel : public ActivityOf<StorageFishPondCleanup>, public Singleton<FishPondCleanupModel> {
 public:
  static constexpr int kSide = 5, kCells = kSide * kSide;
  using Board = StorageFishPondCleanupBoard;
  using Line = std::vector<int>;  // of cells

  FishPondCleanupModel();

  // --- Boards. A level is the number of a board, from 0. ---
  int BoardCount() const { return static_cast<int>(Saved().boards.size()); }
  int GetCleanupLevel() const { return Saved().level; }
  const Board& GetBoard(int level) const;  // a blank one where there is none
  const Board& GetBoard() const { return GetBoard(std::min(GetCleanupLevel(), BoardCount() - 1)); }
  const FishPondCleanup::Config& GetFishPondCleanupConfigByLevel() const;  // a blank one where there is none
  int UnlockPrice() const;                                                 // in diamonds
  static bool IsActivityFinish(const StorageFishPondCleanup& record);      // every board is cleared
  bool IsEndSoon() const { return GetCleanupLevel() >= BoardCount() - 1; }

  // --- Cells ---
  static int ItemOf(const Board& board, int index);  // 0 where there is no such cell
  static bool IsCleared(const Board& board, int index);
  static int ClearedCount(const Board& board);
  int GetFishTokenCount(int index) const;
  bool IsHave(int itemId) const;
  bool IsPlayable(int index) const;  // the board is revealed and unlocked, and the cell still open
  // What clearing the cell would complete: its column, row and diagonals, or the whole board alone.
  std::vector<Line> GetLine(int index) const;
  std::vector<ResData> GetTurnInReward(int index) const;  // what it would pay; tells the analytics, for a preview too

  // --- Playing ---
  bool IsJoined() const override { return Saved().isShowStart; }
  void Join() override;
  void RevealBoard();
  bool UnlockLevel();  // takes the diamonds; false when they are missing
  // Takes the item or the tokens, clears the cell and pays. Nothing happens when they are gone or the cell is cleared.
  // FishPond_CLEANUP_TURNIN then tells the merge board, the cell, the rewards and the lines.
  void TurnIn(int index, bool isUseToken);
  static void ShowEndPopup(StorageFishPondCleanup& record);  // tells how a run went; no step of the event leads to it

  void AddDebugRows() override;

 private:
  Board& EditBoard() { return *Edit().boards[static_cast<std::size_t>(GetCleanupLevel())]; }
  bool Completes(int index, const Line& line) const;
  bool IsPretendingItems() const;
  bool TakePayment(int index, bool isUseToken);
  void FinishLevel();
  bool IsCanGet() const;

  bool IsReady() const override { return GetCleanupLevel() < BoardCount(); }
  void OnTimesChanged(StorageFishPondCleanup& record) override;
  void OnSecond() override;
  bool WantsItem(int item) const override;
  EntryState Entry(const ActivityInfo::Entry& entry) const override;
  std::optional<std::vector<ResData>> PrizesOf(const Poster& poster) const override;
  void OnPosterSeen(const Poster& poster) override;
  std::optional<PackGoods> PackOf(int shopId, const Origin&) const override;
  Delivery PurchaseSuccess(const Purchase& purchase) override;
  void AddShopCells(Node& parent) override;

  Ref<UIWindow> reportedPoster_;
  std::shared_ptr<bool> isHaveAll_ = std::make_shared<bool>();  // a tester's switch: every item counts as at hand
};
