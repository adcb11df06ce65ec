#pragma once
// What the tests of the weekly events do on the board.

#include "activity/ActivityFixture.h"

template <class Test> class PlayingWeekly : public Playing<Test> {
 protected:
  static constexpr int kCell = 31;
  // Worth 5, 11, 24 and 52.
  static constexpr int kBanana = 30101, kBunch = 30102, kBasket = 30103, kFeast = 30104;

  static MergeManager& Boards() { return MergeManager::Instance(); }
  // On the main board and in its reward box.
  static int Count(int item) { return OnBoard(item) + InRewardBox(item); }
  static int OnBoard(int item) {
    int count = 0;
    for (int cell = 0; Boards().GetBoardItem(cell, MergeBoardEnum::Main); ++cell)
      count += Boards().GetBoardItem(cell, MergeBoardEnum::Main)->id == item;
    return count;
  }
  static int InRewardBox(int item) {
    int count = 0;
    for (int place = 0; place < Boards().GetRewardCount(MergeBoardEnum::Main); ++place)
      count += Boards().GetRewardItem(place, MergeBoardEnum::Main)->id == item;
    return count;
  }

  // Puts an item on the board and taps it until it is gone.
  void Use(int item) {
    this->PutItem(kCell, item);
    for (int tap = 0; tap < 2 && Boards().GetBoardItem(kCell, MergeBoardEnum::Main)->id == item; ++tap)
      this->Press("cell " + std::to_string(kCell));
  }
};
