#pragma once
// LeaderBoardModel speaks to the server's leaderboards: each function is one request, and nothing is kept.
//   const auto listing = co_await LeaderBoardModel::RequestByCreateOrGet(upload, 20);
// A request that fails is logged, and gives nothing or false.

namespace LeaderBoardModel {

// The player's score, and the board that it is for.
struct Upload {
  std::string type;  // "CatSwimmingLeaderBoard"
  std::string activityId;
  std::int64_t score = 0;
  std::string extra;  // what the others get to see of the player

  std::string GlobalExtra() const;  // names the board; the server hands it back letter for letter
};

struct Entry {
  std::string id;
  int score = 0;
  int rank = 0;
  std::string extra;
};

struct Listing {
  std::vector<Entry> entries;
  Entry me;
  std::string leaderboardId;
  std::string globalExtra;
};

// Joins the board, stores the score and lists the best. A reply that lacks the board or the player gives nothing.
Task<std::optional<Listing>> RequestByCreateOrGet(Upload upload, int leadBoardLength);
Task<bool> RequestByUpdate(Upload upload);  // only stores the score
Task<bool> RequestByLogout(std::string type);

}  // namespace LeaderBoardModel
