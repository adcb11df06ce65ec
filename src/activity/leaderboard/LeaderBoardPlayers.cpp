/*
 * Turns the server's listing into rows to show, and the player's own state into what is uploaded.
 * Update puts an entry into the slot of its rank by way of PlayerOf, which reads the uploaded text
 * and falls back to an empty player where that is broken. Players hands out a copy in which the
 * player's own row has the present name and head, so a change of these shows without a new
 * listing.
 */
#include "activity/leaderboard/LeaderBoardPlayers.h"

#include "config/tables/GlobalConfigManager.h"
#include "engine/core/Utf8.h"
#include "framework/text/StringUtils.h"
#include "sdk/Utils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

constexpr std::size_t kLongestName = 20;  // letters, as in the settings
constexpr int kNoRow = -1;                // of the avatars and their frames

std::uint64_t MyId() { return StorageManager::Instance().GetStorage<StorageCommon>().playerId; }

// One short line. Whoever has chosen no name goes by the one that the settings would give.
std::string NameToShow(std::string_view chosen, std::uint64_t playerId) {
  auto letters = FromUtf8(StringUtils::Trim(chosen));
  // A line break inside the name goes too: "a\nb" becomes "ab".
  std::erase_if(letters, [](char32_t letter) { return letter < U' '; });
  // The cut counts whole letters, so it never splits one of several bytes.
  return letters.empty() ? "Player " + Utils::PlayerIdToString(playerId) : ToUtf8(letters.substr(0, kLongestName));
}

// Its head follows from its id, and so stays the same from one update to the next.
AvatarViewState RobotOf(const std::string& entryId) {
  auto& heads = GlobalConfigManager::Instance().AvatarList;
  // With 10 heads, id 8812 takes the one at index 2. An id that can't be read counts as 0.
  const auto number = StringUtils::ReadWhole<std::uint64_t>(entryId).value_or(0);
  return {.HeadIconId = heads.empty() ? kNoRow : heads[number % heads.size()].Id,
          .HeadIconFrameId = kNoRow,
          .UserName = NameToShow("Robot" + entryId, number)};
}

Standings::Player Nobody(int score = 0) {
  return {.avatar = {.HeadIconId = kNoRow, .HeadIconFrameId = kNoRow, .UserName = {}}, .score = score};
}

Standings::Player PlayerOf(const LeaderBoardModel::Entry& entry) try {
  const auto extra = Json::Parse(entry.extra);
  // A bare 17 is valid JSON too, but has no fields to read.
  if (!extra.IsObject()) return Nobody(entry.score);
  LeaderBoardPlayerServerStruct told;
  ReadJson(extra, told);
  if (told.IsFake) return {.avatar = RobotOf(entry.id), .score = entry.score};
  return {.avatar = {.HeadIconId = std::max(0, told.AvatarIconId),
                     .HeadIconFrameId = std::max(0, told.AvatarIconFrameId),
                     .UserName = NameToShow(told.PlayerName, told.PlayerId)},
          .score = told.StarCount};
} catch (const JsonError&) {
  return Nobody(entry.score);
}

}  // namespace

LeaderBoardPlayerServerStruct LeaderBoardPlayerServerStruct::Mine(int starCount, std::uint64_t starUpdateTime) {
  const auto me = HeadIconUtils::GetMyViewState();
  auto* frame = HeadIconUtils::GetUserAvatarFrame(me);
  return {.StarCount = starCount,
          .StarUpdateTime = starUpdateTime,
          .PlayerId = MyId(),
          .PlayerName = me.UserName,
          .AvatarIconId = me.HeadIconId,
          .AvatarIconFrameId = frame ? frame->Id : 0};
}

void LeaderBoardPlayerSortController::Update(const LeaderBoardModel::Listing& listing, int maxPlayerCount) {
  for (auto& entry : listing.entries) {
    // This comes before the cast and the resize: rank 0 has no slot, and a huge rank would ask for
    // as many slots.
    if (entry.rank < 1 || entry.rank > maxPlayerCount) continue;
    const auto rank = static_cast<std::size_t>(entry.rank);
    // Ranks that were skipped get an empty player until an entry fills them.
    if (players_.size() < rank) players_.resize(rank, Nobody());
    players_[rank - 1] = PlayerOf(entry);
  }
  myRank_ = listing.me.rank;
}

// The player is found by the server's word alone: anybody can upload anybody's id.
std::vector<Standings::Player> LeaderBoardPlayerSortController::Players() const {
  auto players = players_;
  // The rank is 0 before the first listing, and may lie beyond the slots.
  if (myRank_ < 1 || myRank_ > std::ssize(players)) return players;
  auto& me = players[static_cast<std::size_t>(myRank_ - 1)].avatar;
  me = HeadIconUtils::GetMyViewState();
  me.UserName = NameToShow(me.UserName, MyId());
  return players;
}
