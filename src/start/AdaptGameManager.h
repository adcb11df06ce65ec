#pragma once
// AdaptGameManager lets a player of the game's earlier generation begin this one: level, orders, village, stories and
// board start anew, and the diamonds stay. Each save is looked at once.

struct AdaptGameManager {
  static bool AdaptGame();  // true when the save was an old one until now
};
