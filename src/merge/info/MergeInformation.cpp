/*
 * Fills the two information windows and answers the taps in them. OnOpenWindow stores the row and
 * the options, then calls the virtual Refresh, in which each window first runs the shared part and
 * then fills its own lists from row_. The item window also sells levels of the chain during the
 * flash sale, takes part in the tutorial and can send the player to a source. Closing hands the
 * caller's callback on once, unless the player leaves to find the item.
 */
#include "merge/info/MergeInformation.h"

#include "app/UserData.h"
#include "app/localisation/LocalizationManager.h"
#include "assets/ResourcesManager.h"
#include "economy/StoreHooks.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/level/FunctionUnlock.h"
#include "framework/helpers/CommonUtils.h"
#include "merge/info/ItemFacts.h"
#include "merge/info/MergeResourceManager.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"
#include "ui/popups/UIPopupNoticeController.h"

namespace {

const MergeItem* RowOf(int id) { return MergeConfigManager::Instance().GetItemConfig(id); }
bool IsSeen(int id) { return MergeManager::Instance().IsShowedItemId(id); }

void ShowProduct(MergePackageUnit& cell, int id) { cell.SetItemInfomation(id, MergePackageUnitType::product); }

// In diamonds; 0 when the flash sale doesn't have the item for them.
int SalePrice(int id) {
  auto& store = StoreHooks::Instance();
  // A closed feature and an item that isn't on sale both give 0, so callers need only test for at
  // least 1.
  return FunctionUnlock::IsOpen(FuncUnlockType::FlashSale) && store.hasFlashItem(id) ? store.flashPrice(id) : 0;
}

bool IsLedToSource() { return Tutorial().IsTargetTypeGuide(GuideTargetType::CloseItemInfo); }

}  // namespace

void MergeInformationWindow::PrivateAwake() {
  Bind(close, &MergeInformationWindow::Close);
  EventDispatcher::Instance().DispatchEvent(EventEnum::REWARD_POPUP);
}

void MergeInformationWindow::OnOpenWindow(const Args& args) {
  // An unknown id leaves row_ null: nothing is filled in, and mergeId() gives -1.
  row_ = RowOf(args.Get<int>(0));
  options_ = args.Get<MergeInfoOptions>(1);
  if (row_) Refresh();
}

void MergeInformationWindow::Refresh() {
  title->SetText("&key." + row_->Name_key);
  icon->SetSprite(UserData::GetResourceIcon(row_->Id));
  description->SetText(row_->ShowText ? ItemFacts::Description(*row_) : "");
  // A chain of one level tells nothing new, but it still has to show when that item is on sale,
  // because its cell is where it is bought.
  chainGroup->SetActive(ItemFacts::Chain(*row_).size() > 1 || SalePrice(row_->Id) > 0);
}

void MergeInformationWindow::ClickUIMask() {
  if (canClickMask) Close();
}

// --- Items ---

void UIPopupMergeInformationController::PrivateAwake() {
  MergeInformationWindow::PrivateAwake();
  Bind(get, &UIPopupMergeInformationController::GetResource);
  EventDispatcher::Instance().AddEventListener(EventEnum::FLASH_SALE_REFRESH,
                                               {this, &UIPopupMergeInformationController::RefreshChain});
}

void UIPopupMergeInformationController::Refresh() {
  MergeInformationWindow::Refresh();
  RefreshChain();
  ShowAnimation();
  const auto products = ItemFacts::Products(*row_);
  // An item that gives nothing shows where it comes from instead, and the label below follows the
  // same test.
  bottom.Show(products.empty() ? ItemFacts::Sources(*row_) : products, ShowProduct);
  bottomLabel->SetText(products.empty() ? "&key.ui_merge_item_information_material"
                                        : "&key.ui_merge_item_information_building");
  bottomGroup->SetActive(bottom.size() > 0);
  next.Show(ItemFacts::NextLevelAdds(*row_), ShowProduct);
  nextGroup->SetActive(next.size() > 0);

  // This comes before the button is decided, because a step that it starts can change what
  // IsLedToSource answers below.
  Guide();
  // With checkBox set, a box doesn't count as a source here, although the search itself would
  // point at one.
  const bool canFind = options_.isShowGetResource &&
                       MergeResourceManager::Instance().HaveMergeItem(row_->Id, /*checkBox=*/true) &&
                       UIManager::Instance().GetOpenedWindowByPath(UINameConst::MergeMain);
  // While the tutorial leads to the source the button shows even if the caller switched it off or
  // nothing was found, but only for a plain item.
  SetResourcesActive(row_->Type == MergeItemType::item && (canFind || IsLedToSource()));
}

void UIPopupMergeInformationController::RefreshChain() {
  // The sale's refresh event calls this too, and it may come while the window has no known row.
  if (!row_) return;
  chain.Show(ItemFacts::Chain(*row_), [this](MergePackageUnit& cell, int id) {
    cell.SetItemInfomation(id, MergePackageUnitType::info, row_->Id);
    // The item that the window is about can be bought unseen. Another level must have been seen
    // first, or its price tag would give a secret away.
    if (SalePrice(id) < 1 || (id != row_->Id && !IsSeen(id))) return;
    cell.SetBagCost({ResourceId::Diamond, SalePrice(id)});
    cell.OnClick([this, id, &cell] { BuyOnSale(id, cell.GetNode()->Position()); });
  });
}

