/*
 * Decides what may happen to the items of one board and carries it out: merging, tools, using
 * items up, and taps on producers. Item state is kept through boards_, table rows come from rows_,
 * and a cell is a flat index. Tests such as CanMerge and IsWanted change nothing, while
 * MergeCells, Sweep and Feed don't repeat them, so the caller has to test first. Products, bubbles
 * and experience items go through ProductOneItem, which may replace the producer. Code that goes
 * on with a producer afterwards therefore compares At(index) with the handle it took before.
 */
#include "merge/MergeRules.h"

#include "app/UserData.h"
#include "config/ABTestManager.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "economy/level/ExperenceModel.h"
#include "economy/level/FunctionUnlock.h"
#include "framework/events/EventDispatcher.h"
#include "merge/MergeNeighbours.h"
#include "merge/UselessItems.h"

namespace {

// Energy that a tap on it costs, before the frenzy.
int Price(const MergeItem& row) {
  // The cost is a pair whose first number must be 1: {1, 3} costs 3, while {2, 3} or a shorter
  // list costs no energy.
  return row.Output_cost.size() >= 2 && row.Output_cost[0] == 1 ? row.Output_cost[1] : 0;
}

}  // namespace

// A row that isn't null also means that the cell holds an item, and callers use At(index) without
// a further test on the strength of that.
const MergeItem* MergeRules::RowAt(int index) const {
  auto item = At(index);
  return item ? boards_.Row(*item) : nullptr;
}

// The tools use this to make sure that the target cell still holds the id they were given.
bool MergeRules::Is(int index, int id) const {
  auto item = At(index);
  return item && item->id == id;
}

// --- Merging ---

bool MergeRules::HasBegun(int a, int b) const {
  // A box that has already given something out can't be merged. The row is taken from a alone, so
  // both cells must hold items of the same id, as CanMerge has made sure by then.
  auto* row = RowAt(a);
  return row && row->Type == MergeItemType::box && (At(a)->productCount > 0 || At(b)->productCount > 0);
}

// The two sides are tested differently: the source must be open, while the target need only be
// neither a box nor a bubble. An item without a next level is refused unless it is a tool.
// Comparing the handles refuses a cell merged with itself.
bool MergeRules::CanMerge(int from, int to) const {
  auto source = At(from), target = At(to);
  if (!source || !target || source == target || source->id != target->id) return false;
  auto* row = boards_.Row(*target);
  return row && boards_.IsOpen(*source) && !boards_.IsBox(*target) && !boards_.IsBubble(*target) &&
         !HasBegun(from, to) && (rows_.GetItemConfig(row->Next_level) || IsTool(row->Type));
}

// Relies on CanMerge having passed, since neither the items nor the row are tested here.
void MergeRules::MergeCells(int from, int to) {
  auto source = At(from), target = At(to);
  int id = target->id;
  auto& row = *boards_.Row(*target);
  // The source cell is emptied first, so it is free again when Merge looks for room for a bubble
  // or an experience item.
  boards_.SetBoardItem(from, -1, RefreshItemSource::notDeal, boardId);
  // Past CanMerge this can only be a tool at its last level. It keeps its id, and the charges of
  // both are added: 2 and 3 give 5.
  if (!rows_.GetItemConfig(row.Next_level)) {
    Merge(to, id, id, RefreshItemSource::mergeOk, 0, source->boosterFactor + target->boosterFactor);
    return;
  }
  int given = row.Type == MergeItemType::box ? source->productCount + target->productCount : 0;
  // Stock carries over for store items other than eatBuild. Where the row names an
  // Output_rules_task, that order must be finished as well. With 4 and 3 left, the merged item
  // starts with 7 extra.
  bool keepsStock = rows_.IsStoreItem(&row) && row.Type != MergeItemType::eatBuild &&
                    (row.Output_rules_task == 0 || MergeNeighbours::Instance().isOrderFinished(row.Output_rules_task));
  int stock = keepsStock ? std::max(0, source->storeMax + target->storeMax) : 0;
  Merge(to, row.Next_level, id, RefreshItemSource::mergeOk, given, stock);
}

