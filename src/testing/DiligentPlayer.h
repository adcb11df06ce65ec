#pragma once
// DiligentPlayer plays the whole game by its rules, without a view and without paying: merges, works for the nearest
// order, opens chests, sells what is in the way, hands in, builds, levels up, and comes back when the energy is full.
// Designers read the balance from its diary.
//   DiligentPlayer player;
//   while (!ExperenceModel::Instance().IsMaxLevel()) player.Move();
//   std::cout << player.Curve();

#include "merge/MergeRules.h"
#include "merge/bar/MergeDeals.h"
#include "orders/Order.h"
#include "testing/BoardSense.h"

class DiligentPlayer {
 public:
  static constexpr int kMoveSeconds = 2;

  // What has happened on one level.
  struct Page {
    int orders = 0, coins = 0;  // that they paid
    int energy = 0;             // spent
    int repairs = 0;
    int seconds = 0;      // of play
    int idleSeconds = 0;  // of those, without any order
    int breaks = 0;       // for want of energy
    int coinsAtEnd = 0;
  };
  std::map<int, Page> diary;
  std::string Curve() const;  // the diary as a table

  void Move();  // throws std::runtime_error when an order asks for what nothing on the board gives

 private:
  bool HandIn();
  bool Build();
  bool Merge();
  bool Collect();
  bool OpenChest();
  bool Unpack();
  bool Produce();
  void MakeRoom();
  void Wait(std::int64_t seconds);

  Page& Today();

  MergeManager& boards_ = MergeManager::Instance();
  MergeRules rules_{MergeBoardEnum::Main};
  MergeDeals deals_{MergeBoardEnum::Main};
  std::optional<BoardSense> sense_;  // of this move
  int sinceFrame_ = 0;               // seconds
};
