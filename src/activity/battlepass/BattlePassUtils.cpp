/*
 * Works out from its saved record what a season pass owes: the score gives the levels reached and,
 * past the last level, boxes at a fixed price that pay in turn. CopyTables has to fill the record
 * first, as the other functions read levels and boxes from there, and so a running pass keeps its
 * terms when the tables change. The number of opened boxes decides both the price already used up
 * and which box comes next. TakeDue lists what waits and marks it as taken in one go; handing it
 * to the player is left to the caller.
 */
#include "activity/battlepass/BattlePassUtils.h"

#include "activity/ActivityOf.h"
#include "activity/battlepass/BattlePassConfigManager.h"
#include "framework/text/StringExtension.h"

namespace BattlePassUtils {
namespace {

using Boxes = std::vector<BattlePass::BattlePassLoopRewardConfig>;
constexpr Line kLines[] = {Line::Free, Line::Buyers};
// Three times what the keenest player fills in a month. More of them come from a slip in the points of a task.
constexpr int kMostBoxes = 500;

int ToInt(std::int64_t number) { return static_cast<int>(std::clamp<std::int64_t>(number, INT_MIN, INT_MAX)); }
int LevelCount(const Pass& pass) { return static_cast<int>(pass.reward.size()); }
const Level& LevelNumber(const Pass& pass, int number) { return *pass.reward[static_cast<std::size_t>(number - 1)]; }
// Levels are numbered from 1. Number 0 is the start, so a pass without levels has its last
// threshold at 0.
int ScoreOfLevel(const Pass& pass, int number) { return number < 1 ? 0 : LevelNumber(pass, number).unlockScore(); }

// Each text is read once. One that can't be read holds no boxes.
const Boxes& BoxesOf(const Pass& pass) {
  static std::map<std::string, Boxes> known;
  const std::string& json = pass.loopRewardConfigToJson;
  // The entry exists before the text is read, so a text that fails is logged once and gives an
  // empty list from then on. References into a std::map survive later insertions, so the result
  // may be held.
  const auto [found, isNew] = known.try_emplace(json);
  if (!isNew || StringExtension::IsEmptyString(json)) return found->second;
  try {
    ReadJson(json, found->second);
  } catch (const JsonError& error) {
    Log::Error("The boxes of a season pass can't be read: {0}", error.what());
    found->second.clear();
  }
  return found->second;
}

std::vector<ResData> ContentsOfBox(const Pass& pass, int id) {
  auto& boxes = BoxesOf(pass);
  const auto box = std::ranges::find(boxes, id, &Boxes::value_type::Id);
  return box == boxes.end() ? std::vector<ResData>() : ::RewardsOf(*box);
}

// One id without contents closes all boxes. These checks also keep the division in BoxesFilled and
// the remainder in BoxNumber from meeting a zero.
bool HasBoxes(const Pass& pass) {
  if (pass.loopRewardScore < 1 || pass.reward.empty() || pass.loopRewardList.empty()) return false;
  return std::ranges::none_of(pass.loopRewardList, [&](int id) { return ContentsOfBox(pass, id).empty(); });
}

int BoxesFilled(const Pass& pass) {
  if (!HasBoxes(pass)) return 0;
  const auto way = WayToBox(pass, pass.activityScore);
  // Before the last level the way is negative, hence the lower bound. The inner max keeps the
  // upper bound from falling below it, for which std::clamp is undefined.
  return std::clamp(way.have / way.need, 0, std::max(0, kMostBoxes - pass.loopRewardCollectTimes()));
}

bool Waits(const Pass& pass, const Level& level, Line line) {
  return level.unlockScore <= pass.activityScore && !IsClaimed(level, line);
}

// isBuyer is separate from the record's isPurchase, so DueToBuyer can tell what a purchase would
// bring before it is made.
std::vector<ResData> DueTo(const Pass& pass, bool isBuyer) {
  std::vector<ResData> due;
  auto add = [&](const std::vector<ResData>& rewards) { due.insert(due.end(), rewards.begin(), rewards.end()); };
  for (auto& level : pass.reward)
    for (auto line : kLines)
      if (Waits(pass, *level, line) && (isBuyer || line == Line::Free)) add(RewardsOf(*level, line));
  const int boxes = isBuyer ? BoxesFilled(pass) : 0;
  // Goes on in turn after the boxes already opened: with two kinds and three opened, 3 % 2 = 1
  // picks the second kind.
  for (int box = 0; box < boxes; ++box) add(BoxNumber(pass, pass.loopRewardCollectTimes + box));
  return due;
}

}  // namespace

void CopyTables(Pass& pass, const BattlePassConfigManager& tables) {
  if (tables.BattlePassConfigList.empty()) return;
  auto& config = tables.BattlePassConfigList[0];
  auto& boxes = tables.BattlePassLoopRewardConfigList;
  if (pass.loopRewardScore == 0) pass.loopRewardScore = config.LoopRewardScore;
  if (pass.loopRewardList.empty()) pass.loopRewardList = config.LoopRewardList;
  if (StringExtension::IsEmptyString(pass.loopRewardConfigToJson()))
    pass.loopRewardConfigToJson = WriteJson(Boxes(boxes.begin(), boxes.end()));
  // Levels are taken over all together or not at all, so claimed marks never end up beside
  // thresholds from another table.
  if (!pass.reward.empty()) return;
  for (auto& row : tables.BattlePassRewardList) {
    auto& level = *pass.reward.AddNew();
    level.id = row.Id;
    level.unlockScore = row.ExchangeItemNum;
    level.normalRewardIds = row.NormalRewardId;
    level.normalRewardCounts = row.NormalRewardNum;
    level.purchaseRewardIds = row.KeyRewardId;
    level.purchaseRewardCounts = row.KeyRewardNum;
  }
}

// --- Levels ---

int LevelAt(const Pass& pass, int score) {
  // The index of the first level out of reach is the number of levels reached, provided the
  // thresholds rise. A score equal to a threshold has reached it.
  const auto next = std::ranges::find_if(pass.reward, [&](auto& level) { return score < level->unlockScore; });
  return static_cast<int>(next - pass.reward.begin());
}

std::optional<Progress> WayToLevel(const Pass& pass, int score) {
  const int reached = LevelAt(pass, score);
  if (reached == LevelCount(pass)) return std::nullopt;
  const int begin = ScoreOfLevel(pass, reached);
  auto& next = LevelNumber(pass, reached + 1);
  return Progress{.have = score - begin, .need = next.unlockScore - begin, .stage = next.id};
}

int ScoreAfterSkip(const Pass& pass, int levels) {
  if (levels < 1) return pass.activityScore;
  const int reached = LevelOf(pass);
  const int onTrack = std::min(levels, LevelCount(pass) - reached);
  // With no level left the present score is kept, so points already gathered towards a box aren't
  // lost. The product below is formed in 64 bits and then cut to the range of an int.
  const int score = onTrack > 0 ? ScoreOfLevel(pass, reached + onTrack) : pass.activityScore();
  return CountedOn(score, ToInt(std::int64_t{levels - onTrack} * std::max(0, pass.loopRewardScore())));
}

// In single precision and with the division first, so 21 percent of 300 are 62.
int WithBonus(const Pass& pass, int points) {
  const float bonus = static_cast<float>(pass.scoreMultiple) / 100 * static_cast<float>(points);
  return CountedOn(points, ToInt(static_cast<std::int64_t>(bonus)));
}

std::vector<ResData> RewardsOf(const Level& level, Line line) {
  if (line == Line::Free) return ::RewardsOf(level.normalRewardIds(), level.normalRewardCounts());
  return ::RewardsOf(level.purchaseRewardIds(), level.purchaseRewardCounts());
}

bool IsClaimed(const Level& level, Line line) { return line == Line::Free ? level.isNormalGet : level.isPurchaseGet; }

bool CanClaim(const Pass& pass, const Level& level, Line line) {
  return Waits(pass, level, line) && (pass.isPurchase || line == Line::Free);
}

void MarkClaimed(Level& level, Line line) {
  auto& mark = line == Line::Free ? level.isNormalGet : level.isPurchaseGet;
  mark = true;
}

// --- Boxes ---

bool LoopRewardIsOpened(const Pass& pass) { return pass.isPurchase && HasBoxes(pass); }

Progress WayToBox(const Pass& pass, int score) {
  const auto opened = std::int64_t{pass.loopRewardCollectTimes} * pass.loopRewardScore;
  // Negative before the last level, and more than the price when several boxes are filled: 560
  // points with levels up to 400 and boxes at 50 give 160/50, and 10/50 once three are opened.
  return {.have = ToInt(score - opened - ScoreOfLevel(pass, LevelCount(pass))), .need = pass.loopRewardScore};
}

int BoxesReady(const Pass& pass) { return pass.isPurchase ? BoxesFilled(pass) : 0; }

std::vector<ResData> BoxNumber(const Pass& pass, int number) {
  return ContentsOfBox(pass, pass.loopRewardList[static_cast<std::size_t>(number) % pass.loopRewardList.size()]);
}

std::vector<ResData> GetCurLoopRewards(const Pass& pass) {
  return HasBoxes(pass) ? BoxNumber(pass, pass.loopRewardCollectTimes) : std::vector<ResData>();
}

// --- All that waits ---

int CanGetRewardCount(const Pass& pass) {
  int count = BoxesReady(pass);
  for (auto& level : pass.reward)
    for (auto line : kLines)
      if (CanClaim(pass, *level, line)) ++count;
  return count;
}

std::vector<ResData> Due(const Pass& pass) { return DueTo(pass, pass.isPurchase); }
std::vector<ResData> DueToBuyer(const Pass& pass) { return DueTo(pass, /*isBuyer=*/true); }

std::vector<ResData> TakeDue(Pass& pass) {
  // Has to come before the marks and the counter, since both remove what Due looks for.
  auto due = Due(pass);
  for (auto& level : pass.reward)
    for (auto line : kLines)
      if (CanClaim(pass, *level, line)) MarkClaimed(*level, line);
  pass.loopRewardCollectTimes += BoxesReady(pass);
  return due;
}

}  // namespace BattlePassUtils