// The common end of a merge, whether two cells met or a tool raised one item. The new item has to
// be in its cell before its count and store are set, as At(index) is asked again for it. onMerged
// comes last and learns whether a bubble appeared.
void MergeRules::Merge(int index, int id, int oldId, RefreshItemSource source, int productCount, int extraProduct) {
  RefreshBattlePassTasks(TaskType::MergerNum, 1, 1);
  boards_.SetNewBoardItem(index, id, MergeItemStatus::open, source, boardId, /*oldIndex=*/-1,
                          /*isDispatchEvent=*/true, oldId);
  At(index)->productCount = productCount;
  boards_.StartStore(*At(index), extraProduct);
  TryOpenBoxes(index);
  // A merge yields a bubble or an experience item, not both.
  bool bubble = MergeToProdcutBubble(index, id, oldId);
  if (!bubble) MergeToProdcutExp(index, id);
  onMerged(index, id, oldId, bubble);
}

// The index runs row by row, so the column guards the sides: at width 7, cell 14 reaches 15, 7 and
// 21 but not 13, which ends the row above. Indexes above and below aren't guarded here, so At must
// give nothing for a cell off the board.
void MergeRules::TryOpenBoxes(int index) {
  int width = boards_.GetBoardWidth(boardId), column = index % width;
  auto open = [&](int cell) {
    auto item = At(cell);
    if (!item || item->id == -1 || !boards_.IsBox(*item)) return;
    // The box takes on the state stored for its unlocking, which needn't be open.
    item->state = item->unlockState;
    boards_.SetBoardItem(cell, item, RefreshItemSource::unlock, boardId);
  };
  if (column > 0) open(index - 1);
  if (column < width - 1) open(index + 1);
  open(index - width);
  open(index + width);
}

bool MergeRules::MergeToProdcutBubble(int index, int id, int oldId) {
  constexpr int kMostBubbles = 3;
  // Counted before the tests, so merges that can't give a bubble still add up. The count starts
  // over once a bubble does appear.
  boards_.AddMergeCount(oldId, boardId);
  if (boardId == MergeBoardEnum::Stimulate || !FunctionUnlock::IsOpen(FuncUnlockType::BubbleOpen) ||
      !rows_.GetItemConfig(id) || !boards_.IsCanOccurBubble(oldId) || !boards_.TodayIsCanProductBubble(id))
    return false;
  // A bubble needs a free cell and fewer than three bubbles on the board; otherwise the merge goes
  // on to the experience item.
  int cell = boards_.FindEmptyGrid(index, boardId);
  if (cell < 0 || boards_.GetBoardItemCountByType(MergeItemStatus::bubble, boardId) >= kMostBubbles) return false;

  int type = boards_.RandomBubbleType(id), level = rows_.GetItemLevel(id);
  ProductOneItem(index, cell, id, RefreshItemSource::mergeBubble, MergeItemStatus::bubble);
  // The type belongs to the bubble, so it is set after ProductOneItem has put the bubble into the
  // cell.
  boards_.SetBoardItemBubbleType(type, cell, boardId);
  boards_.ClearMergeCount(oldId, boardId);
  std::string opensFor = type == 1 ? "rv" : "gem";
  GameBIManager::Instance().SendMergeEvent({.type = MergeEventType::MergeItemChangeBubbleCreate,
                                            .itemAId = id,
                                            .itemALevel = level,
                                            .itemBId = id,
                                            .itemBLevel = level,
                                            .isChange = true,
                                            .extras = {{"type", opensFor}}});
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventBubblePop, opensFor);
  boards_.RecordBubbleInfo(id);
  return true;
}

