/*
 * Offers designs of one node or versions of one area, in the same row of cells. SetData fills
 * either itemIds_ or areas_ after RestLocalData has emptied both, and OnClickOk tells the two uses
 * apart by whether areas_ has an entry at chosen_. A tap on a cell shows the choice on the map at
 * once, but it is kept only by OnClickOk. Closing goes through HIDE_NODE_BUY, whose listener calls
 * RestLocalData and so takes back what was merely tried.
 */
#include "decoration/views/DecoChoseNodeView.h"

#include "app/audio/AudioManager.h"
#include "decoration/DecoExtendAreaManager.h"
#include "decoration/DecoManager.h"
#include "decoration/DecoSounds.h"
#include "decoration/DecorationHooks.h"
#include "decoration/views/BuildingSequence.h"
#include "framework/events/EventDispatcher.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/guide/Guide.h"

namespace {

constexpr int kNodeWithArrows = 101002;  // the first at which nobody explains the cards

auto& Events() { return EventDispatcher::Instance(); }

}  // namespace

void ChoseNodeItem::Show(std::shared_ptr<Sprite> picture, bool hasArrow, Callback<void()> onTap) {
  icon->SetSprite(std::move(picture));
  arrow->SetActive(hasArrow);
  Bind(button, std::move(onTap));
}

void ChoseNodeItem::SetChosen(bool isChosen) { mark->SetActive(isChosen); }

void DecoChoseNodeView::SetData(DecoNode& node) {
  RestLocalData();
  node_ = &node;
  // Designs that can't be chosen are left out, so a cell's index counts in itemIds_ and not in the
  // node's own list.
  for (auto& item : node.Items())
    if (item->CanChoose()) itemIds_.push_back(item->Id());
  for (int param : {node.Id(), node.Config().CostId})
    Tutorial().Trigger(GuideTriggerPosition::ConfirmNode, std::to_string(param));
  // A first building can't be called off here, while a change of design can.
  cancel->GetNode()->SetActive(node.IsFinish());
  ShowDesigns();
  if (const auto settled = ChoiceWithoutAsking()) {
    // Set directly and not through SelectItem, which would play the sound and the preview for a
    // choice nobody makes.
    chosen_ = IndexOf(*settled);
    return OnClickOk();
  }
  // ChoiceWithoutAsking has dealt with an empty list, so SelectItem finds an id at this index.
  SelectItem(IndexOf(node.CurrentItem() ? node.CurrentItem()->Id() : 0));
}

void DecoChoseNodeView::SetData(DecoArea& area, const std::vector<const Decoration::Areas*>& versions) {
  RestLocalData();
  areaBefore_ = &area;
  for (auto* version : versions)
    if (auto* owned = DecoManager::Instance().FindArea(version->Id);
        owned && (owned == &area || owned->HaveOwnedNode()))
      areas_.emplace_back(owned);
  cancel->GetNode()->SetActive(true);
  std::size_t index = 0;
  cells.Show(areas_, [&](ChoseNodeItem& cell, const Ref<DecoArea>& version) {
    // Each cell keeps its own index by value, since the counter moves on with the next cell.
    cell.Show(CommonUtils::LoadAreaIconSprite(version->Config().Icon), false,
              [this, own = index++] { SelectArea(own); });
  });
  ShowCells(static_cast<std::size_t>(std::ranges::find(areas_, areaBefore_) - areas_.begin()));
}

void DecoChoseNodeView::RestLocalData() {
  // Sets each area's visibility back to what DecoExtendAreaManager says. After OnClickOk that
  // already takes in the new choice, and after a cancel it is the old state.
  for (auto& area : std::exchange(areas_, {}))
    if (area) area->GetGraphic().SetActive(DecoExtendAreaManager::Instance().CanShowArea(area->Id()));
  itemIds_.clear();
  node_ = nullptr;
  areaBefore_ = nullptr;
}

void DecoChoseNodeView::PrivateAwake() {
  Bind(ok, &DecoChoseNodeView::OnClickOk);
  Bind(cancel, &DecoChoseNodeView::OnClickCancel);
  Tutorial().RegisterTarget(GuideTargetType::ConfirmNode, ok->GetNode(), {.topLayers = {ok->GetNode()}});
}

