#pragma once
// MergeRules are the moves on one board, each complete with all that follows from it. They need no view: the board's
// view calls them and shows what has happened.
//   MergeRules rules(MergeBoardEnum::Main);
//   if (rules.CanMerge(31, 32)) rules.MergeCells(31, 32);
//   if (rules.Tap(40) == TapResult::NoEnergy) OfferEnergy();

#include "framework/ResData.h"
#include "merge/MergeManager.h"

// Covered is Produced, after which a live event has put its own item on the tapped cell: that isn't to be used.
enum class TapResult { Nothing, Opening, NoEnergy, BoardFull, Recharging, Replaced, Produced, Covered };

class MergeRules {
 public:
  explicit MergeRules(int boardId) : boardId(boardId) {}
  int boardId;

  // --- Merging ---
  bool HasBegun(int a, int b) const;  // one of two equal boxes has given something already: they stay apart
  // Two equal items become the next one of their chain, or one tool with the uses of both, on the second cell.
  bool CanMerge(int from, int to) const;
  void MergeCells(int from, int to);
  // After each merge, with the new item, the old one and whether a copy came in a bubble.
  Callback<void(int index, int id, int oldId, bool bubble)> onMerged;
  void TryOpenBoxes(int index);  // left, right, below and above a cell

  // --- Tools ---
  // Each does nothing and gives false when the target has become something else; a tool is spent or loses one use.
  static bool IsTool(MergeItemType type);  // it has uses, and asks before each
  bool IsPlain(int index) const;           // an ordinary item in the open, as tools want it
  bool CanSplit(int index) const;
  bool NeedsSpeedUp(int index) const;
  bool IsWanted(int foodId, int building) const;
  bool RaiseLevel(int tool, int target, int targetId);
  bool Copy(int tool, int target, int targetId);
  bool Split(int tool, int target, int targetId);
  bool SpeedUp(int tool, int target, int targetId);
  void Sweep(int broom, int web);
  void Feed(int food, int building);

  // A tap on a special item uses it up: it pays a resource, which is in the wallet at once, or helps the generators.
  // What belongs to a live event goes to that event, and stays while none takes it.
  ResData Use(int index);

  // --- Producing ---
  TapResult Tap(int index);
  // Puts a product on a cell. Gives false, after a log line, when there is no such item.
  bool ProductOneItem(int oldIndex, int newIndex, int id, RefreshItemSource source = RefreshItemSource::product,
                      MergeItemStatus state = MergeItemStatus::open, bool isFreeTimeProduct = false);
  // What a timed producer has made and held goes onto the free cells around it. Gives whether anything came.
  bool TimeProductItem(int index);
  bool FreeTimeProductItem(int index);
  bool IsInProductCD(int index) const;  // waits for products or its activation

 private:
  using Item = StorageMergeItem;
  static constexpr int kFirstTried = 1;  // where the search for a copy's cell begins
  MergeManager::ItemPtr At(int index) const { return boards_.GetBoardItem(index, boardId); }
  const MergeItem* RowAt(int index) const;
  bool Is(int index, int id) const;
  void Merge(int index, int id, int oldId, RefreshItemSource source, int productCount = 0, int extraProduct = 0);
  bool MergeToProdcutBubble(int index, int id, int oldId);
  void MergeToProdcutExp(int index, int id);
  void UseCharge(int tool);
  // --- Steps of Use ---
  void Spend(int index);  // takes the item off the board
  void Harvest(int index, const MergeItem& row);
  ResData PayOut(int index, const MergeItem& row, int resource);
  void SpeedUpBoard(int index, const MergeItem& row);
  // --- Steps of Tap ---
  TapResult TapProducer(int index, const MergeItem& row);
  TapResult TapEmptyProducer(int index, const MergeItem& row, MergeItemStatus state);
  TapResult TapTimeProducer(int index, const MergeItem& row);
  int DrawOutput(int index, const MergeItem& row);
  // A useless item gives way to its substitute; each doubling by the frenzy raises the product by a level.
  int Improve(int drawn, int frenzy) const;
  // While energy is unlimited, the wallet takes none, and the analytics hear what was spared.
  void PayForProduct(const MergeItem& producer, int product, int price, bool isFree);
  bool CheckProduct(int id) const;
  void EndCharge(Item& item, const MergeItem& row);
  // A producer that has ended makes room for what it leaves behind.
  void Replace(int index, const MergeItem& row, MergeItemStatus state, RefreshItemSource source);

  MergeManager& boards_ = MergeManager::Instance();
  MergeConfigManager& rows_ = MergeConfigManager::Instance();
};