void MergeRules::MergeToProdcutExp(int index, int id) {
  auto* row = rows_.GetItemConfig(id);
  // With no free cell the experience item is left out, and the merge itself still stands.
  int cell = row && row->Merge_output > 0 ? boards_.FindEmptyGrid(index, boardId) : -1;
  if (cell >= 0) ProductOneItem(index, cell, row->Merge_output, RefreshItemSource::exp);
}

// --- Tools ---

bool MergeRules::IsTool(MergeItemType type) {
  // These types may merge even at their last level, where their charges are added up. SpeedUp
  // isn't among them, as it is used up whole.
  return type == MergeItemType::universal || type == MergeItemType::split || type == MergeItemType::MagicWand;
}

// RaiseLevel and Copy accept such items: open, allowed by their row, and producing nothing, by tap
// or by time.
bool MergeRules::IsPlain(int index) const {
  auto* row = RowAt(index);
  return row && boards_.IsOpen(index, boardId) && rows_.IsCanOmnipoten(row) && !rows_.IsTimeStoreItem(row) &&
         !rows_.IsCanProductItem(row);
}

// The lower level must have a row, so the first item of a chain can't be split.
bool MergeRules::CanSplit(int index) const {
  auto* row = RowAt(index);
  return row && boards_.IsOpen(index, boardId) && rows_.IsCanSplit(row->Id) && !rows_.IsTimeStoreItem(row) &&
         !rows_.IsCanProductItem(row) && rows_.GetItemConfig(row->Pre_level);
}

bool MergeRules::NeedsSpeedUp(int index) const {
  auto* row = RowAt(index);
  if (!rows_.IsTimeProductItem(row) && !rows_.IsCanProductItem(row)) return false;
  auto item = At(index);
  // Idle means that neither the production timer nor the opening timer is running.
  bool idle = !boards_.GetLeftProductTime(*item) && !boards_.GetLeftActiveTime(*item);
  // A timed producer that is cooling down but still has products waiting needs no help, unless
  // another timer runs too.
  if (boards_.GetTimeProductCd(*item)) return !idle || item->productItems.empty();
  return !idle;
}

// True for food that this building's Produce_cost lists and that it hasn't eaten yet.
bool MergeRules::IsWanted(int foodId, int building) const {
  auto* row = RowAt(building);
  return row && row->Type == MergeItemType::eatBuild && row->Produce_cost.Has(foodId) &&
         !boards_.IsBuildEat(*At(building), foodId);
}

bool MergeRules::RaiseLevel(int tool, int target, int targetId) {
  auto* row = rows_.GetItemConfig(targetId);
  if (!Is(target, targetId) || !IsPlain(target) || !rows_.GetItemConfig(row->Next_level)) return false;
  // The charge is taken after the merge, so the tool still fills its cell while Merge looks for
  // room. A refusal above costs no charge.
  Merge(target, row->Next_level, targetId, RefreshItemSource::mergeOk_omnipoten);
  UseCharge(tool);
  return true;
}

bool MergeRules::Copy(int tool, int target, int targetId) {
  // The tool's own cell doesn't count as room, because the tool is still on the board here, even
  // with one charge left.
  int cell = boards_.FindEmptyGrid(kFirstTried, boardId);
  if (cell < 0 || !Is(target, targetId) || !IsPlain(target)) return false;
  boards_.SetNewBoardItem(cell, targetId, MergeItemStatus::open, RefreshItemSource::product, boardId, target);
  UseCharge(tool);
  return true;
}

