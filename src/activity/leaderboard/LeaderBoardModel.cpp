/*
 * Wraps the callbacks of APIManager in coroutines, one for each kind of leaderboard request. The
 * Request functions build a protocol message and await Ask, which gives the reply or none. Fill
 * writes the same player data for joining and for updating, and Read turns entries into plain
 * structs, so that callers see no protocol types.
 */
#include "activity/leaderboard/LeaderBoardModel.h"

#include "engine/core/Json.h"
#include "net/APIManager.h"
#include "protocol/leaderboard_api.pb.h"

namespace LeaderBoardModel {
namespace {

// Both the arguments that Fill sends and the text of GlobalExtra come from here.
// LeaderBoardExchange compares that text with the server's, so a change here makes boards joined
// before look like another week's.
Json UniqueArgs(const Upload& upload) { return Json::Object{{"ActivityId", upload.activityId}, {"Version", "1"}}; }

void Fill(Protocol::LeaderboardData& data, const Upload& upload) {
  data.set_leaderboard_type(upload.type);
  data.set_score(std::to_string(upload.score));
  data.set_extra(upload.extra);
  data.set_global_extra(upload.GlobalExtra());
  // The Json needs a name of its own to live as long as the loop over its members.
  for (const auto arguments = UniqueArgs(upload); auto& [name, value] : arguments.Members())
    (*data.mutable_unique_args())[name] = value.Get<std::string>();
}

Entry Read(const Protocol::LeaderboardEntry& entry) {
  // Caps instead of wrapping: 3000000000 becomes 2147483647, not a negative number.
  auto narrow = [](std::uint64_t number) { return static_cast<int>(std::min<std::uint64_t>(number, INT_MAX)); };
  return {.id = entry.leaderboard_entry_id(),
          .score = narrow(entry.score()),
          .rank = narrow(entry.rank()),
          .extra = entry.extra()};
}

// Gives none for a request that has failed.
template <class Request, class Reply = Protocol::ReplyOf<Request>> Task<std::optional<Reply>> Ask(Request request) {
  // Shared with onReply, which fills it; after an error it stays empty.
  const auto answer = std::make_shared<std::optional<Reply>>();
  const Signal answered;
  auto onReply = [answer, answered](const Reply& reply) {
    *answer = reply;
    // Comes after the reply is stored, because the waiting coroutine reads it as soon as it goes
    // on.
    answered.Complete();
  };
  auto onError = [answered](const APIError& error) {
    Log::Error("### {0} response Error ###{1}", Reply::descriptor()->name(), error.message);
    answered.Complete();
  };
  APIManager::Instance().Send(request, onReply, onError);
  co_await answered;
  co_return std::move(*answer);
}

}  // namespace

std::string Upload::GlobalExtra() const { return UniqueArgs(*this).Write(); }

Task<std::optional<Listing>> RequestByCreateOrGet(Upload upload, int leadBoardLength) {
  Protocol::CListMultipleLeaderboards request;
  auto& query = *request.add_query_list();
  query.set_leaderboard_type(upload.type);
  // A negative length would turn into a huge unsigned count.
  query.set_count(static_cast<std::uint32_t>(std::max(0, leadBoardLength)));
  Fill(*query.mutable_update_data(), upload);
  const auto reply = co_await Ask(request);
  if (!reply || !reply->leaderboards().contains(upload.type)) co_return std::nullopt;

  auto& board = reply->leaderboards().at(upload.type);
  if (!board.has_me() || !board.has_info()) co_return std::nullopt;
  Listing listing;
  for (auto& entry : board.leaderboard_entries()) listing.entries.push_back(Read(entry));
  listing.me = Read(board.me());
  listing.leaderboardId = board.me().leaderboard_id();
  listing.globalExtra = board.info().extra();
  co_return listing;
}

Task<bool> RequestByUpdate(Upload upload) {
  Protocol::CUpdateMultipleLeaderboards request;
  Fill(*request.add_data_list(), upload);
  const auto reply = co_await Ask(request);
  co_return reply.has_value();
}

// Names only the type, so the caller needn't know which week's board the player is on.
Task<bool> RequestByLogout(std::string type) {
  Protocol::CQuitMultipleLeaderboards request;
  request.add_leaderboard_type_list(type);
  const auto reply = co_await Ask(request);
  co_return reply.has_value();
}

}  // namespace LeaderBoardModel
