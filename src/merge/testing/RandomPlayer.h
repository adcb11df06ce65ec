#pragma once
// RandomPlayer plays a board without seeing it: merges, moves, taps, bags and rewards, one legal move after the other.
//   Random::Seed(7);
//   RandomPlayer player;
//   for (int i = 0; i < 1000; ++i) player.Move();

#include "engine/core/Random.h"
#include "merge/MergeRules.h"

class RandomPlayer {
 public:
  explicit RandomPlayer(int boardId = MergeBoardEnum::Main) : boardId_(boardId), rules_(boardId) {}

  struct Made {
    const char* name;
    bool produced = false;  // something came out of a generator
  };
  Made Move() {
    int cells = boards_.GetBoardCount(boardId_);
    int from = Random::Range(0, cells), to = Random::Range(0, cells);
    switch (Random::Range(0, 8)) {
      case 0: return {"tap", rules_.Tap(from) >= TapResult::Replaced};
      case 1: PutInBag(from); return Made{"into the bag"};
      case 2: TakeFromBag(from); return Made{"out of the bag"};
      case 3: TakeReward(from); return Made{"out of the reward box"};
      case 4: MergeAnything(from); return Made{"merge"};
      default: Drop(from, to); return Made{"drop"};
    }
  }

 private:
  void Drop(int from, int to) {
    if (rules_.CanMerge(from, to))
      rules_.MergeCells(from, to);
    else if (from != to && boards_.IsOpen(from, boardId_) && IsFree(to))
      boards_.SwapBoardItem(from, to, boardId_);
  }
  // Where a player looks for a pair, this one tries all cells.
  void MergeAnything(int from) {
    for (int to = 0; to < boards_.GetBoardCount(boardId_); ++to)
      if (rules_.CanMerge(from, to)) return rules_.MergeCells(from, to);
  }
  void PutInBag(int from) {
    if (!boards_.IsOpen(from, boardId_) || !boards_.IsBoardItemExist(from, boardId_) || boards_.IsBagFull(boardId_))
      return;
    boards_.PauseCd(from, boardId_);
    boards_.AddBagItem(boards_.GetBoardItem(from, boardId_), boardId_);
    boards_.RemoveBoardItem(from, boardId_);
  }
  void TakeFromBag(int near) {
    int count = boards_.GetBagCount(boardId_), cell = boards_.FindEmptyGrid(near, boardId_);
    if (count > 0 && cell >= 0) boards_.UseBgItem(Random::Range(0, count), cell, boardId_);
  }
  void TakeReward(int near) {
    int cell = boards_.FindEmptyGrid(near, boardId_);
    if (cell >= 0 && boards_.GetRewardCount(boardId_) > 0) boards_.TakeReward(cell, boardId_);
  }
  bool IsFree(int index) const { return boards_.IsOpen(index, boardId_) || !boards_.IsBoardItemExist(index, boardId_); }

  MergeManager& boards_ = MergeManager::Instance();
  int boardId_;
  MergeRules rules_;
};