// Leaves two items of the level below, one in the old cell and one in a free cell: an item whose
// Pre_level is 104 becomes two of 104. The free cell is sought before anything changes, so a full
// board costs nothing.
bool MergeRules::Split(int tool, int target, int targetId) {
  int cell = boards_.FindEmptyGrid(target, boardId);
  if (cell < 0 || !Is(target, targetId) || !CanSplit(target)) return false;
  auto& row = *RowAt(target);
  int lower = row.Pre_level;
  UseCharge(tool);
  boards_.RemoveBoardItem(target, boardId);
  for (int place : {target, cell})
    boards_.SetNewBoardItem(place, lower, MergeItemStatus::open, RefreshItemSource::product, boardId, target);
  // The cell now holds the lower item, while row still refers to the table row of the old one. The
  // event thus tells of one item that became two.
  auto& part = *RowAt(target);
  GameBIManager::Instance().SendMergeEvent({.itemAId = row.In_line,
                                            .itemALevel = row.Level,
                                            .itemBId = part.In_line,
                                            .itemBLevel = part.Level,
                                            .itemCId = part.In_line,
                                            .itemCLevel = part.Level});
  return true;
}

bool MergeRules::SpeedUp(int tool, int target, int targetId) {
  auto* row = RowAt(tool);
  if (!row || row->Type != MergeItemType::SpeedUp || !Is(target, targetId)) return false;
  // The factor is in minutes and the call takes seconds, so 30 becomes 1800. The tool then goes
  // whole, without regard to charges.
  boards_.SpeedUpOneItem(*At(target), row->Booster_factor * 60);
  boards_.RemoveBoardItem(tool, boardId);
  return true;
}

// The item under the web keeps its id and becomes open, and the boxes beside it open as they do
// after a merge. Both cells must hold items.
void MergeRules::Sweep(int broom, int web) {
  boards_.RemoveBoardItem(broom, boardId);
  boards_.SetBoardItem(web, At(web)->id, MergeItemStatus::open, RefreshItemSource::webUnlock, boardId);
  TryOpenBoxes(web);
}

void MergeRules::Feed(int food, int building) {
  auto item = At(building);
  // The food's id is read before its cell is emptied.
  boards_.BuildEat(*item, At(food)->id);
  boards_.RemoveBoardItem(food, boardId);
  if (!boards_.IsEatAllFood(*item)) return;
  auto* row = boards_.Row(*item);
  // With the last food eaten the building opens and its times start from now. It has a full
  // Output_amount at once if its row ignores the cooldown, otherwise nothing yet.
  item->state = static_cast<int>(MergeItemStatus::open);
  item->inCdTime = item->productTime = boards_.Now();
  item->storeMax = row->IsIgnoreCd ? row->Output_amount : 0;
}

void MergeRules::UseCharge(int tool) {
  auto item = At(tool);
  // Factors 0 and 1 both stand for a last use, so a tool with 3 goes to 2, then 1, and is removed
  // by the third use.
  if (item->boosterFactor < 2)
    boards_.RemoveBoardItem(tool, boardId);
  else
    --item->boosterFactor;
}

// Gives back what was paid out, or an empty result when the item paid nothing or couldn't be used.
// The row stays usable after Spend because it belongs to the table and not to the cell.
ResData MergeRules::Use(int index) {
  auto* row = RowAt(index);
  if (!row || !boards_.IsOpen(*At(index))) return {};
  // Sent while the item is still in its cell, before a branch below removes it.
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::MERGE_BOARD_USE_ITEM, {boardId, index, row->Id});
  switch (row->Type) {
    case MergeItemType::diamonds: return PayOut(index, *row, ResourceId::Diamond);
    case MergeItemType::energy: return PayOut(index, *row, ResourceId::Energy);
    case MergeItemType::decoCoin: return PayOut(index, *row, ResourceId::Coin);
    case MergeItemType::exp: return PayOut(index, *row, ResourceId::Exp);
    case MergeItemType::timeBooster: SpeedUpBoard(index, *row); break;
    case MergeItemType::EnergyUnlimited:
      Spend(index);
      UserData::Instance().AddRes(ResourceId::Infinity_Energy, row->Value, {});
      return {.id = ResourceId::Infinity_Energy, .count = row->Value};
    case MergeItemType::NoCd:
      Spend(index);
      // Multiplied as a 64-bit number, so a large Value doesn't overflow: 300 gives 300000.
      boards_.AddUnlimitedProductTime(row->Value * 1000LL, boardId);
      break;
    case MergeItemType::ButterFly:
      Spend(index);
      MergeNeighbours::Instance().onItemTaken(row->Id, index);
      break;
    default:
      // Other types are used up only if a neighbour says that it takes them; otherwise the item
      // stays on the board.
      if (!MergeNeighbours::Instance().takesItems.Any(row->Type)) break;
      Harvest(index, *row);
      MergeNeighbours::Instance().onItemTaken(row->Id, index);
  }
  return {};
}

