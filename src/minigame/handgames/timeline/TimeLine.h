#pragma once
// TimeLine runs actions on the things below its node's child "Root", each at its moment. Actions report when they have
// finished, if their row says so, and the time line ends at as many reports as it awaits.

#include "config/tables/MiniGameTables.h"

class TimeLine : public Component {
 public:
  using Row = MiniGame::AsmrCustomerTimeLineCfg;

  // Drops what the one before still had to do. `onEnd` is called again at every report after the end, as a looping
  // animation sends them.
  void Play(const Row& row, Callback<void()> onEnd);
  void Drop();

 private:
  Task<> ExecuteLater(const MiniGame::AsmrActionCfg* action, int milliseconds);
  Task<> EndAfterTheLastAction();
  void CheckEnd(int run);

  const Row* row_ = nullptr;
  Callback<void()> onEnd_;
  int run_ = 0;  // counts the time lines, so that a report reaches its own alone
  int reportsToCome_ = 0;
};
