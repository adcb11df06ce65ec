/*
 * Keeps the score of a round from nothing but its record, the tables and the clock. NewRound
 * copies the robots' values into the record, UpdateAll moves their scores on with time, and
 * Players sorts them together with the player. CollectStar joins these steps: when the player
 * fills the bar it brings the robots up to date, takes the rank and stores the box of that place.
 */
#include "activity/cityracing/CityRacingUtils.h"

#include "activity/ActivityOf.h"
#include "activity/cityracing/CityRacingConfigManager.h"
#include "engine/core/Random.h"

namespace CityRacingUtils {
namespace {

using Robot = StorageCityRacingRobot;

constexpr double kMinuteMs = 60'000;
constexpr int kRobotAvatars = 6;

CityRacingConfigManager& Tables() { return CityRacingConfigManager::Instance(); }

std::shared_ptr<Robot> NewRobot(const CityRacing::RobotConfig& row) {
  // Growth and ranking read these copies, so they don't look the robot up in the table again.
  auto robot = std::make_shared<Robot>();
  robot->robotConfigId = row.Id;
  robot->playerName = Tables().DrawRobotName();
  robot->avatarIconId = Random::Range(0, kRobotAvatars);
  robot->robotType = row.RobotType;
  robot->scoreGrowSpeed = row.ScoreGrowSpeed;
  robot->addScoreMinInterval = row.AddScoreMinInterval;
  robot->scoreLimit = row.ScoreLimit;
  return robot;
}

// The stars that a robot has grown by now, at most the whole bar.
int GrownStars(const Robot& robot, const Round& round) {
  // Growth stops at the end of the round, however late it is asked for.
  const auto passedMs = std::min(Clock::ServerMs(), round.endTime()) - round.startTime();
  // The speed is in stars a minute: 30 for 200 seconds make 100.
  double stars = static_cast<double>(std::max<std::int64_t>(passedMs, 0)) * robot.scoreGrowSpeed() / kMinuteMs;
  // Such a robot follows the player's score: with a limit of 0.5 and 10 stars of the player it
  // stops at 5.
  if (robot.robotType == CityRacing::Limit)
    stars = std::min<double>(stars, robot.scoreLimit() * static_cast<float>(round.score()));
  return static_cast<int>(std::max(0.0, std::min<double>(stars, round.maxScore())));
}

// A robot loses every tie, unless it has filled the bar by its own growth: then that moment counts.
std::uint64_t GetUpdateTime(const Robot& robot, const Round& round) {
  // A limited robot can fill its bar only by leave of the player's score, so it has no arrival of
  // its own to count.
  const bool hasArrived = robot.score >= round.maxScore && robot.robotType != CityRacing::Limit;
  if (!hasArrived || robot.scoreGrowSpeed <= 0) return UINT64_MAX;
  // Worked out from the speed and not taken from the clock, as the score may be brought up to date
  // long after the bar was full. With 100 stars at 30 a minute it is 200,000 ms after the start.
  const double tookMs = round.maxScore() * kMinuteMs / robot.scoreGrowSpeed();
  return static_cast<std::uint64_t>(round.startTime()) + static_cast<std::uint64_t>(tookMs);
}

bool Higher(const CityRacingPlayer& one, const CityRacingPlayer& other) {
  return one.stars != other.stars ? one.stars > other.stars : one.updateTime < other.updateTime;
}

}  // namespace

std::shared_ptr<Round> NewRound(int number, std::int64_t endTime) {
  auto* row = Tables().CityRacingRoundConfigList.Find(number);
  if (!row) return nullptr;
  auto round = std::make_shared<Round>();
  round->roundConfigId = number;
  round->startTime = Clock::ServerMs();
  round->endTime = endTime;
  // At least 1, or a round without stars would already be full.
  round->maxScore = std::max(row->MaxScore, 1);
  // Numbers that the table doesn't know are skipped, so the list may be shorter than the row.
  for (int id : row->RobotConfigId)
    if (auto* robot = Tables().CityRacingRobotConfigList.Find(id)) round->robotList.Add(NewRobot(*robot));
  return round;
}

std::string GetRoundString(const Round& round) {
  return Format("{0}/{1}", {round.roundConfigId(), Tables().CityRacingRoundConfigList.size()});
}

void CollectStar(Round& round, int count) {
  const int score = std::min(CountedOn(round.score, count), round.maxScore());
  // Leaving an unchanged score alone also keeps the time of arrival: coins after a full bar must
  // not make the player later.
  if (Clock::ServerMs() >= round.endTime || score == round.score) return;
  round.score = score;
  round.scoreUpdateTime = static_cast<std::uint64_t>(Clock::ServerMs());
  // The box belongs to a full bar, so a score that goes down loses it again.
  round.unCollectRewards.Clear();
  if (!IsFull(round)) return;
  // The robots' scores may be old, so they catch up before the rank is taken, and after the
  // player's score is set, because limited robots depend on it.
  UpdateAll(round);
  RewardBook::Enter(round.unCollectRewards, GetRewardsByRank(round, MyRank(round)));
}

void UpdateAll(Round& round) {
  for (auto& robot : round.robotList) {
    const int grown = GrownStars(*robot, round);
    // Robots move in jumps larger than their interval: with 5, a robot goes from 0 to 6, not to 5.
    // The score doesn't go down here when a limit falls.
    const bool isStep = grown - robot->score > std::max(0, robot->addScoreMinInterval());
    // The full bar is exempt from the step, or a robot with an interval of 500 would never arrive.
    if (isStep || grown == round.maxScore) robot->score = grown;
  }
}

std::vector<CityRacingPlayer> Players(const Round& round) {
  // Before the first star the player's time is that of an empty record, and robots that haven't
  // arrived have the latest time there is, so the player leads a tie.
  std::vector<CityRacingPlayer> players{{.stars = round.score, .updateTime = round.scoreUpdateTime}};
  for (auto& robot : round.robotList)
    players.push_back({.seat = players.size(), .stars = robot->score, .updateTime = GetUpdateTime(*robot, round)});
  // Stable, so robots with equal stars and times keep the order of their list.
  std::ranges::stable_sort(players, Higher);
  return players;
}

int MyRank(const Round& round) {
  const auto players = Players(round);
  return static_cast<int>(std::ranges::find_if(players, &CityRacingPlayer::IsMe) - players.begin()) + 1;
}

std::vector<ResData> GetRewardsByRank(const Round& round, int rank) {
  auto* row = Tables().CityRacingRoundConfigList.Find(round.roundConfigId);
  // Ranks start at 1. Places beyond the row's boxes get an empty list, which means no box.
  if (!row || rank > std::ssize(row->RewardConfigId)) return {};
  auto* box = Tables().CityRacingRewardConfigList.Find(row->RewardConfigId[static_cast<std::size_t>(rank - 1)]);
  return box ? RewardsOf(*box) : std::vector<ResData>();
}

}  // namespace CityRacingUtils
