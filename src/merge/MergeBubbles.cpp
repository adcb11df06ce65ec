// Bubbles: whether one comes, and its minute, which a video stops.

#include "config/tables/GlobalConfigManager.h"
#include "engine/core/Random.h"
#include "framework/helpers/ExtendMethods.h"
#include "merge/BubbleDebug.h"
#include "merge/MergeManager.h"
#include "sdk/ConfigurationController.h"

static constexpr std::int64_t kDay = 86400;
static int Number(const char* key) { return GlobalConfigManager::Instance().GetNumValue(key); }

// --- Whether one comes ---

bool BubbleDebug::IsHeeded() { return ConfigurationController::Instance().version == VersionStatus::DEBUG; }

// The draw hits when it is below the row's first rate: with a rate of 30, a draw of 29 hits and 30
// misses, and a rate of 0 can't hit.
bool MergeManager::IsCanOccurBubble(int id) const {
  auto* row = MergeConfigManager::Instance().GetItemConfig(id);
  if (!row || row->Bubble_rate.empty()) return false;
  const int draw = Random::Range(0, 100);
  const bool isHit = draw < row->Bubble_rate[0];
  if (!BubbleDebug::IsHeeded()) return isHit;

  auto& debug = BubbleDebug::Instance();
  debug.bubbleCreateInfo = Format("randomRate:{0},occurRate:{1}", {draw / 100.0, row->Bubble_rate[0] / 100.0});
  if (!isHit) debug.bubbleFaileInfo = "随机未命中";  // "the draw missed"
  // In a debug build a forced answer replaces the draw, but not the refusal above for an item with
  // no row or no rate.
  return debug.forced.value_or(isHit);
}

// The day's counts are read as they stand. RefreshBubbleInfo is what clears them when the day
// changes, so it has to run before this is asked on a new day.
bool MergeManager::TodayIsCanProductBubble(int id) const {
  auto& board = Current();
  auto* row = MergeConfigManager::Instance().GetItemConfig(id);
  if (!row) return false;
  // Both limits are inclusive: with a limit of 3, a count of 2 still lets a bubble come and a
  // count of 3 doesn't.
  const bool isAtLimit =
      board.todayBubbleCount >= Number("TodayMaxBubbleCount") || board.todayBubbleInfo.Get(id) >= row->Day_bubble_count;
  const bool isAllowed = !isAtLimit && GetCreateBubbleCD() == 0;
  if (!BubbleDebug::IsHeeded()) return isAllowed;

  auto& debug = BubbleDebug::Instance();
  // "The day's or the item's limit is reached", or "in the pause between two bubbles".
  if (!isAllowed) debug.bubbleFaileInfo = isAtLimit ? "今日已到达最大数量 | 单个气泡到达上限" : "两次气泡CD中";
  return debug.forced.value_or(isAllowed);
}

int MergeManager::RandomBubbleType(int id) const {
  auto* row = MergeConfigManager::Instance().GetItemConfig(id);
  const bool hasKinds = row && !row->Unlcok_power_bubble.empty();
  return hasKinds ? ExtendMethods::GetRandomWithPower(row->Unlcok_power_bubble) : 0;
}

void MergeManager::SetBoardItemBubbleType(int type, int index, int boardId) { Cell(index, boardId)->bubbleType = type; }

int MergeManager::GetCreateBubbleCD() const {
  auto last = static_cast<std::int64_t>(Current().lastProductBubbleTime());
  // With the last bubble at 1000 and a pause of 60, this gives 30 at 1030 and 0 from 1060 on. A
  // clock that now stands before the last bubble gives 0, or the wait would grow beyond the whole
  // pause.
  return Now() < last ? 0 : static_cast<int>(std::max<std::int64_t>(0, last + Number("ProductBubbleCD") - Now()));
}

void MergeManager::RecordBubbleInfo(int id) {
  // This must come before the new time is stored. Afterwards the last bubble would look like
  // today's, and yesterday's counts would carry on.
  RefreshBubbleInfo();
  auto& board = Current();
  ++board.todayBubbleCount;
  board.lastProductBubbleTime = Now();
  board.todayBubbleInfo.Set(id, board.todayBubbleInfo.Get(id) + 1);
}

void MergeManager::RefreshBubbleInfo(bool force) {
  auto& board = Current();
  // Whole days are compared, not 24 hours: 86399 and 86400 are a second apart but fall on days 0
  // and 1. The time of the last bubble is kept, so the pause runs on across midnight.
  if (!force && Now() / kDay == static_cast<std::int64_t>(board.lastProductBubbleTime()) / kDay) return;
  board.todayBubbleCount = 0;
  if (!board.todayBubbleInfo.empty()) board.todayBubbleInfo.Clear();
}

// --- Its minute ---

int MergeManager::GetBubbleLeftCdTime(Item& item) const {
  if (!IsBubble(item) || !Row(item)) return 0;
  if (item.isPause) return item.pauseCDTime;
  // The time left is derived from the opening time at each call; nothing counts down. A paused
  // bubble has answered above with its stored rest.
  return static_cast<int>(std::max<std::int64_t>(0, BubbleCD - Since(item.openTime)));
}

int MergeManager::BubbleBreakProduct() {
  constexpr int kCoins = 10203;
  const int product = Number("bubble_break_product");
  return product > 0 ? product : kCoins;
}

void MergeManager::PauseCd(int index, int boardId) {
  auto item = GetBoardItem(index, boardId);
  if (!item || !Row(*item) || item->isPause) return;
  // The rest must be stored before the flag is set, because GetBubbleLeftCdTime returns
  // pauseCDTime for a paused item and would hand back the old value.
  if (IsBubble(*item)) item->pauseCDTime = GetBubbleLeftCdTime(*item);
  item->isPause = true;
}

void MergeManager::ResumeCd(int index, int boardId) {
  auto item = GetBoardItem(index, boardId);
  if (!item || !item->isPause) return;
  // The opening time is moved so that the rest comes out as it was: of 60 seconds with 40 left, a
  // resume at 1000 sets 980, and 60 - 20 is 40 again.
  if (IsBubble(*item)) item->openTime = Now() - (BubbleCD - item->pauseCDTime);
  item->isPause = false;
}

void MergeManager::PauseAllCdTime(int boardId) {
  for (int i = 0; i < GetBoardCount(boardId); ++i)
    if (GetBubbleLeftCdTime(i, boardId) > 0) PauseCd(i, boardId);
}

void MergeManager::ResumAllCdTime(int boardId) {
  for (int i = 0; i < GetBoardCount(boardId); ++i)
    if (GetBubbleLeftCdTime(i, boardId) > 0) ResumeCd(i, boardId);
}