void DecoChoseNodeView::ShowDesigns() {
  const bool hasArrows = node_->Id() == kNodeWithArrows && !node_->IsFinish();
  std::size_t index = 0;
  cells.Show(itemIds_, [&](ChoseNodeItem& cell, int itemId) {
    const auto& icon = node_->FindItem(itemId)->Config().BuildingIcon;
    cell.Show(CommonUtils::LoadDecoItemIconSprite(node_->Area().Id(), icon), hasArrows, [this, own = index++] {
      // A second tap on the chosen design does nothing. The test is here and not in SelectItem,
      // because SetData has to show the first design even if chosen_ still holds that index.
      if (own != chosen_) SelectItem(own);
    });
  });
}

std::size_t DecoChoseNodeView::IndexOf(int itemId) const {
  const auto found = std::ranges::find(itemIds_, itemId);
  return found == itemIds_.end() ? 0 : static_cast<std::size_t>(found - itemIds_.begin());
}

// There is nothing to choose among one design or none, and a point that follows another takes the design at the same
// place. An id that the point doesn't offer stands for its first.
std::optional<int> DecoChoseNodeView::ChoiceWithoutAsking() const {
  if (itemIds_.empty()) return 0;
  // A finished point was opened in order to change it, so the player is asked even about a single
  // design.
  if (node_->IsFinish()) return std::nullopt;
  auto& designs = node_->Config().ItemList;
  // A point that follows no other is settled only if its configuration lists exactly one design.
  if (node_->Config().NodeDepends < 1) return designs.size() == 1 ? std::optional(0) : std::nullopt;
  auto* leader = DecoManager::Instance().FindNode(node_->Config().NodeDepends);
  const int place = leader && leader->CurrentItem() ? leader->SelectItemIndex(leader->CurrentItem()->Id()) : -1;
  // If the leader has its third design, the place is 2, and a list of 11, 12 and 13 gives 13. A
  // list of two, or a leader without an item, gives 0 and so the first.
  return place >= 0 && place < std::ssize(designs) ? designs[static_cast<std::size_t>(place)] : 0;
}

void DecoChoseNodeView::ShowCells(std::size_t chosen) {
  chosen_ = chosen;
  // Four cells or more are drawn at 0.9 of their size.
  row->SetLocalScale(cells.size() >= 4 ? 0.9f : 1);
  for (std::size_t i = 0; i < cells.size(); ++i) cells[i].SetChosen(i == chosen);
}

void DecoChoseNodeView::SelectItem(std::size_t index) {
  // OnClickOk takes the node away, so taps on the cards are ignored once the building has begun.
  if (!node_) return;
  ShowCells(index);
  AudioManager::Instance().PlaySound(DecoSounds::kTryDesign);
  node_->GetGraphic().OnTap();
  Events().DispatchEventImmediately(EventEnum::SELECT_ONE_ITEM, {node_->Id(), itemIds_[index], !node_->IsFinish()});
}

void DecoChoseNodeView::SelectArea(std::size_t index) {
  if (index == chosen_ || index >= areas_.size()) return;
  ShowCells(index);
  // The versions share a place, so just the chosen one may show. The chunk is loaded right after,
  // for what has come into view.
  for (auto& area : areas_) area->GetGraphic().SetActive(area == areas_[index]);
  DecorationHooks::Instance().map.ForceLoadCurrentChunk();
}

void DecoChoseNodeView::OnClickOk() {
  if (chosen_ < areas_.size()) {
    // Stored before the panel closes, because closing resets each area to the stored state.
    DecoExtendAreaManager::Instance().UpdateAreaShow(areaBefore_->Config().ShowArea, areas_[chosen_]->Id());
    return OnClickCancel();
  }
  // The node is taken out of the member, so a second tap on the button finds none and can't start
  // another building.
  const auto node = std::exchange(node_, nullptr);
  if (!node) return;
  for (int param : {node->Id(), node->Config().CostId})
    Tutorial().FinishCurrent(GuideTargetType::ConfirmNode, std::to_string(param));
  Run(PlayBuilding(node, itemIds_.empty() ? -1 : itemIds_[chosen_]));
}

void DecoChoseNodeView::OnClickCancel() {
  // Sent without an id, which tells MainDecorationController that nothing was built.
  Events().DispatchEventImmediately(EventEnum::HIDE_NODE_BUY);
  Events().DispatchEvent(EventEnum::UNSELECT_NODE);
}