void UIPopupMergeInformationController::ShowAnimation() {
  const auto& name = row_->ShowAnimAsset;
  const bool hasOne = !name.empty() && name != "none";
  auto film = hasOne ? ResourcesManager::Instance().LoadResource<NodeTemplate>("Prefabs/Merge/" + name) : nullptr;
  if (hasOne && !film) Log::Error("item {0} lacks its animation Prefabs/Merge/{1}", row_->Id, name);
  // The old animation goes even when the new row has none, as Refresh can run again for another
  // item.
  animation->DestroyChildren();
  animation->SetActive(film != nullptr);
  if (film) film->Create(animation.get())->SetActive(true);
}

void UIPopupMergeInformationController::Guide() {
  const auto id = std::to_string(row_->Id);
  // Both targets are registered before the triggers, so that a step which starts at once finds its
  // button.
  Tutorial().RegisterTarget(GuideTargetType::CloseItemInfo, get->GetNode(), {.topLayers = {get->GetNode()}});
  Tutorial().RegisterTarget(GuideTargetType::InfoDes, close->GetNode(), {.param = id, .topLayers = {close->GetNode()}});
  if (row_->Type == MergeItemType::item) Tutorial().Trigger(GuideTriggerPosition::CloseItemInfo);
  Tutorial().Trigger(GuideTriggerPosition::InfoDes, id, id);
}

void UIPopupMergeInformationController::Close() {
  const bool isLed = IsLedToSource() || Tutorial().IsTargetTypeGuide(GuideTargetType::ClickTaskNeedItem);
  // While the tutorial waits for another tap, closing is ignored, but only if the button is there.
  // Without it the player could not get out.
  if (isLed && IsResourcesActive()) return;
  Tutorial().FinishCurrent(GuideTargetType::InfoDes, std::to_string(mergeId()));
  MergeInformationWindow::Close();
}

void UIPopupMergeInformationController::GetResource() {
  // It is cleared and not just left uncalled, because a tap beside the window during the closing
  // animation can still reach Close, which would run it.
  options_.closed = nullptr;
  AnimCloseWindow([id = mergeId()] {
    // The tutorial's next step does the pointing itself.
    if (!IsLedToSource()) MergeResourceManager::Instance().GetMergeResource(id);
    // This must follow the test above, which asks whether this very step is the current one.
    Tutorial().FinishCurrent(GuideTargetType::CloseItemInfo);
    Tutorial().CheckBoard();
  });
}

void UIPopupMergeInformationController::BuyOnSale(int id, const Vec3& from) {
  auto& analytics = GameBIManager::Instance();
  const ResData price{ResourceId::Diamond, SalePrice(id)};
  // The price is read anew at the tap. If the sale has ended since the cell was drawn, nothing is
  // charged and the chain is drawn again.
  if (price.count < 1) return RefreshChain();
  ItemChangeReasonArgs reason(ItemChangeReason::ShopFlashSale);
  reason.data1 = std::to_string(id);
  reason.data2 = "2";  // from here, not in the shop
  // Sent before the check of the player's diamonds, so it counts attempts too. The other event at
  // the end counts completed purchases.
  analytics.SendGameEvent(GameEventType::GameEventShopFlashsaleBuy, reason.data1, reason.data2);
  if (!UserData::Instance().CanAfford(price))
    return CommonUtils::OpenCommonConfirmWindow({.DescString = "&key.UI_info_text13"});

  UserData::Instance().ConsumeRes(price, reason);
  // Booking can change the price, for example from 6 to 7. That is why the price was read once
  // above, and why the chain is refreshed at the end.
  StoreHooks::Instance().bookFlashItem(id);
  UserData::Instance().AddRes(id, 1, reason, false);
  // The row exists, since the ids of the cells come from Chain, which drops those without one.
  analytics.SendMergeEvent({.type = MergeEventType::MergeItemChangeShopFlashSale,
                            .itemAId = id,
                            .itemALevel = RowOf(id)->Level,
                            .isChange = true});
  analytics.SendGameEvent(GameEventType::GameEventShopFlashsaleGet, reason.data1, reason.data2);
  FlyGameObjectManager::Instance().FlyToRewardBox(id, from, {.seconds = 1.2, .fromScale = 2});
  RefreshChain();
}

// --- Boxes ---

void UIPopupMergeInformationExplainController::Refresh() {
  MergeInformationWindow::Refresh();
  chain.Show(ItemFacts::Chain(*row_), [this](MergePackageUnit& cell, int id) {
    cell.SetItemInfomation(id, MergePackageUnitType::productExplain, row_->Id);
    // The same window turns to the other size with the options it already holds, so the caller's
    // callback still waits for the real closing.
    if (id != row_->Id && IsSeen(id)) cell.OnClick([this, id] { OnOpenWindow({id, options_}); });
  });
  bottom.Show(ItemFacts::Contents(*row_), [this](MergePackageUnit& cell, const ItemFacts::Content& content) {
    cell.SetItemInfomation(content.id, MergePackageUnitType::content);
    // An output without a chance gets no caption; SetItemInfomation has already hidden the old
    // one.
    if (options_.isShowProbability && content.percent) cell.SetCaption(std::to_string(*content.percent) + "%");
  });
  bottomGroup->SetActive(bottom.size() > 0);
  bottomLabel->SetText(LocalizationManager::Instance().GetLocalizedStringWithFormats(
      options_.isShowProbability ? "ui_box_amount" : "ui_box_contents", {row_->Output_amount}));
}