void MergeRules::Spend(int index) {
  // Listeners are told before the removal, while the cell can still be asked about its item.
  boards_.onLeaving(boardId, index);
  boards_.RemoveBoardItem(index, boardId);
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::MERGE_BORAD_SELECTED_GRID,
                                                       {std::pair(0, 0), boardId});
}

void MergeRules::Harvest(int index, const MergeItem& row) {
  GameBIManager::Instance().SendMergeEvent(
      {.type = MergeEventType::MergeItemChangeHarvest, .itemAId = row.Id, .itemALevel = row.Level, .isChange = true});
  Spend(index);
}

ResData MergeRules::PayOut(int index, const MergeItem& row, int resource) {
  Harvest(index, row);
  // For diamonds a positive test value wins over the table: with 5 in the row, a test value of 8
  // pays 8 and one of 0 pays 5.
  const int tested = resource == ResourceId::Diamond ? ABTestManager::Instance().GetMergeDiamondValue(row.Id) : 0;
  const ResData paid{resource, tested > 0 ? tested : row.Value};
  UserData::Instance().AddRes(paid, ItemChangeReason::HarvestMergeItem, false);
  return paid;
}

void MergeRules::SpeedUpBoard(int index, const MergeItem& row) {
  const int seconds = row.Booster_factor * 60;
  // The time is applied while the booster is still on the board; Spend removes it last.
  boards_.SpeedUpAllItem(seconds, boardId);
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::MERGE_BORAD_REFRESH_ENERGY_TORREND);
  GameBIManager::Instance().SendMergeEvent(
      {.itemAId = row.Id, .itemALevel = row.Level, .extras = {{"time", std::to_string(seconds)}}});
  Spend(index);
}

// --- Producing ---

TapResult MergeRules::Tap(int index) {
  // A running opening timer comes before everything else. Production by tap is tried next, and an
  // item whose IsActiveItem holds can still answer as a timed producer.
  auto item = At(index);
  auto* row = RowAt(index);
  if (!row || !boards_.IsOpen(*item)) return TapResult::Nothing;
  if (boards_.GetLeftActiveTime(*item)) return TapResult::Opening;
  if (rows_.IsCanProductItem(row) && !boards_.IsActiveItem(*item)) return TapProducer(index, *row);
  return rows_.IsTimeProductItem(row) ? TapTimeProducer(index, *row) : TapResult::Nothing;
}

