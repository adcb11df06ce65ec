/*
 * Works out what an item on a cell is waiting for and carries out the ways to end that wait:
 * diamonds, a video or a start by the player. Buying, watching and starting each read the deal
 * afresh from the board, so a price or a wait that was shown earlier is never relied on. Free then
 * ends the wait according to its kind and leaves payment to its callers. Selling is separate: Sell
 * hands out the removed item with its coins, and Undo needs exactly that to reverse it.
 */
#include "merge/bar/MergeDeals.h"

#include "app/UserData.h"
#include "config/ad/AdConfigHandle.h"
#include "config/ad/UserGroupManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/level/FunctionUnlock.h"
#include "merge/MergeRules.h"

using enum GameEventType;

namespace {

constexpr int kForVideo = 1;  // a kind of bubble

ActiveCostType CostType(const MergeItem& row) { return MergeConfigManager::Instance().GetActiveCostType(row.Id); }

// In single precision, as the prices were balanced: 180 of 600 seconds at 50 cost 16.
int Share(int part, int whole, int amount) {
  // Rounding up keeps any remaining time from being free: 61 of 600 seconds at 10 cost 2. For 180
  // of 600 at 50 the quotient lies slightly above 0.3, so the product passes 15 and becomes 16.
  // Computing in double could change such prices.
  return static_cast<int>(std::ceil(static_cast<float>(part) / static_cast<float>(whole) * static_cast<float>(amount)));
}

// The price falls with the time that is left. `cost` is [1, diamonds] for all of it.
Deal ForClock(Deal::Kind kind, int left, int total, const std::vector<int>& cost) {
  Deal deal{.kind = kind, .seconds = left};
  // Without a usable cost the deal keeps its kind and seconds, but price and videoSeconds stay 0,
  // so neither diamonds nor a video is offered. The check of total also prevents a division by
  // zero.
  if (cost.size() < 2 || cost[0] != 1 || cost[1] < 1 || total < 1) return deal;
  deal.price = Share(left, total, cost[1]);
  // The factor is the worth of a video in diamonds, turned back into time: 5 of 20 diamonds for
  // 3600 seconds give 900.
  deal.videoSeconds = Share(AdConfigHandle::Instance().GetRvSpeedUpFactor(), cost[1], total);
  return deal;
}

void Report(GameEventType event, const std::string& data = {}) { GameBIManager::Instance().SendGameEvent(event, data); }

void Report(MergeEventType type, const MergeItem& row, const std::string& key, const std::string& value) {
  GameBIManager::Instance().SendMergeEvent({.type = type,
                                            .itemAId = row.Id,
                                            .itemALevel = row.Level,
                                            .isChange = true,
                                            .data1 = type == MergeEventType::MergeItemChangeSaleItem ? "0" : "",
                                            .extras = {{key, value}}});
}

ItemChangeReasonArgs ReasonFor(Deal::Kind kind, const MergeItem& row) {
  if (kind == Deal::Web) return {};
  ItemChangeReasonArgs reason(kind == Deal::Bubble ? ItemChangeReason::BreakBubble : ItemChangeReason::SpeedUp);
  reason.data1 = std::to_string(row.Id);
  return reason;
}

}  // namespace

// Null for an empty cell. Callers that have already got a real deal for the cell use the result
// unchecked, since DealAt returns an empty deal when there is no row.
const MergeItem* MergeDeals::RowAt(int index) const {
  auto item = At(index);
  return item ? boards_.Row(*item) : nullptr;
}

// --- Waiting, and paying not to ---

Deal MergeDeals::DealAt(int index) const {
  auto* row = RowAt(index);
  if (!row) return {};
  auto& item = *At(index);
  switch (boards_.GetMergeItemStatus(item)) {
    case MergeItemStatus::locked: return {.kind = Deal::Web, .price = row->Unlcok_cost_net};
    case MergeItemStatus::bubble:
      return {.kind = Deal::Bubble,
              .price = row->Unlcok_cost_bubble,
              .seconds = boards_.GetBubbleLeftCdTime(item),
              .hasVideo = item.bubbleType == kForVideo};
    case MergeItemStatus::time:
      // Only a chest that opens for diamonds has a price here. For other cost types it stays 0, so
      // Buy refuses and Start is the way in.
      return {.kind = Deal::Closed, .price = CostType(*row) == ActiveCostType::diamonds ? row->Active_cost[1] : 0};
    case MergeItemStatus::open: return Waiting(item, *row);
    default: return {};
  }
}

