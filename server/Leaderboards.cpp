// Leaderboards: one for each type and run of a live event. A player writes the entry of the token's owner and no other.
// Rivals are robots from a file of the staff, which climb with the clock alone.

#include "Service.h"
#include "framework/text/StringUtils.h"
#include "protocol/leaderboard_api.pb.h"

namespace {

constexpr std::size_t kLongestText = 1024;
constexpr int kLargestBatch = 8;  // boards in one request; the game names one
constexpr std::int64_t kDayMs = 86'400'000, kUnknownRunMs = 7 * kDayMs;
constexpr std::string_view kRobotExtra = R"({"IsFake":true})";

struct Board {
  std::int64_t id = 0, createdAt = 0, endTime = 0;
};

// The run is part of the board's name, so that nobody can give the others' board the end of another run.
Board FindOrMakeBoard(Visit& visit, const LeaderboardData& data) {
  const auto named = data.unique_args().find("ActivityId");
  const auto run = named == data.unique_args().end() ? std::string() : named->second;
  if (std::max({data.leaderboard_type().size(), data.global_extra().size(), run.size()}) > kLongestText)
    throw Refusal{PARAMETER_ERROR, "the board's name is too long"};
  visit.db.Run("INSERT OR IGNORE INTO boards (type, run, global_extra, created_at, end_time) VALUES (?, ?, ?, ?, ?)",
               {data.leaderboard_type(), run, data.global_extra(), visit.now, visit.now + kUnknownRunMs});
  // The staff may prolong a run, and anybody can guess the next one's id and make its board early.
  if (const auto times = TimesOfRun(visit, run))
    visit.db.Run("UPDATE boards SET created_at = MAX(created_at, ?), end_time = ? WHERE type = ? AND run = ?",
                 {times->start, times->end, data.leaderboard_type(), run});
  const auto row =
      visit.db.Run("SELECT id, created_at, end_time FROM boards WHERE type = ? AND run = ? AND global_extra = ?",
                   {data.leaderboard_type(), run, data.global_extra()});
  return {.id = row.Get<std::int64_t>(0), .createdAt = row.Get<std::int64_t>(1), .endTime = row.Get<std::int64_t>(2)};
}

// Also after the end: the game may have held back its last score. An unchanged score keeps its time, which decides
// ties.
Board Store(Visit& visit, const LeaderboardData& data) {
  const auto score = StringUtils::ReadWhole<std::int64_t>(data.score());
  if (!score || *score < 0) throw Refusal{PARAMETER_ERROR, "that is no score"};
  if (data.extra().size() > kLongestText) throw Refusal{PARAMETER_ERROR, "the player's extra is too long"};
  const auto board = FindOrMakeBoard(visit, data);
  visit.db.Run(
      "INSERT INTO entries VALUES (?, ?, ?, ?, ?) ON CONFLICT DO UPDATE SET extra = excluded.extra,"
      " updated_at = IIF(score = excluded.score, updated_at, excluded.updated_at), score = excluded.score",
      {board.id, visit.player, *score, data.extra(), visit.now});
  return board;
}

struct Competitor {
  std::string id;
  std::int64_t score = 0;
  std::string extra;
  std::int64_t updatedAt = 0;
  bool isAsking = false;
};

// Robots take the seats that players leave free, the first of the file first.
std::vector<Competitor> RobotsOf(const Json& file, const Board& board, std::int64_t now, std::size_t players) {
  std::vector<Competitor> robots;
  const auto seats = file["Seats"].Get<std::size_t>(SIZE_MAX);
  const auto climbedUntil = std::max(board.createdAt, std::min(now, board.endTime));
  const auto minutes = (climbedUntil - board.createdAt) / 60'000;
  for (auto& robot : file["Robots"].Elements()) {
    if (players + robots.size() >= seats) break;
    const auto gained = robot["PerDay"].Get<std::uint32_t>() * minutes / (24 * 60);
    robots.push_back({.id = robot["Id"].Get<std::string>(),
                      .score = robot["Start"].Get<std::uint32_t>() + gained,
                      .extra = std::string(kRobotExtra),
                      .updatedAt = climbedUntil});
  }
  return robots;
}

// Of equal scores a player's goes before a robot's, and the earlier before the later.
std::vector<Competitor> Ranking(Visit& visit, const std::string& type, const Board& board) {
  std::vector<Competitor> field;
  for (auto& row :
       visit.db.Rows("SELECT player, score, extra, updated_at FROM entries WHERE board = ? ORDER BY updated_at, rowid",
                     {board.id}))
    field.push_back({.id = std::to_string(row.Get<std::uint64_t>(0)),
                     .score = row.Get<std::int64_t>(1),
                     .extra = row.Get<std::string>(2),
                     .updatedAt = row.Get<std::int64_t>(3),
                     .isAsking = row.Get<std::uint64_t>(0) == visit.player});
  const auto robots = visit.Entered("leaderboards", type,
                                    [&](const Json& file) { return RobotsOf(file, board, visit.now, field.size()); });
  if (robots) field.insert(field.end(), robots->begin(), robots->end());
  std::ranges::stable_sort(field, std::greater(), &Competitor::score);
  return field;
}

void List(Visit& visit, const LeaderboardQueryItem& query, LeaderboardListItem& listed) {
  auto& data = query.update_data();
  if (data.leaderboard_type() != query.leaderboard_type()) throw Refusal{PARAMETER_ERROR, "the types differ"};
  const auto board = Store(visit, data);
  const auto boardId = std::to_string(board.id);
  listed.set_current_leaderboard_id(boardId);
  auto& info = *listed.mutable_info();
  info.set_leaderboard_id(boardId);
  info.set_extra(data.global_extra());
  info.set_created_at(board.createdAt);
  info.set_end_time(board.endTime);

  std::uint64_t rank = 0;
  for (auto& competitor : Ranking(visit, data.leaderboard_type(), board)) {
    LeaderboardEntry entry;
    entry.set_leaderboard_id(boardId);
    entry.set_leaderboard_entry_id(competitor.id);
    entry.set_rank(++rank);
    entry.set_score(competitor.score);
    entry.set_extra(competitor.extra);
    entry.set_updated_at(competitor.updatedAt);
    if (competitor.isAsking) *listed.mutable_me() = entry;
    if (rank > query.offset() && rank - query.offset() <= query.count()) *listed.add_leaderboard_entries() = entry;
  }
}

// Nobody else is served meanwhile, and a request has room for a hundred thousand boards.
void CheckBatch(int boards) {
  if (boards > kLargestBatch) throw Refusal{PARAMETER_ERROR, "the request names too many boards"};
}

void ListLeaderboards(Visit& visit, const CListMultipleLeaderboards& request, SListMultipleLeaderboards& reply) {
  CheckBatch(request.query_list_size());
  for (auto& query : request.query_list()) {
    auto& listed = (*reply.mutable_leaderboards())[query.leaderboard_type()];
    listed.Clear();
    List(visit, query, listed);
  }
}

void UpdateLeaderboards(Visit& visit, const CUpdateMultipleLeaderboards& request, SUpdateMultipleLeaderboards&) {
  CheckBatch(request.data_list_size());
  for (auto& data : request.data_list()) Store(visit, data);
}

// The entry stays. Else the others would move up, and a game that dies before it has paid would find its rank gone.
void QuitLeaderboards(Visit&, const CQuitMultipleLeaderboards&, SQuitMultipleLeaderboards&) {}

}  // namespace

void ServeLeaderboards(Service& service) {
  service.db.Run(
      "CREATE TABLE IF NOT EXISTS boards (id INTEGER PRIMARY KEY, type TEXT NOT NULL, run TEXT NOT NULL,"
      " global_extra TEXT NOT NULL, created_at INTEGER NOT NULL, end_time INTEGER NOT NULL,"
      " UNIQUE (type, run, global_extra))");
  service.db.Run(
      "CREATE TABLE IF NOT EXISTS entries (board INTEGER NOT NULL REFERENCES boards,"
      " player INTEGER NOT NULL REFERENCES players ON DELETE CASCADE, score INTEGER NOT NULL, extra TEXT NOT NULL,"
      " updated_at INTEGER NOT NULL, PRIMARY KEY (board, player))");
  service.On(&ListLeaderboards);
  service.On(&UpdateLeaderboards);
  service.On(&QuitLeaderboards);
}
