// What generators, timed producers and hungry buildings do with time.

#include "app/ServerDay.h"
#include "engine/core/Format.h"
#include "framework/events/EventDispatcher.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/text/StringUtils.h"
#include "merge/MergeManager.h"

namespace {

MergeConfigManager& Rows() { return MergeConfigManager::Instance(); }

// A clock of `total` seconds that began at a moment.
Countdown From(Stored<std::uint64_t>& begin, int total) {
  // The start is taken by reference because reading it may also correct it: a clock that began in
  // the future begins now.
  auto elapsed = MergeManager::Since(begin);
  // A wait that is over has no seconds left and full progress. A total of 0 ends here too, before
  // the division. With 240 of 600 seconds gone, the line below gives 360 and 0.4.
  if (elapsed >= total) return {0, 1};
  return {static_cast<int>(total - elapsed), static_cast<float>(elapsed) / static_cast<float>(total)};
}

// Most stores count from their last refill, some from their last product, as plain generators do.
Stored<std::uint64_t>& CoolsDownFrom(const MergeItem& row, StorageMergeItem& item) {
  // productTime moves with each counted product and inCdTime with a refill. Taking products from a
  // store that uses inCdTime therefore does not put off its next refill, while a plain generator
  // waits its full time from the last product.
  return row.Max_output_amount > 0 && !row.Is_product_all_cd ? item.inCdTime : item.productTime;
}

}  // namespace

// --- Generators ---

int MergeManager::GetProductCdTime(Item& item) {
  auto* row = Row(item);
  if (!row) return 0;
  // Both kinds of cool down are given in minutes and returned in seconds. Cd_time may be a
  // fraction and is rounded up, so a short one never becomes 0.
  if (row->Big_smale_cd.empty()) return static_cast<int>(std::ceil(row->Cd_time * 60));
  // Generators with changing cool downs note the day on first use, for ResumeBuildCD to compare
  // with. The turn wraps around: with two entries, a bsIndex of 3 takes the second.
  if (item.bsRefreshTime == 0) item.bsRefreshTime = Clock::ServerMs();
  return row->Big_smale_cd[static_cast<std::size_t>(item.bsIndex) % row->Big_smale_cd.size()] * 60;
}

std::vector<int> MergeManager::GetCdSpeedCost(const Item& item) {
  auto* row = Row(item);
  if (!row) return {};
  std::vector<int> cost = row->Cdspeed_cost;
  if (row->Big_smale_cdspeed.empty()) return cost;
  auto turns = StringUtils::Split(row->Big_smale_cdspeed, ';');
  auto turn = CommonUtils::StringToIntList(turns[static_cast<std::size_t>(item.bsIndex) % turns.size()]);
  // The turn's numbers replace the first ones of the general cost and the rest stay: {5, 1, 2}
  // with a turn of {8, 3} gives {8, 3, 2}. The list must grow before the copy, or a longer turn
  // would be written past its end.
  if (cost.size() < turn.size()) cost.resize(turn.size());
  std::ranges::copy(turn, cost.begin());
  return cost;
}

// Moves on to the next cool down in the row's list. The first call on a new day goes back to the
// first entry instead and notes that day.
void MergeManager::ResumeBuildCD(Item& item) {
  ++item.bsIndex;
  if (PlayersDay::IsToday(static_cast<std::int64_t>(item.bsRefreshTime()))) return;
  item.bsIndex = 0;
  item.bsRefreshTime = Clock::ServerMs();
}

void MergeManager::RefreshMaxStoreCount(Item& item) {
  auto* row = Row(item);
  if (!Rows().IsStoreItem(row) || GetMergeItemStatus(item) != MergeItemStatus::open) return;
  // A store that is empty and whose clocks have never run is filled to its most at once. Starting
  // both clocks here keeps this from happening again when it is next empty.
  if (item.storeMax < 1 && item.productTime == 0 && item.inCdTime == 0) {
    item.productTime = item.inCdTime = Now();
    item.storeMax = row->Max_output_amount;
  }
  auto& begin = CoolsDownFrom(*row, item);
  // A hungry building gains nothing while products are left.
  if (begin == 0 || (row->Type == MergeItemType::eatBuild && item.storeMax > 0)) return;
  int coolDown = GetProductCdTime(item);
  // A cool down of 0 must leave here, since the next line divides by it.
  if (coolDown == 0 || Since(begin) < coolDown) return;
  // Only whole cool downs count: with 10 minutes and an amount of 2, 25 minutes give 4. The other
  // 5 minutes are not carried over, because inCdTime restarts at the refill.
  auto gained = Since(begin) / coolDown * row->Output_amount;
  const int before = item.storeMax;
  // Rows with Is_product_all_cd gain only when empty. As they count from productTime, which is not
  // moved here, it is the filled store that keeps them from gaining twice. The sum is capped in 64
  // bits before it becomes an int, so a very long absence cannot overflow it, and a count below 0
  // starts from 0.
  if (!row->Is_product_all_cd || item.storeMax < 1)
    item.storeMax =
        static_cast<int>(std::min<std::int64_t>(std::max(0, item.storeMax()) + gained, row->Max_output_amount));
  if (item.storeMax == before) return;  // an idle board leaves the save alone
  item.inCdTime = Now();
  ResumeBuildCD(item);
}

