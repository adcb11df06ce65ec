/*
 * Handles the items waiting for an event's own merge board: it places the next one, and leaves
 * those whose picture is still flying out of the count.
 */
#include "activity/kit/BoardActivity.h"

#include "app/SettingManager.h"

namespace {

// Counts its items for as long as the flight's task lives, however that ends.
class InFlight {
 public:
  // Shares the total, so the destructor can still write to it if the queue is gone first.
  InFlight(std::shared_ptr<int> total, int count) : total_(std::move(total)), count_(count) { *total_ += count_; }
  InFlight(const InFlight&) = delete;
  ~InFlight() { *total_ -= count_; }

 private:
  std::shared_ptr<int> total_;
  int count_;
};

}  // namespace

const MergeItem* ItemQueue::GetMergeItemConfig(int level) const {
  auto& items = MergeConfigManager::Instance().GetMergeInLineItems(LineId());
  const auto found = std::ranges::find(items, level, &MergeItem::Level);
  return found == items.end() ? nullptr : *found;
}

bool ItemQueue::IsOfLine(int item) const {
  auto* row = MergeConfigManager::Instance().GetItemConfig(item);
  return row && row->In_line == LineId();
}

// Flying items can be placed before they land: two waiting and three flying give 0.
int ItemQueue::UnSetItemsCount() const { return std::max(0, static_cast<int>(Waiting().size()) - *flying_); }

int ItemQueue::PlaceNext(int nearCell) {
  auto& boards = MergeManager::Instance();
  // A copy, so its front still names the item after DropNext.
  const auto waiting = Waiting();
  const int cell = waiting.empty() ? -1 : boards.FindEmptyGrid(nearCell, boardId_);
  if (cell < 0) return -1;
  DropNext();
  boards.SetNewBoardItem(cell, waiting.front(), MergeItemStatus::open, RefreshItemSource::rewards, boardId_);
  OnQueueChanged();
  return cell;
}

Task<> ItemQueue::FlyIn(Arrival arrival) {
  {
    // The block ends before OnQueueChanged, so listeners count the landed items.
    const InFlight uncounted(flying_, arrival.count);
    co_await ActivityEntityBase::FlyTo(arrival.entry, arrival.item, arrival.from, arrival.seconds);
  }
  ShakeManager::Instance().ShakeLight();
  OnQueueChanged();
}

// The item must have a merge row. Three items of price 5 give 3 * 2 = 6, and price 1 still gives
// one each.
ResData ItemQueue::EnergyFor(const ResData& items) {
  constexpr int kPriceOfOneEnergy = 2;
  const int price = MergeConfigManager::Instance().GetItemConfig(items.id)->Price;
  return {ResourceId::Energy, items.count * std::max(1, price / kPriceOfOneEnergy)};
}