// The tests for energy, stock, room and a valid product come before any payment, so a refused tap
// costs nothing.
TapResult MergeRules::TapProducer(int index, const MergeItem& row) {
  auto& wallet = UserData::Instance();
  const int frenzy = row.Energy_frenzy ? EnergyTorrentModel::Instance().GetMultiply() : 1;
  // The multiplier raises the price on the main board alone: a price of 1 at a multiplier of 4
  // costs 4 there and 1 elsewhere.
  const int price = Price(row) * (boardId == MergeBoardEnum::Main ? frenzy : 1);
  const bool isFree = price < 1 || wallet.GetRes(ResourceId::Infinity_Energy) > 0;
  if (!isFree && !wallet.CanAfford(ResourceId::Energy, price)) return TapResult::NoEnergy;

  auto item = At(index);
  const auto state = row.Output_lock == 1 ? MergeItemStatus::locked : MergeItemStatus::open;
  const int left = boards_.GetLeftProductCount(*item);
  if (left < 1) return TapEmptyProducer(index, row, state);
  const int cell = boards_.FindEmptyGrid(index, boardId);
  if (cell < 0) return TapResult::BoardFull;

  const int drawn = DrawOutput(index, row);
  const int product = Improve(drawn, frenzy);
  if (!CheckProduct(product)) return TapResult::Nothing;

  // The interval is kept for the item as drawn, not as improved, since DrawOutput chooses among
  // the drawn ids.
  boards_.RecordDropInterval(index, drawn, boardId);
  if (price > 0) PayForProduct(row, product, price, isFree);
  const bool isLast = left == 1;
  // The wheel has to move on before ProductOneItem, which reads it to decide whether the producer
  // is worn out and gets replaced.
  if (isLast) ++item->productWheel;
  ProductOneItem(index, cell, product, RefreshItemSource::product, state);
  // A replaced producer is no longer the item in this cell, so its charge must not be ended.
  const bool isStillThere = At(index) == item;
  if (isStillThere && isLast) EndCharge(*item, row);
  if (isStillThere && IsInProductCD(index)) item->playRvNum = 0;
  if (price < 1) return TapResult::Produced;
  // The multiplier is halved in whole numbers: 1 gives 0, 2 gives 1 and 4 gives 2.
  MergeTap tap{.index = index, .producerId = row.Id, .boardId = boardId, .doubleEnergyTimes = frenzy / 2};
  // The listener can change the tap, and ignoreUse set there turns the result into Covered. Taps
  // under infinite energy come here too, as their price isn't 0.
  MergeNeighbours::Instance().onPaidTap(tap);
  return tap.ignoreUse ? TapResult::Covered : TapResult::Produced;
}

TapResult MergeRules::TapEmptyProducer(int index, const MergeItem& row, MergeItemStatus state) {
  // A producer that has done its last round gives way to its successor; otherwise it is just
  // recharging.
  if (rows_.IsDeathProductItem(&row, At(index)->productWheel, true)) {
    Replace(index, row, state, RefreshItemSource::product);
    return TapResult::Replaced;
  }
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventBuildingsCdView);
  return TapResult::Recharging;
}

// A useless item is first exchanged for its Recovery_item. Then each doubling in the multiplier
// raises it one level, so 4 gives two levels and 1 gives none, and the end of the chain stops the
// climb.
int MergeRules::Improve(int drawn, int frenzy) const {
  int product = IsUseless(drawn) ? rows_.GetItemConfig(drawn)->Recovery_item : drawn;
  for (int step = 1; step < frenzy; step *= 2)
    if (auto* next = rows_.GetItemConfig(product); next && next->Next_level > 0) product = next->Next_level;
  return product;
}

void MergeRules::PayForProduct(const MergeItem& producer, int product, int price, bool isFree) {
  auto& wallet = UserData::Instance();
  ItemChangeReasonArgs reason(ItemChangeReason::UseBuilding);
  reason.data1 = std::to_string(producer.Id);
  reason.data2 = boards_.IsInUnlimitedProduct(boardId) ? "true" : "false";
  if (isFree) {
    auto spared = reason;
    spared.reason = ItemChangeReason::Debug;
    GameBIManager::Instance().SendItemChangeEvent(ResourceId::Infinity_Energy, price, wallet.GetRes(ResourceId::Energy),
                                                  spared);
  }
  reason.data3 = std::to_string(product);
  wallet.ConsumeRes(ResourceId::Energy, price, reason);
}

// The squirrel and the buildings that eat want something before they go on.
void MergeRules::EndCharge(Item& item, const MergeItem& row) {
  // Other producers keep their state when the charge ends. These two go to the time state, and for
  // eatBuild it is Feed that opens the building again after its last food.
  if (row.Type != MergeItemType::hamaster && row.Type != MergeItemType::eatBuild) return;
  item.productCount = 0;
  if (row.Type == MergeItemType::hamaster) {
    boards_.SetOrginalStoreCount(item);
    boards_.RefreshMaxStoreCount(item);
  } else if (!item.eatBuildingDic.empty()) {
    item.eatBuildingDic.Clear();
  }
  item.state = static_cast<int>(MergeItemStatus::time);
}