int MergeManager::GetLeftProductCount(Item& item) {
  auto* row = Row(item);
  if (!row) return 0;
  // A generator that has given all it ever will must not get its products back when the cool down
  // ends.
  bool usedUp =
      Rows().IsDeathProductItem(row, item.productWheel, true) || Rows().IsDeathBoxItem(row, item.productWheel);
  // Asking is what ends a cool down: nothing else runs when the time is up, so the count is reset
  // and the store refilled here. Code that needs the current number must come through this method
  // and not read the fields.
  if (!usedUp && item.productCount >= row->Output_amount &&
      Since(CoolsDownFrom(*row, item)) >= GetProductCdTime(item)) {
    item.productCount = 0;
    RefreshMaxStoreCount(item);
  }
  return CountLeft(*row, item);
}

// Stores count down in storeMax, plain generators count up in productCount: after 2 of 3 products,
// 1 is left. This only reads, so for an item in the bag an ended cool down does not show.
int MergeManager::CountLeft(const MergeItem& row, const Item& item) {
  return Rows().IsStoreItem(&row) ? item.storeMax() : row.Output_amount - std::max(0, item.productCount());
}

int MergeManager::GetLeftProductCountInBag(int index, int boardId) const {
  auto item = GetBagItem(index, boardId);
  auto* row = item ? Row(*item) : nullptr;
  return row ? CountLeft(*row, *item) : 0;
}

Countdown MergeManager::GetLeftProductTime(Item& item) {
  auto* row = Row(item);
  // Asking for the count first also ends a cool down that is over, so time is given only for a
  // generator that is really empty and will produce again.
  if (!Rows().IsEnergyProductItem(row) || GetLeftProductCount(item) >= 1 ||
      Rows().IsDeathBoxItem(row, item.productWheel))
    return {};
  return From(CoolsDownFrom(*row, item), GetProductCdTime(item));
}

int MergeManager::GetProductCdByLine(int line, int boardId) {
  auto item = FirstOf(boardId, [&](auto& row) { return row.In_line == line; });
  return item ? GetLeftProductTime(*item).seconds : 0;
}

// A store that is already refilling keeps its clock, so taking another product does not set it
// back. A full one starts now, or its idle time would count as cool down. This has to run before
// the product is taken: afterwards a full store would already look like one that is refilling.
void MergeManager::RefreshInCdTime(int index, int boardId) {
  auto item = Cell(index, boardId);
  auto* row = Row(*item);
  bool refilling = Rows().IsStoreItem(row) && item->storeMax < row->Max_output_amount;
  if (!refilling) item->inCdTime = Now();
}

void MergeManager::StartStore(Item& item, int extra) {
  auto* row = Row(item);
  if (!row) return;
  // The extra count stands in for the row's booster factor and is also added to the first products
  // below: a 42 started with an extra of 3 holds 2 + 3 = 5.
  item.boosterFactor = extra != 0 ? extra : row->Booster_factor;
  if (!Rows().IsStoreItem(row)) return;
  // A hungry building starts empty and in the time state, as it has eaten nothing yet.
  if (row->Type == MergeItemType::eatBuild) {
    item.state = static_cast<int>(MergeItemStatus::time);
    item.storeMax = 0;
  } else if (GetMergeItemStatus(item) == MergeItemStatus::open) {
    item.storeMax = (row->Original_count > 0 ? row->Original_count : row->Output_amount) + extra;
    item.inCdTime = Now();
  }
}

// Sets the store to one Output_amount whatever it held, so a 42 with 5 products goes to 2. Unlike
// StartStore, it does not look at Original_count.
void MergeManager::SetOrginalStoreCount(Item& item) {
  auto* row = Row(item);
  if (!Rows().IsStoreItem(row) || GetMergeItemStatus(item) != MergeItemStatus::open) return;
  item.storeMax = row->Output_amount;
  item.inCdTime = Now();
}

