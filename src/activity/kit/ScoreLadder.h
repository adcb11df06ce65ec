#pragma once
// ScoreLadder reads a table of levels that a score climbs. A row's "Score" is all that the level takes, counted from
// the start. Levels count from 1 in the order of the rows; a player who has reached none is at level 0.
//   const ScoreLadder ladder(tables.Levels);
//   for (int level = ladder.LevelAt(before) + 1; level <= ladder.LevelAt(now); ++level) Pay(RewardsOf(ladder[level]));

#include "activity/ActivityEntityBase.h"
#include "activity/ActivityTables.h"

template <class Row> class ScoreLadder {
 public:
  // The ladder only looks at the rows. A run may swap its tables, so make one whenever it is needed.
  explicit ScoreLadder(std::span<const Row> rows) : rows_(rows) {}

  int Top() const { return static_cast<int>(rows_.size()); }
  bool Has(int level) const { return level >= 1 && level <= Top(); }
  const Row& operator[](int level) const {
    if (!Has(level)) throw std::out_of_range("the ladder has no level " + std::to_string(level));
    return rows_[static_cast<std::size_t>(level - 1)];
  }

  int LevelAt(int score) const {
    int level = 0;
    while (level < Top() && score >= (*this)[level + 1].Score) ++level;
    return level;
  }

  // The way to a level from the one before it. A score beyond the level has more than it needs.
  Progress In(int level, int score) const {
    const int from = level > 1 ? (*this)[level - 1].Score : 0;
    return {.have = std::max(0, score - from), .need = (*this)[level].Score - from, .stage = level};
  }
  // The same for a bar that stops at the level. Beyond the top it shows the whole score.
  Progress Towards(int level, int score) const {
    if (!Has(level)) return {.have = score, .stage = level};
    auto progress = In(level, score);
    progress.have = std::min(progress.have, progress.need);
    return progress;
  }

  std::vector<ResData> RewardsAt(int level) const {  // none where there is no such level
    return Has(level) ? RewardsOf((*this)[level]) : std::vector<ResData>();
  }

 private:
  std::span<const Row> rows_;
};

template <class Row> ScoreLadder(const Table<Row>&) -> ScoreLadder<Row>;
