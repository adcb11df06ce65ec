#pragma once
// The players of one week's leaderboard, as the server has last ranked them. The game never sorts, and believes nothing
// that another player has uploaded further than to show it.

#include "activity/ActivityEntityBase.h"
#include "activity/leaderboard/LeaderBoardModel.h"

// What a player tells the others, as the JSON text of an entry's extra.
struct LeaderBoardPlayerServerStruct {
  bool IsFake = false;  // a robot of the server's
  int StarCount = 0;
  std::uint64_t StarUpdateTime = 0;
  std::uint64_t PlayerId = 0;
  std::string PlayerName;
  int AvatarIconId = 0;
  int AvatarIconFrameId = 0;
  FIELDS(LeaderBoardPlayerServerStruct, IsFake, StarCount, StarUpdateTime, PlayerId, PlayerName, AvatarIconId,
         AvatarIconFrameId)

  static LeaderBoardPlayerServerStruct Mine(int starCount, std::uint64_t starUpdateTime);
};

class LeaderBoardPlayerSortController {
 public:
  // A rank that the listing doesn't mention keeps its player; those beyond the board's length are left out.
  void Update(const LeaderBoardModel::Listing& listing, int maxPlayerCount);

  int MyRank() const { return myRank_; }
  // One for each rank from 1 on, without rewards. A broken entry has no name and no head, and the player's own has the
  // name and head of this moment.
  std::vector<Standings::Player> Players() const;

 private:
  std::vector<Standings::Player> players_;
  int myRank_ = 0;
};