// Sources are asked in order of rank: the fixed list of the row, the preset of the merge line, an
// output that is due by its interval, and last a random draw. Moving one changes what players get.
int MergeRules::DrawOutput(int index, const MergeItem& row) {
  auto item = At(index);
  auto given = static_cast<std::size_t>(item->productCount);
  // With {101, 0, 103}, a productCount of 0 gives 101, 1 falls through to the draws below, and 2
  // gives 103. Past the end of the list the draws take over.
  if (given < row.Level_box_produce.size() && row.Level_box_produce[given] != 0) return row.Level_box_produce[given];

  int level = ExperenceModel::Instance().GetLevel();
  // Limits count only if there is one for each output; a list of another length is ignored.
  bool limited = !row.OutputLimit.empty() && row.OutputLimit.size() == row.Output.size();
  auto allowed = [&](int output) {
    auto place = static_cast<std::size_t>(std::ranges::find(row.Output, output) - row.Output.begin());
    // With outputs {11, 12}, limits {1, 5} and level 3, 11 is allowed and 12 isn't. An id outside
    // the outputs has no limit and passes, and testing the place first keeps the index in range.
    return !limited || place >= row.Output.size() || level >= row.OutputLimit[place];
  };
  if (int preset = boards_.GetMergeLineProductItemId(index, boardId); preset != 0 && allowed(preset)) return preset;
  if (int due = boards_.GetDropIntervalOutputId(index, boardId, level)) return due;
  if (limited) return rows_.GetOneOutputByLimit(row, level);
  if (row.OutputLimitByTimes.empty() && row.DynamicPowerItem.empty()) return rows_.GetOneOutput(row);
  return rows_.GetOneOutputByLimitDynamicPower(
      row, [&](int output) { return item->dropIntervalDic.Get(output); },
      [](int id) { return MergeNeighbours::Instance().isOrdered(id); });
}

TapResult MergeRules::TapTimeProducer(int index, const MergeItem& row) {
  auto item = At(index);
  // What is due by time comes out first, and the tap may then add one more product.
  TimeProductItem(index);
  if (At(index) != item) return TapResult::Produced;  // that was its last
  // If nothing new can be made now, the tap hands out a product that was stored earlier; otherwise
  // it draws a new one.
  bool waits = boards_.IsTimeProductMaxCount(index, boardId) || boards_.IsTimeProductInCD(index, boardId);
  if (waits && item->productItems.empty()) return TapResult::Recharging;
  int cell = boards_.FindEmptyGrid(index, boardId);
  if (cell < 0) return TapResult::BoardFull;
  int product = waits ? item->productItems[0] : rows_.GetOneTimeOutput(row);
  if (!ProductOneItem(index, cell, product, RefreshItemSource::timeProduct, MergeItemStatus::open, waits))
    return TapResult::Nothing;
  // Taken off the list after it reached the board, so a failed attempt keeps it waiting.
  if (waits) item->productItems.Remove(product);
  return TapResult::Produced;
}

// TapProducer asks this before paying, so an id without a row costs no energy.
bool MergeRules::CheckProduct(int id) const {
  if (rows_.GetItemConfig(id)) return true;
  Log::Error("策划配置表产出物Id出错:{0}", id);  // "The table names an output that doesn't exist"
  return false;
}