void MergeManager::ResetProductCD(int index, int boardId) {
  auto item = GetBoardItem(index, boardId);
  if (item && Row(*item)) {
    item->productCount = 0;
    item->productTime = 0;
  }
}

void MergeManager::RecordProductInfo(int index, int boardId, RefreshItemSource source) {
  auto item = Cell(index, boardId);
  // Timed products have a clock and counts of their own, so a generator that does both keeps the
  // two apart. Unlimited production spares only the other kind.
  if (source == RefreshItemSource::timeProduct) {
    item->timProductTime = Now();
    ++item->timeProductCount;
    --item->timeStoreMax;
  } else if (!IsSpared(*item, boardId)) {
    item->productTime = Now();
    ++item->productCount;
    // storeMax also goes down for generators without a store and may fall below 0. It means
    // nothing for them: CountLeft reads their productCount.
    --item->storeMax;
  }
  // The line's count grows even for products that were spared. It belongs to the board and is
  // shared by the generators of the line, so GetMergeLineProductItemId goes on from where another
  // of them stopped.
  if (int line = Rows().GetMergeLineById(item->id)) {
    auto& counts = save_.mergeBoards[boardId]->lineProducts;
    counts.Set(line, counts.Get(line) + 1);
  }
}

int MergeManager::GetMergeLineProductItemId(int index, int boardId) const {
  auto item = GetBoardItem(index, boardId);
  if (!item) return 0;
  int line = Rows().GetMergeLineById(item->id);
  return Rows().GetMergeLineProductItemId(item->id, GetStorageBoard(boardId)->lineProducts.Get(line));
}

// Counts for each output with a limit how many products have come since it last did. With outputs
// [11, 12] and intervals [0, 3], an 11 raises the count of 12 by one and a 12 sets it back to 0. A
// product that is not among the outputs changes nothing.
void MergeManager::RecordDropInterval(int index, int productId, int boardId) {
  auto item = GetBoardItem(index, boardId);
  auto* row = item ? Row(*item) : nullptr;
  if (!row || !row->Output.Has(productId)) return;
  auto& missing = item->dropIntervalDic;
  for (std::size_t i = 0; i < std::min(row->Output.size(), row->Max_Drop_Interval.size()); ++i) {
    int output = row->Output[i];
    if (row->Max_Drop_Interval[i] > 0 && output != productId) missing.Set(output, missing.Get(output) + 1);
  }
  missing.Set(productId, 0);
}

int MergeManager::GetDropIntervalOutputId(int index, int boardId, int playerLevel) {
  auto item = GetBoardItem(index, boardId);
  auto* row = item ? Row(*item) : nullptr;
  if (!row) return 0;
  // The levels apply only if there is one for each output; otherwise they are ignored. An output
  // the player is too low for keeps its count and can fall due later.
  bool limited = !row->OutputLimit.empty() && row->OutputLimit.size() == row->Output.size();
  for (auto& [output, count] : item->dropIntervalDic) {
    auto place = static_cast<std::size_t>(std::ranges::find(row->Output, output) - row->Output.begin());
    // The saved counts may name an output that the row does not have, or one that has no interval.
    if (place >= row->Output.size() || place >= row->Max_Drop_Interval.size()) continue;
    if (limited && playerLevel < row->OutputLimit[place]) continue;
    int limit = row->Max_Drop_Interval[place];
    if (limit <= 0 || count < limit) continue;
    // The id is copied first because output refers into the dictionary that Set is about to
    // change. For the same reason the loop ends here and does not go on.
    int due = output;
    item->dropIntervalDic.Set(due, 0);
    return due;
  }
  return 0;
}

void MergeManager::Earlier(Stored<std::uint64_t>& start, int seconds) {
  // The start is unsigned, so taking off more than it holds would wrap around to a huge number; it
  // stops at 0 instead. Negative seconds count as none.
  start = start - std::min<std::uint64_t>(start, static_cast<std::uint64_t>(std::max(seconds, 0)));
}

// Moving the starts back has the same effect as waiting. A clock at 0 has not begun and stays so.
void MergeManager::SpeedUpOneItem(Item& item, int seconds) {
  for (auto* clock : {&item.productTime, &item.timProductTime, &item.inCdTime, &item.activeTime})
    Earlier(*clock, seconds);
}

