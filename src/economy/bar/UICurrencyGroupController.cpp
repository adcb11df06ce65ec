/*
 * Connects the bar's buttons, events and resource views. ViewOf() maps a resource to the view that
 * shows it, and the calls for counting, icons, shaking and sorting all go through it.
 * UserDataUpdate refreshes the four views, EnergyChanged only the energy. The buttons depend on
 * two flags set from outside and on what the store answers, and RefreshButtons() puts these
 * together.
 */
#include "economy/bar/UICurrencyGroupController.h"

#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "economy/shortage/BuyResourceManager.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {
bool IsOnBoard() { return SceneFsm::Instance().GetCurrSceneType() == StatusType::Game; }
}  // namespace

void UICurrencyGroupController::PrivateAwake() {
  isPlayDefaultAudio = false;
  CommonUtils::NotchAdapte(root);
  Bind(addEnergy, &UICurrencyGroupController::OnAddEnergy);
  Bind(addDiamonds, &UICurrencyGroupController::OnAddDiamonds);
  Bind(shop, &UICurrencyGroupController::OnShop);
  Tutorial().RegisterTarget(GuideTargetType::AddEnergy, addEnergy->GetNode(), {.topLayers = {energy->GetNode()}});
  Tutorial().RegisterTarget(GuideTargetType::ClickStore, shop->GetNode(), {.topLayers = {shop->GetNode()}});

  auto& events = EventDispatcher::Instance();
  events.AddEventListener(EventEnum::UserDataUpdate, {this, &UICurrencyGroupController::UpdateUI});
  events.AddEventListener(EventEnum::EnergyChanged, {energy.get(), &EnergyBar::Refresh});
  events.AddEventListener(EventEnum::DAILYDEALS_PURCHASE_SUCCESS, {this, &UICurrencyGroupController::RefreshButtons});
  // Of the store's changes only a purchase in the daily deals is told by an event here, so the
  // rest is asked for each second.
  Every(1, &UICurrencyGroupController::RefreshButtons);
  RefreshButtons();
}

void UICurrencyGroupController::UpdateUI() {
  // Each of these ids has a view, so the result needs no test for null, unlike ids that come from
  // callers.
  for (const int id : {ResourceId::Exp, ResourceId::Coin, ResourceId::Energy, ResourceId::Diamond})
    ViewOf(id)->Refresh();
}

Ref<ResourceView> UICurrencyGroupController::ViewOf(int resId) const {
  switch (resId) {
    case ResourceId::Exp: return star;
    case ResourceId::Coin: return coins;
    case ResourceId::Energy:
    // Unlimited energy has no view of its own; its icon lands on the energy bar.
    case ResourceId::Infinity_Energy: return energy;
    case ResourceId::Diamond: return diamonds;
    default: return nullptr;
  }
}

// --- Buttons ---

void UICurrencyGroupController::SetAddButtonsActive(bool active) {
  showsAddButtons_ = active;
  RefreshButtons();
}

void UICurrencyGroupController::HideShopButton(bool isActive) {
  // Only remembered here: the button still stays hidden while the store has no shop.
  showsShop_ = isActive;
  RefreshButtons();
}

void UICurrencyGroupController::RefreshButtons() {
  auto& store = StoreHooks::Instance();
  starButton->SetActive(showsAddButtons_);
  addEnergy->GetNode()->SetActive(showsAddButtons_);
  // Diamonds are bought in the shop, so this button needs both the flag and a shop, while the one
  // for energy needs the flag alone.
  addDiamonds->GetNode()->SetActive(showsAddButtons_ && store.HasShop());
  shop->GetNode()->SetActive(showsShop_ && store.HasShop());
  shopRedPoint->SetActive(store.hasFreeItem());
}

void UICurrencyGroupController::OnAddEnergy() {
  Tutorial().FinishCurrent(GuideTargetType::AddEnergy);
  BuyResourceManager::Instance().TryShowBuyResource(ResourceId::Energy, 0, IsOnBoard() ? "2" : "1");
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventLackEnergyPop, "handle");
}

void UICurrencyGroupController::OnAddDiamonds() {
  // A store that is open already is left as it is, not opened a second time.
  if (!UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIStore))
    StoreHooks::Instance().open(ShowArea::Gem, IsOnBoard() ? "diamond_game" : "diamond_main");
}

void UICurrencyGroupController::OnShop() {
  Tutorial().FinishCurrent(GuideTargetType::ClickStore);
  StoreHooks::Instance().open(ShowArea::Flash, "");
}

// --- Arriving rewards ---

Tween UICurrencyGroupController::UpdateText(int resId, int arrived, double seconds) {
  // For unlimited energy a count of 0 still runs for the given time, so the caller gets a tween to
  // wait for in that case too.
  auto view = ViewOf(resId);
  if (!view) return {};
  // Unlimited energy is a time, which isn't counted.
  return view->CountUp(resId == view->resource ? arrived : 0, seconds);
}

Ref<Node> UICurrencyGroupController::GetIconTransform(int resId) const {
  auto view = ViewOf(resId);
  return view ? view->Icon() : nullptr;
}

void UICurrencyGroupController::PlayShakeAnim(int resId) {
  if (auto view = ViewOf(resId)) view->Shake();
}

// --- Above a window ---

void UICurrencyGroupController::SetMultiGroupCanvasSortOrder(const std::vector<int>& resIds, int order) {
  // A canvas of its own gives a resource an order apart from the rest of the bar.
  for (const int id : resIds)
    if (auto view = ViewOf(id)) view->GetNode()->GetOrAdd<Canvas>()->SetOrder(order);
}

void UICurrencyGroupController::RecoverMultiGroupCanvasSortOrder(const std::vector<int>& resIds) {
  // Without its own canvas the resource is sorted with the bar again. One that was never lifted
  // has none and is skipped.
  for (const int id : resIds)
    if (auto view = ViewOf(id); view && view->Get<Canvas>()) view->Get<Canvas>()->Destroy();
}
