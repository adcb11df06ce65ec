/*
 * Sends a score, then decides whether the reply still counts before storing its standings. The
 * number taken in Send is compared with latest_ after the wait.
 */
#include "activity/leaderboard/LeaderBoardExchange.h"

#include "engine/core/Json.h"

Task<std::optional<std::string>> LeaderBoardExchange::Send(Score score) {
  LeaderBoardModel::Upload upload;
  upload.type = type_;
  upload.activityId = score.activityId;
  upload.score = score.stars;
  upload.extra = WriteJson(LeaderBoardPlayerServerStruct::Mine(score.stars, score.starUpdateTime));
  ++latest_;
  const int number = latest_;
  const auto listing = co_await LeaderBoardModel::RequestByCreateOrGet(upload, score.maxPlayerCount);

  // If a second Send starts while the first waits, latest_ is 2 and the reply to number 1 is
  // dropped.
  if (!listing || number != latest_) co_return std::nullopt;
  // The logout runs on its own; this Send gives none without waiting for it.
  if (listing->globalExtra != upload.GlobalExtra()) {
    Tasks::Start(this, LeaderBoardModel::RequestByLogout(type_));
    co_return std::nullopt;
  }
  if (listing->leaderboardId.empty()) co_return std::nullopt;
  players_[score.activityId].Update(*listing, score.maxPlayerCount);
  co_return listing->leaderboardId;
}

const LeaderBoardPlayerSortController* LeaderBoardExchange::PlayersOf(const std::string& activityId) const {
  const auto found = players_.find(activityId);
  return found == players_.end() ? nullptr : &found->second;
}

void LeaderBoardExchange::ForgetAll() {
  players_.clear();
  ++latest_;
}
