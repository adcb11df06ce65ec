/*
 * Shows the bag as a row of slots and lets the player take items out or buy a slot. RefreshBag
 * rebuilds every slot from the stored bag, both on opening and whenever the bag or the wallet
 * reports a change, so the slots hold no state of their own. Taking an item out moves it to a free
 * cell and notes that cell, which shines once the window closes. A running search may mark one
 * slot, and using any item or closing the window ends it.
 */
#include "merge/bag/UIPopupMergePackageController.h"

#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "economy/shortage/BuyResourceManager.h"
#include "engine/ui/Groups.h"
#include "merge/MergeMainController.h"
#include "merge/MergeSounds.h"
#include "merge/info/MergeInfoView.h"
#include "merge/info/MergeResourceManager.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr int kRowsInSight = 4;  // whole ones: a cut row would show the slot for sale without its price

float RowHeight(const GridGroup& grid) { return grid.cell.y + grid.spacing.y; }

}  // namespace

void UIPopupMergePackageController::PrivateAwake() {
  BindClose(close);
  for (auto event : {EventEnum::MERGE_BAG_REFRESH, EventEnum::UserDataUpdate})
    EventDispatcher::Instance().AddEventListener(event, {this, &UIPopupMergePackageController::RefreshBag});
  boards_.onClearAway += {this, [this] { CloseWindowWithinUIMgr(true); }};
}

// The order matters. The slots must be filled before anything scrolls to them, and the marked slot
// comes last so that it wins over the slot for sale.
void UIPopupMergePackageController::OnOpenWindow(const Args&) {
  RefreshBag();
  ShowSlotForSale();
  PointAt(MergeResourceManager::Instance().MarkedSlot());
  if (auto* screen = MergeMainController::Instance()) screen->PlayBagAnim("normal");
}

void UIPopupMergePackageController::OnCloseWindow(bool) {
  Tutorial().FinishCurrent(GuideTargetType::MergeBoardGuideBagTag);
  EndSearch();
  auto* screen = MergeMainController::Instance();
  // The list is emptied while it is read, so the same cells don't shine again after the next
  // visit. Without a screen it is emptied all the same.
  for (int cell : std::exchange(takenOut_, {}))
    if (auto view = screen ? screen->Board().GetGridByIndex(cell)->board : nullptr) view->PlayHintEffect();
}

void UIPopupMergePackageController::RefreshBag() {
  const int items = boards_.GetBagCount(kBoard), capacity = boards_.GetBagCapacity(kBoard);
  // A bag can hold more than its capacity, and then every item still gets a slot. With 5 items and
  // room for 8, slots 0 to 4 show items, 5 to 7 are free and 8 is the one for sale.
  const int last = std::max(items, capacity);
  slots.Resize(static_cast<std::size_t>(last) + 1);
  for (int slot = 0; slot < items; ++slot) ShowItem(slots[slot], slot);
  for (int slot = items; slot < last; ++slot) slots[slot].SetItemInfomation(0, MergePackageUnitType::bagUnlock);

  const auto price = boards_.GetNextBagSlotPrice(kBoard);
  // No price means that no further slot can be bought. The last cell then says so and takes no
  // purchase.
  slots[last].SetItemInfomation(0, price ? MergePackageUnitType::baglock : MergePackageUnitType::bagMax);
  if (price) {
    slots[last].SetBagCost(*price);
    slots[last].OnClick({this, &UIPopupMergePackageController::AddBagUnit});
  }
  count->SetText(std::to_string(items) + "/" + std::to_string(capacity));
  hint->SetText(items > 0 ? "&key.ui_bag_take_out" : "&key.ui_bag_empty");
  FitToRows();
}

// The panel grows or shrinks by what the list lacks. With a top of 20 and rows of 110, four rows
// need 460: if the content wants 900 and the list is 300 high, the panel gains 160.
void UIPopupMergePackageController::FitToRows() {
  auto& grid = *list->content->Get<GridGroup>();
  const float height = std::min(grid.Preferred(Axis::Y), grid.top + RowHeight(grid) * kRowsInSight);
  auto panel = list->GetNode()->Parent();
  panel->SetSize(panel->Size() + Vec2(0, height - list->GetNode()->Size().y));
}

void UIPopupMergePackageController::ShowItem(MergePackageUnit& cell, int slot) {
  const int id = boards_.GetBagItem(slot, kBoard)->id;
  cell.SetItemInfomation(id, MergePackageUnitType::bag);
  // An id without a row gets no tap handlers, as neither the board nor the info window could do
  // anything with it.
  if (!MergeConfigManager::Instance().GetItemConfig(id)) return;
  cell.OnClick([this, slot] { UseBagItem(slot); });
  cell.OnClickTips([this, id] {
    auto reopen = [] { UIManager::Instance().OpenWindow(UINameConst::UIPopupMergePackage); };
    CloseWindowWithinUIMgr(true);
    MergeInfoView::Instance().OpenMergeInfo(id, {.closed = reopen});
  });
}

// A negative slot means that no search has marked anything here: the hand hides and the scroll
// position stays.
void UIPopupMergePackageController::PointAt(int slot) {
  hand->GetNode()->SetActive(slot >= 0);
  if (slot < 0) return;
  hand->GetNode()->SetParent(slots[slot].GetNode(), Node::Reset);
  hand->SetOrder(GetCanvas().order + 1);
  ScrollTo(slot);
}

void UIPopupMergePackageController::ShowSlotForSale() {
  if (boards_.GetNextBagSlotPrice(kBoard)) ScrollTo(static_cast<int>(slots.size()) - 1);
}

void UIPopupMergePackageController::ScrollTo(int slot) {
  auto& grid = *list->content->Get<GridGroup>();
  // Only the rows above the last four are scrolled away. With 5 columns, slot 19 is in the fourth
  // row and hides none; slot 23 is in the fifth and hides one.
  const int hiddenRows = std::max(0, slot / grid.columns + 1 - kRowsInSight);
  list->content->SetAnchoredPosition({0, RowHeight(grid) * static_cast<float>(hiddenRows)});
}

void UIPopupMergePackageController::UseBagItem(int slot) {
  // A negative cell means a full board: the item stays in the bag and a prompt appears at its
  // slot.
  const int cell = boards_.FindEmptyGrid(slot, kBoard);
  if (cell < 0)
    return MergePromptManager::Instance().ShowTextPrompt("UI_board_full", slots[slot].GetNode()->Position());
  if (auto* screen = MergeMainController::Instance()) screen->Board().Deselect();
  EndSearch();
  boards_.UseBgItem(slot, cell, kBoard);
  takenOut_.push_back(cell);
  AudioManager::Instance().PlaySound(MergeSounds::kItemOut);
}

void UIPopupMergePackageController::AddBagUnit() {
  // The price is read before buying, because afterwards the next slot has another one. The
  // shortage window needs the price that couldn't be paid.
  const auto price = boards_.GetNextBagSlotPrice(kBoard);
  if (!price) return;
  const bool isBought = boards_.BuyBagSlot(kBoard);
  if (!isBought) {
    BuyResourceManager::Instance().TryShowBuyResource(price->id, price->count, "diamond_lack_bag");
    return;
  }
  RefreshBag();
  ShowSlotForSale();
}

void UIPopupMergePackageController::EndSearch() {
  hand->GetNode()->SetActive(false);
  // Only a search that points into the bag is cancelled. One that points elsewhere goes on.
  if (auto& sources = MergeResourceManager::Instance(); sources.MarkedSlot() >= 0) sources.CancelMergeResource();
}
