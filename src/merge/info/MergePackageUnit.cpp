/*
 * Draws one cell for an item, a resource or a slot. SetItemInfomation resets picture, marks, level
 * and taps by the type and hides price and caption, so SetBagCost, SetCaption and the click
 * setters have to come after it.
 */
#include "merge/info/MergePackageUnit.h"

#include "app/UserData.h"
#include "merge/MergeManager.h"
#include "merge/info/MergeInfoView.h"
#include "ui/guide/Guide.h"

using enum MergePackageUnitType;

void MergePackageUnit::SetItemInfomation(int id, MergePackageUnitType type, int parentId) {
  auto* row = MergeConfigManager::Instance().GetItemConfig(id);
  const bool isOfChain = type == info || type == productExplain;
  // Only lists of a chain keep secrets, and the item that the list is about is shown even if it is
  // unseen.
  const bool isSecret = isOfChain && id != parentId && !MergeManager::Instance().IsShowedItemId(id);
  // A resource has a picture but no row, and therefore no level.
  const bool hasPicture = !isSecret && (row || UserData::IsResource(id));
  const bool hasLevel = row && (isOfChain || type == bag || type == increasItem);

  icon->GetNode()->SetActive(hasPicture);
  if (hasPicture) icon->SetSprite(UserData::GetResourceIcon(id, UserData::Big));
  // A bag cell whose id has no row gets the same mark as a secret.
  unseen->SetActive(isSecret || (type == bag && !row));
  selected->SetActive(isOfChain && id == parentId);
  plus->SetActive(type == baglock);
  last->SetActive(type == bagMax);
  level->GetNode()->Parent()->SetActive(hasLevel);
  if (hasLevel) level->SetText(row->Level);
  caption->GetNode()->Parent()->SetActive(false);
  priceTag->GetNode()->SetActive(false);

  Callback<void()> tellMore;
  if (type == product)
    tellMore = [id] {
      // Asked at the tap and not when the cell is filled, as a guide may start in between.
      if (!Tutorial().IsShowingGuide()) MergeInfoView::Instance().OpenMergeInfo(id);
    };
  // Passed on even when empty, which switches off a tap left from the cell's former use.
  OnClick(tellMore);
  OnClickTips(tellMore);
}

void MergePackageUnit::SetBagCost(const ResData& cost) {
  priceTag->GetNode()->SetActive(true);
  priceTag->SetSprite(UserData::Instance().CanAfford(cost) ? "MergeWindows/Tag" : "MergeWindows/TagGray");
  currency->SetSprite(UserData::GetResourceIcon(cost.id));
  price->SetText(cost.count);
  // The price takes the place of the level.
  level->GetNode()->Parent()->SetActive(false);
}

void MergePackageUnit::SetCaption(std::string text) {
  caption->GetNode()->Parent()->SetActive(true);
  caption->SetText(std::move(text));
}

void MergePackageUnit::OnClick(Callback<void()> action) {
  // An empty action makes the button dead instead of leaving it to call nothing.
  use->interactable = static_cast<bool>(action);
  Bind(use, std::move(action));
}

void MergePackageUnit::OnClickTips(Callback<void()> action) {
  tips->GetNode()->SetActive(static_cast<bool>(action));
  Bind(tips, std::move(action));
}