Deal MergeDeals::Waiting(StorageMergeItem& item, const MergeItem& row) const {
  // An opening chest comes first and returns before hasVideo is set, so it can be hurried only
  // with diamonds. Active_cost[1] is in minutes: 15 become 900 seconds.
  if (const auto left = boards_.GetLeftActiveTime(item))
    return ForClock(Deal::Opening, left.seconds, row.Active_cost[1] * 60, row.Cdspeed_cost);
  Deal deal;
  if (const auto left = boards_.GetLeftProductTime(item))
    deal = ForClock(Deal::Product, left.seconds, boards_.GetProductCdTime(item), boards_.GetCdSpeedCost(item));
  else if (const auto next = boards_.GetTimeProductCd(item); next && item.productItems.empty())
    deal = ForClock(Deal::TimeProduct, next.seconds, boards_.GetTimeProductCdTime(&row), row.Time_cdspeed_cost);
  // A video is offered only for a short enough rest. If the limit were 30 minutes, 1800 seconds
  // would still qualify and 1801 would not.
  deal.hasVideo = deal.videoSeconds > 0 && row.Rv_speedup &&
                  deal.seconds <= 60 * GlobalConfigManager::Instance().GetNumValue("clean_cd_unlock");
  return deal;
}

bool MergeDeals::Buy(int index, bool isFree) {
  const auto deal = DealAt(index);
  // This also holds for a free purchase: when the wait is already over there is nothing to give.
  if (deal.price < 1) return false;
  auto& row = *RowAt(index);
  const bool isClock = deal.kind == Deal::Opening || deal.kind == Deal::Product || deal.kind == Deal::TimeProduct;
  // The click events go out before the wallet is checked, so they count attempts as well. The
  // success event below follows only a completed purchase.
  if (isClock && row.Type == MergeItemType::box) Report(GameEventChestClickGem);
  if (isClock) Report(GameEventBuildingsCdClickGem);
  if (deal.kind == Deal::Bubble) Report(GameEventBubbleClickGem);

  auto& wallet = UserData::Instance();
  if (!isFree && !wallet.CanAfford(ResourceId::Diamond, deal.price)) return false;
  // The wallet is charged while the deal still stands, because Free changes the item that the
  // price was worked out from.
  if (!isFree) wallet.ConsumeRes(ResourceId::Diamond, deal.price, ReasonFor(deal.kind, row));
  Free(index, deal.kind);
  if (isClock) Report(GameEventBuildingsCdSuccessGem, std::to_string(row.Id));
  return true;
}

// Ends a wait without checking or charging anything, so callers must have settled both and must
// pass the kind that DealAt gave for this cell.
void MergeDeals::Free(int index, Deal::Kind kind) {
  auto item = At(index);
  switch (kind) {
    case Deal::Web:
      if (CostType(*RowAt(index)) != ActiveCostType::none)
        boards_.SetNewBoardItem(index, item->id, MergeItemStatus::open, RefreshItemSource::webUnlock, boardId_);
      else
        boards_.SetBoardItem(index, item->id, MergeItemStatus::open, RefreshItemSource::webUnlock, boardId_);
      // Boxes can turn into webs when this one opens, so they are tried only after the cell has
      // its new status.
      return MergeRules(boardId_).TryOpenBoxes(index);
    case Deal::Bubble: return OpenBubble(index, "gem");
    case Deal::Closed:
      return boards_.SetBoardItem(index, item->id, MergeItemStatus::open, RefreshItemSource::notDeal, boardId_);
    case Deal::Opening: return boards_.ResetActiveCD(index, boardId_);
    case Deal::Product:
      // The store is filled before the clock is reset, so the producer can give again at once.
      boards_.SetOrginalStoreCount(*item);
      boards_.ResetProductCD(index, boardId_);
      return boards_.ResumeBuildCD(*item);
    case Deal::TimeProduct: boards_.SetTimeProductStoreCount(*item); return boards_.ResetTimeProductCD(index, boardId_);
    case Deal::None: return;
  }
}

void MergeDeals::OpenBubble(int index, const std::string& paidWith) {
  // Clocks may have stood still during a video. They go on from here, whichever way the bubble was
  // paid for.
  boards_.ResumAllCdTime(boardId_);
  boards_.SetBoardItem(index, At(index)->id, MergeItemStatus::open, RefreshItemSource::webUnlock, boardId_);
  Report(MergeEventType::MergeItemChangeBubble, *RowAt(index), "type", paidWith);
}

void MergeDeals::WatchedVideo(int index) {
  const auto deal = DealAt(index);
  // The wait may have ended or the item may have changed while the video ran. Then nothing is
  // counted and nothing is given.
  if (!deal.hasVideo) return;
  ++At(index)->playRvNum;
  if (deal.kind == Deal::Bubble) {
    Report(GameEventBubbleClickRv);
    return OpenBubble(index, "rv");
  }
  if (RowAt(index)->Type == MergeItemType::box) Report(GameEventChestClickRv);
  Report(GameEventBuildingsCdClickRv);
  if (AdConfigHandle::Instance().GetRvAd(UserGroupManager::Instance().SubUserGroup(), ADConstDefine::RV_BULIDING_CD))
    Shorten(index, deal);
}

