#pragma once
// MergeDeals are what the player can do to one cell for diamonds, for a video or for coins. Like MergeRules they need
// no view, and each is complete with its payment.
//   MergeDeals deals(MergeBoardEnum::Main);
//   if (deals.DealAt(31).price > 0 && !deals.Buy(31)) OfferDiamonds();

#include "merge/MergeManager.h"

// What holds an item back, and what it takes to end that.
struct Deal {
  enum Kind { None, Web, Bubble, Closed, Opening, Product, TimeProduct };
  Kind kind = None;
  int price = 0;    // diamonds; 0 when they don't help
  int seconds = 0;  // left of its clock
  bool hasVideo = false;
  int videoSeconds = 0;  // that one video takes from the clock
};

struct Sale {
  int index = -1;
  MergeManager::ItemPtr item;
  int coins = 0;
};

class MergeDeals {
 public:
  explicit MergeDeals(int boardId) : boardId_(boardId) {}

  // --- Waiting, and paying not to ---
  Deal DealAt(int index) const;
  bool Buy(int index, bool isFree = false);  // false, and nothing changes, without the diamonds or anything to buy
  void WatchedVideo(int index);
  bool CanStart(int index) const;  // a box that waits for the player; one opens at a time
  void Start(int index);

  // --- Selling ---
  bool CanSell(int index) const;
  std::optional<Sale> Sell(int index);
  // The coins go back and the item returns as it was: to its cell, or to the reward box when that is taken.
  enum class Undone { NoCoins, OnBoard, InRewardBox };
  Undone Undo(const Sale& sale);

  // A choice chest becomes one of its gifts, in the reward box. False when the cell holds no chest that offers it.
  bool Choose(int index, int gift);

 private:
  MergeManager::ItemPtr At(int index) const { return boards_.GetBoardItem(index, boardId_); }
  const MergeItem* RowAt(int index) const;
  Deal Waiting(StorageMergeItem& item, const MergeItem& row) const;
  void Free(int index, Deal::Kind kind);
  void OpenBubble(int index, const std::string& paidWith);
  void Shorten(int index, const Deal& deal);

  MergeManager& boards_ = MergeManager::Instance();
  int boardId_;
};
