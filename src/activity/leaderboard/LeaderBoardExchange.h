#pragma once
// LeaderBoardExchange uploads the player's score of a week, and keeps the standings that come back. They aren't saved.
//   const auto boardId = co_await exchange.Send(score);
//   if (boardId) Show(exchange.PlayersOf(score.activityId)->Players());

#include "activity/leaderboard/LeaderBoardPlayers.h"

class LeaderBoardExchange : public Object {
 public:
  struct Score {
    std::string activityId;  // of the week
    int stars = 0;
    std::uint64_t starUpdateTime = 0;
    int maxPlayerCount = 0;
  };

  explicit LeaderBoardExchange(std::string_view type) : type_(type) {}

  // The id of the board, which the first exchange joins. None when the server doesn't answer, when a later exchange has
  // begun meanwhile, and when the player is still on another week's board; he leaves that then.
  Task<std::optional<std::string>> Send(Score score);

  // None before the server has told them.
  const LeaderBoardPlayerSortController* PlayersOf(const std::string& activityId) const;
  void Forget(const std::string& activityId) { players_.erase(activityId); }
  void ForgetAll();  // also what is still on its way

 private:
  const std::string type_;
  std::map<std::string, LeaderBoardPlayerSortController> players_;  // by the run's id
  int latest_ = 0;                                                  // the replies to earlier ones are dropped
};
