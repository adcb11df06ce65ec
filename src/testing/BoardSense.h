#pragma once
// BoardSense is how a sensible player reads a merge board, as it lies now. It changes nothing: the seeded players make
// its moves, by the rules or with a finger. A cell of -1 means that there is none.
//   if (const auto pair = BoardSense(MergeBoardEnum::Main).PairToMerge()) rules.MergeCells(pair->from, pair->to);

#include <set>

#include "merge/MergeRules.h"

class BoardSense {
 public:
  explicit BoardSense(int boardId);

  struct Pair {
    int from, to;
  };
  std::optional<Pair> PairToMerge() const;  // webbed items first; what orders want stays as it is
  std::optional<Pair> WebToSweep() const;   // from a broom
  // Coins, energy, full-grown clocks, experience once it has grown a little, and whatever else a tap uses up.
  bool IsWorthUsing(int cell) const;
  // A generator for each open order, that of the easiest first; -1 where nothing gives what an order lacks.
  std::vector<int> GeneratorsForOrders() const;
  std::vector<int> ItemsThatNothingGives() const;  // of those that the open orders lack
  // A generator for each item that an event collects and the board lacks, that of the easiest first.
  std::vector<int> GeneratorsForEvents() const;
  // The cheapest item that the nearest order has no use for. As many as the orders ask for go last.
  int CellToSell() const;

  int Cells() const { return boards_.GetBoardCount(boardId_); }
  const MergeItem* OpenAt(int cell) const;

 private:
  int Wanted(int item) const;       // by orders, and one more when an event collects it
  int GeneratorOf(int item) const;  // the best one

  MergeManager& boards_ = MergeManager::Instance();
  const int boardId_;
  const std::map<int, int> wanted_;  // by the open orders
};