// Puts one item into newIndex on behalf of the item in oldIndex, which must hold one. A false
// result means that the id has no row and nothing was changed.
bool MergeRules::ProductOneItem(int oldIndex, int newIndex, int id, RefreshItemSource source, MergeItemStatus state,
                                bool isFreeTimeProduct) {
  if (!CheckProduct(id)) return false;
  boards_.RefreshInCdTime(oldIndex, boardId);
  auto producer = At(oldIndex);
  // Bubbles and experience items come from a merge, so they don't count as output of the item
  // beside them.
  bool copies = source == RefreshItemSource::exp || state == MergeItemStatus::bubble;
  if (!copies && !isFreeTimeProduct) boards_.RecordProductInfo(oldIndex, boardId, source);
  if (source == RefreshItemSource::timeProduct && producer->timeStoreMax < 1 && producer->productItems.size() <= 1)
    ++producer->productWheel;
  auto* row = boards_.Row(*producer);
  // The row was fetched beforehand because the producer may be gone after this. Callers holding
  // its handle have to compare it with the cell again.
  if (rows_.IsDeathProductItem(row, producer->productWheel, false)) Replace(oldIndex, *row, state, source);
  boards_.SetNewBoardItem(newIndex, id, state, source, boardId, oldIndex);
  return true;
}

void MergeRules::Replace(int index, const MergeItem& row, MergeItemStatus state, RefreshItemSource source) {
  boards_.RemoveBoardItem(index, boardId);
  // If Out_death has no row, the cell stays empty.
  if (rows_.GetItemConfig(row.Out_death)) boards_.SetNewBoardItem(index, row.Out_death, state, source, boardId, index);
}

// Makes what has come due since the last time. True means that something was due, even if it was
// stored for want of room.
bool MergeRules::TimeProductItem(int index) {
  auto item = At(index);
  auto* row = RowAt(index);
  if (!row || boards_.IsTimeProductMaxCount(index, boardId) || boards_.IsTimeProductInCD(index, boardId)) return false;
  item->playRvNum = 0;
  int made = boards_.GetTimeProductCount(index, boardId);
  // The number is fixed before the loop, since producing changes the producer's counts. The loop
  // ends early if the producer is replaced.
  for (int i = 0; i < made && At(index) == item; ++i) {
    int product = rows_.GetOneTimeOutput(*row);
    int cell = boards_.GetSudokuEmptIndex(index, boardId);
    // Without room the product is stored with the producer: three due and one free cell give one
    // on the board and two waiting.
    if (cell < 0)
      boards_.RecordTimeProductItem(index, product, boardId);
    else if (!ProductOneItem(index, cell, product, RefreshItemSource::timeProduct))
      break;
  }
  return made > 0;
}

// Hands out stored products until none is left, room runs out or the producer is replaced. The
// cell must hold an item.
bool MergeRules::FreeTimeProductItem(int index) {
  auto item = At(index);
  bool any = false;
  while (At(index) == item && !item->productItems.empty()) {
    int cell = boards_.GetSudokuEmptIndex(index, boardId), product = item->productItems[0];
    if (cell < 0) break;
    // Removed before it is placed, so the loop comes to an end even if an id can't be produced.
    item->productItems.RemoveAt(0);
    any |= ProductOneItem(index, cell, product, RefreshItemSource::timeProduct, MergeItemStatus::open,
                          /*isFreeTimeProduct=*/true);
  }
  return any;
}

// True when a player has to wait for this producer. TapProducer asks it after a product to know
// when to reset playRvNum.
bool MergeRules::IsInProductCD(int index) const {
  auto item = At(index);
  auto* row = RowAt(index);
  if (!row || !boards_.IsOpen(*item) || (!row->Produce_cost.empty() && boards_.IsActiveItem(*item))) return false;
  if (!rows_.IsCanProductItem(row) && !rows_.IsTimeProductItem(row)) return false;
  // A timed cooldown alone doesn't count while stored products are waiting, as a tap can still
  // hand one out.
  return boards_.GetLeftProductTime(*item) || boards_.GetLeftActiveTime(*item) ||
         (boards_.GetTimeProductCd(*item) && item->productItems.empty());
}