void MergeManager::SpeedUpAllItem(int seconds, int boardId) {
  for (auto& item : Cells(boardId)) SpeedUpOneItem(*item, seconds);
}

// --- Unlimited production ---

bool MergeManager::IsSpared(const Item& item, int boardId) {
  // The check for the running time comes last because it may send an event; for items that are
  // never spared it is not even asked.
  auto* row = Row(item);
  return Rows().IsEnergyProductItem(row) && !Rows().IsLimitNoCdProductItem(row) && IsInUnlimitedProduct(boardId);
}

// New time is added to what is left: 60,000 ms bought twice in a row give 120,000. Each generator
// that can profit is also made ready at once, and the hook is called only after its store, count
// and turn are set.
void MergeManager::AddUnlimitedProductTime(std::int64_t milliseconds, int boardId) {
  save_.mergeBoards[boardId]->unlimtProductEndTime =
      Clock::ServerMs() + UnlimitedProductLeftTime(boardId) + milliseconds;
  for (int i = 0; i < GetBoardCount(boardId); ++i) {
    auto item = Cell(i, boardId);
    auto* row = Row(*item);
    if (!Rows().IsEnergyProductItem(row) || Rows().IsLimitNoCdProductItem(row)) continue;
    SetOrginalStoreCount(*item);
    ResetProductCD(i, boardId);
    ResumeBuildCD(*item);
    onResetBuilding(boardId, i);
  }
}

std::int64_t MergeManager::UnlimitedProductLeftTime(int boardId) const {
  auto* board = GetStorageBoard(boardId);
  return board ? std::max<std::int64_t>(0, board->unlimtProductEndTime - Clock::ServerMs()) : 0;
}

// The event goes out when the answer differs from the last one given. No timer watches the end, so
// it becomes known only when someone asks.
bool MergeManager::IsInUnlimitedProduct(int boardId) {
  const bool runs = UnlimitedProductLeftTime(boardId) > 0;
  if (isInUnlimitedProduct_ != runs) {
    isInUnlimitedProduct_ = runs;
    EventDispatcher::Instance().DispatchEvent(EventEnum::MERGE_BORAD_REFRESH_UNLIMITEDPRODUCT);
  }
  return runs;
}

std::string MergeManager::GetUnlimitedProductTimeStr(int boardId) const {
  return CommonUtils::FormatLongToTimeStr(UnlimitedProductLeftTime(boardId));
}

// --- Hungry buildings ---

bool MergeManager::IsEatAllFood(const Item& item) {
  auto* row = Row(item);
  // One piece of each food is enough: a key in eatBuildingDic counts as eaten, however high its
  // number.
  return row && row->Produce_cost &&
         std::ranges::all_of(row->Produce_cost, [&](int food) { return IsBuildEat(item, food); });
}

bool MergeManager::IsBuildEat(const Item& item, int foodId) { return item.eatBuildingDic.Contains(foodId); }

void MergeManager::BuildEat(Item& item, int foodId) {
  item.eatBuildingDic.Set(foodId, item.eatBuildingDic.Get(foodId) + 1);
}

float MergeManager::GetEatProgress(const Item& item) {
  auto* row = Row(item);
  // Without any food in the row there is nothing to divide by. A building that wants 11 and 12 and
  // has had only 11 is at 0.5.
  if (!row || row->Produce_cost.empty()) return 0;
  return static_cast<float>(item.eatBuildingDic.size()) / static_cast<float>(row->Produce_cost.size());
}

// --- Timed producers ---

int MergeManager::GetTimeProductCdTime(const MergeItem* row) {
  // The second number is the cycle in seconds, unlike Cd_time, which is in minutes. 0 means that
  // the row has no cycle.
  return row && row->TimeOutput_cost.size() >= 2 ? row->TimeOutput_cost[1] : 0;
}