void MergeDeals::Shorten(int index, const Deal& deal) {
  auto& item = *At(index);
  // A video worth 900 seconds ends a rest of 100 completely, and what is left over is lost.
  const bool isOver = deal.videoSeconds >= deal.seconds;
  if (deal.kind == Deal::TimeProduct && isOver) {
    boards_.SetTimeProductStoreCount(item, /*isUseRv=*/true);
    boards_.ResetTimeProductCD(index, boardId_);
  } else if (isOver) {
    Free(index, deal.kind);
  } else {
    // A product rest keeps two start times, and both have to move by the same amount to stay in
    // step. Putting the start 900 seconds earlier turns 1000 seconds left into 100.
    const auto clocks =
        deal.kind == Deal::Product ? std::vector{&item.inCdTime, &item.productTime} : std::vector{&item.timProductTime};
    for (auto* clock : clocks) boards_.Earlier(*clock, deal.videoSeconds);
  }
  if (deal.kind == Deal::Product) Report(GameEventBuildingsCdSuccessRv, std::to_string(item.id));
}

bool MergeDeals::CanStart(int index) const {
  return DealAt(index).kind == Deal::Closed && CostType(*RowAt(index)) == ActiveCostType::time_inactive &&
         !boards_.IsHaveOpenBox(boardId_);
}

void MergeDeals::Start(int index) {
  if (!CanStart(index)) return;
  // The start time is written before the cell becomes open, because the wait is counted from it.
  // The next DealAt then reports Opening with the full time.
  At(index)->activeTime = boards_.Now();
  Free(index, Deal::Closed);
}

// --- Selling ---

bool MergeDeals::CanSell(int index) const {
  auto* row = RowAt(index);
  if (!row || !boards_.IsCanSold(row->Id) || !FunctionUnlock::IsOpen(FuncUnlockType::ItemSell)) return false;
  const auto kind = DealAt(index).kind;
  // A closed chest can be sold if it has an activation cost. Anything else must be open with no
  // wait running, so webs, bubbles and resting producers can't be sold.
  return kind == Deal::Closed ? CostType(*row) != ActiveCostType::none
                              : kind == Deal::None && boards_.IsOpen(*At(index));
}

std::optional<Sale> MergeDeals::Sell(int index) {
  if (!CanSell(index)) return {};
  auto& row = *RowAt(index);
  // Both events go out while the item is still in its cell, so that listeners can look it up by
  // index.
  Report(MergeEventType::MergeItemChangeSaleItem, row, "coin", std::to_string(row.Sold_gold));
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::MERGE_BORAD_SELL_ITEM, {boardId_, index});
  // The sale now holds the removed item, and Undo puts back this very item with its remaining
  // uses.
  const Sale sale{index, boards_.RemoveBoardItem(index, boardId_), row.Sold_gold};
  if (sale.coins > 0)
    UserData::Instance().AddRes(ResourceId::Coin, sale.coins, ItemChangeReason::SaleMergeItem, /*isEvent=*/false,
                                /*isIgnore=*/true);
  return sale;
}

MergeDeals::Undone MergeDeals::Undo(const Sale& sale) {
  auto& wallet = UserData::Instance();
  // Checked before anything changes, so a refused undo leaves the wallet and the board as they
  // were.
  if (!wallet.CanAfford(ResourceId::Coin, sale.coins)) return Undone::NoCoins;
  if (sale.coins > 0) {
    // The coins go as silently as they came: to live events they were neither earned nor spent.
    const int left = wallet.GetRes(ResourceId::Coin) - sale.coins;
    wallet.SetRes(ResourceId::Coin, left, ItemChangeReason::UdosaleMergeItem);
    EventDispatcher::Instance().DispatchEventImmediately(EventEnum::UserDataUpdate, {int{ResourceId::Coin}});
  }
  if (boards_.IsBoardItemExist(sale.index, boardId_)) {
    boards_.ReturnToRewardBox(*sale.item, boardId_);
    return Undone::InRewardBox;
  }
  boards_.SetBoardItem(sale.index, sale.item, RefreshItemSource::notDeal, boardId_);
  // RowAt finds the row only now that the item is back in its cell. A return through the reward
  // box sends no such event.
  Report(MergeEventType::MergeItemChangeUdosaleItem, *RowAt(sale.index), "coin", std::to_string(sale.coins));
  return Undone::OnBoard;
}

bool MergeDeals::Choose(int index, int gift) {
  auto& rows = MergeConfigManager::Instance();
  // An empty or unopened cell, another item or a gift that isn't on the list all end in false
  // before anything is removed. A repeated claim fails in the same way, since the chest is gone by
  // then.
  auto* chest = boards_.IsOpen(index, boardId_) ? RowAt(index) : nullptr;
  auto* choices = chest ? rows.GetChoiceChest(chest->Id) : nullptr;
  if (!choices || !choices->Item.Has(gift)) return false;
  boards_.RemoveBoardItem(index, boardId_);
  boards_.AddRewardItem(*boards_.GetEmptyItem(gift, MergeItemStatus::open), boardId_);
  GameBIManager::Instance().SendMergeEvent({.itemAId = gift,
                                            .itemALevel = rows.GetItemLevel(gift),
                                            .itemBId = chest->Id,
                                            .itemBLevel = chest->Level,
                                            .isChange = true});
  return true;
}