// Tells whether the current cycle is still running, and brings timeStoreMax up to date on the way.
// Callers that read the count should therefore ask this first.
bool MergeManager::IsTimeProductInCD(int index, int boardId) {
  auto item = Cell(index, boardId);
  if (item->id == -1) return false;
  auto* row = Row(*item);
  if (!row) throw std::runtime_error("配置表中没找到id:" + std::to_string(item->id));  // "The table has no such id"
  int cycle = GetTimeProductCdTime(row);
  auto elapsed = Since(item->timProductTime);
  // Three cases in this order: a producer that has given nothing yet gets its first stock if the
  // row has one; one whose clock stands at 0 gets a single batch; otherwise the whole cycles that
  // have passed are added, up to the row's most. The first two leave a stock that is already there
  // as it is.
  if (item->timeProductCount <= 0 && row->Time_original_count >= 1) {
    if (item->timeStoreMax < 1) item->timeStoreMax = row->Time_original_count;
  } else if (item->timProductTime == 0) {
    if (item->timeStoreMax < 1) item->timeStoreMax = row->Time_output_amount;
  } else if (cycle > 0 && elapsed >= cycle) {
    auto made = std::min<std::int64_t>(item->timeStoreMax + elapsed / cycle * row->Time_output_amount,
                                       row->Time_max_output_amount);
    // A producer with a limited life makes Onelife times the amount in all. With 2 lives of 3
    // products and 4 already given, at most 2 more may lie ready.
    if (int rest = row->Onelife * row->Time_output_amount - item->timeProductCount; row->Onelife > 0 && rest >= 1)
      made = std::min<std::int64_t>(made, rest);
    item->timeStoreMax = static_cast<int>(made);
  }
  return elapsed < cycle;
}

Countdown MergeManager::GetTimeProductCd(Item& item) {
  auto* row = Row(item);
  if (!Rows().IsTimeProductItem(row)) return {};
  return From(item.timProductTime, GetTimeProductCdTime(row));
}

int MergeManager::GetTimeProductCount(int index, int boardId) const {
  return Ask<int>(index, boardId, [](auto& item) { return item.timeStoreMax(); });
}

std::vector<int> MergeManager::GetTimeProductItems(int index, int boardId) const {
  return Ask<std::vector<int>>(index, boardId, [](auto& item) { return item.productItems(); });
}

// Counts the products that are made and held in productItems, not those still to be made in
// timeStoreMax.
bool MergeManager::IsTimeProductMaxCount(int index, int boardId) const {
  auto item = Cell(index, boardId);
  auto* row = Row(*item);
  return row && static_cast<int>(item->productItems.size()) >= row->Time_max_output_amount;
}

void MergeManager::RecordTimeProductItem(int index, int id, int boardId) {
  // A full producer takes nothing more and keeps its clock and counts. Otherwise the record that
  // follows restarts the cycle and takes one from timeStoreMax.
  if (IsTimeProductMaxCount(index, boardId)) return;
  Cell(index, boardId)->productItems.Add(id);
  RecordProductInfo(index, boardId, RefreshItemSource::timeProduct);
}

void MergeManager::FreeTimeProductItems(int index, int id, int boardId) {
  Cell(index, boardId)->productItems.Remove(id);
}

void MergeManager::SetTimeProductStoreCount(Item& item, bool isUseRv) {
  auto* row = Row(item);
  if (!Rows().IsTimeStoreItem(row) || GetMergeItemStatus(item) != MergeItemStatus::open) return;
  // This replaces the stock and does not add to it; Rv_speed_count counts only if the row has one.
  item.timeStoreMax = isUseRv && row->Rv_speed_count > 0 ? row->Rv_speed_count : row->Time_output_amount;
}

void MergeManager::ResetTimeProductCD(int index, int boardId) {
  if (auto item = GetBoardItem(index, boardId)) {
    // With the clock at 0, IsTimeProductInCD gives an empty producer its next stock without a
    // wait.
    item->timProductTime = 0;
    item->playRvNum = 0;
  }
}

int MergeManager::GetTimeProductCdByLine(int line, int boardId) {
  auto item = FirstOf(boardId, [&](auto& row) { return row.In_line == line && Rows().IsTimeProductItem(&row); });
  return item ? GetTimeProductCd(*item).seconds : 0;
}

// --- Activation ---

Countdown MergeManager::GetLeftActiveTime(Item& item) const {
  auto* row = Row(item);
  auto cost = Rows().GetActiveCostType(item.id);
  // Only the two kinds that are paid with time have a clock. Their second number is in minutes, so
  // [3, 30] makes 1800 seconds.
  if (cost != ActiveCostType::time_active && cost != ActiveCostType::time_inactive) return {};
  return From(item.activeTime, row->Active_cost[1] * 60);
}

void MergeManager::ResetActiveCD(int index, int boardId) {
  if (auto item = GetBoardItem(index, boardId)) item->activeTime = 0;
}

bool MergeManager::IsHaveOpenBox(int boardId) const {
  return std::ranges::any_of(Cells(boardId), [&](auto& item) {
    return Rows().GetActiveCostType(item->id) == ActiveCostType::time_inactive && GetLeftActiveTime(*item);
  });
}
