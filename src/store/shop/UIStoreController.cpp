/*
 * Runs the shop window: it builds two tabs, fills them with sections and pooled tiles, and keeps
 * them current. PrivateAwake makes the tabs and the subscriptions, and the first opening with
 * arguments fills the shelves, which then stay until the window is destroyed. From there a timer
 * of one second and the events lead to Refresh or RefreshFlashShop, which hand the day's offers to
 * a fixed row of tiles. Each tile taken from a pool is noted in borrowed_, and that list is what
 * gives them back at the end.
 */
#include "store/shop/UIStoreController.h"

#include "app/UserData.h"
#include "config/ad/AdConfigHandle.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/AdHooks.h"
#include "economy/Offered.h"
#include "economy/bar/BarLift.h"
#include "economy/level/FunctionUnlock.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Scroll.h"
#include "framework/pool/GamePool.h"
#include "framework/time/TimeUtils.h"
#include "sdk/SDKEvents.h"
#include "store/shop/StoreItems.h"
#include "ui/UIManager.h"

namespace {

namespace Pools = ObjectPoolName;

constexpr int kNotOnShelves = 7;  // the type of a row of the energy shop

}  // namespace

// A section of a tab: its sign, its goods and, below the finds of the day, the ways to new ones.
class GiftTitleItem : public View {
 public:
  void Init(ShowArea area) {
    static const std::map<ShowArea, std::string> kTitles{{ShowArea::Gem, "&key.ui_shop_gems"},
                                                         {ShowArea::Flash, "&key.button_flashsale"},
                                                         {ShowArea::Energy, "&key.ui_shop_energy"}};
    title->SetText(kTitles.at(area));
    refreshGroup->SetActive(area == ShowArea::Flash);
    if (area != ShowArea::Flash) return;

    price->SetText(FlashSale::GetDiamondsRefreshPrice().count);
    Bind(forDiamonds, &RefreshForDiamonds);
    RewardedButton::Create(forVideo, {.placement = std::string(ADConstDefine::RV_FLASH_REFRESH),
                                      .onResult = &RefreshForVideo,
                                      .outer_reward = true});
    Every(1, &GiftTitleItem::ShowCountdown);
    // Every sets up the later ticks; this call fills the text at once.
    ShowCountdown();
  }

  Node& NormalContent() const { return *normalContent; }
  Node& EnergyContent() const { return *energyContent; }

 private:
  Part<Text> title{this, "TitleBg/TextTitle"};
  Part<Node> normalContent{this, "NormalContent"}, energyContent{this, "EnergyComtent"};
  Part<Node> refreshGroup{this, "UIShopRefresh"};
  Part<Button> forDiamonds{this, "UIShopRefresh/ButtonGroup/BuyButton"};
  Part<Button> forVideo{this, "UIShopRefresh/ButtonGroup/FreeButton"};
  Part<Text> price{this, "UIShopRefresh/ButtonGroup/BuyButton/Text"}, countdown{this, "UIShopRefresh/Text"};

  void ShowCountdown() { countdown->SetText(TimeUtils::GetTimeString(FlashSale::SecondsToNextDay())); }

  // The button rests for a second, so that a double tap pays once.
  static void RefreshForDiamonds() {
    auto& analytics = GameBIManager::Instance();
    const auto report = [&](GameEventType type) {
      analytics.SendGameEvent(type, "game_click", "", "diamond", {{"type", "3"}});
    };
    analytics.SendGameEvent(GameEventType::GameEventShopFlashsaleFleshClick, "gem");
    report(GameEventType::GameEventShopRefresh);
    // Read once, so that the sum checked is the sum charged. The diamonds go before the new finds
    // are drawn, and the two success events are sent only after both steps.
    const auto cost = FlashSale::GetDiamondsRefreshPrice();
    if (!UserData::Instance().CanAfford(cost)) return ShowLackOfDiamonds(cost.count);
    UserData::Instance().ConsumeRes(cost, ItemChangeReason::ShopFlashSaleRefresh);
    FlashSale::RefreshFlashShop(FlashSale::RefreshPaidWith::Diamonds);
    analytics.SendGameEvent(GameEventType::GameEventShopFlashsaleFleshWork, "gem");
    report(GameEventType::GameEventShopRefreshSuccess);
  }

  static void RefreshForVideo(bool isWatched) {
    if (isWatched) FlashSale::RefreshFlashShop(FlashSale::RefreshPaidWith::Video);
  }
};

bool UIStoreController::OpenUI(std::string_view source, ShowArea area) {
  // The order of these arguments is a contract with OnOpenWindow, which reads the source at index
  // 0 and the area at index 1.
  return UIManager::Instance().OpenWindow(UINameConst::UIStore, {std::string(source), area});
}

UIStoreController* UIStoreController::Instance() {
  return UIManager::Instance().GetOpenedWindowByPath<UIStoreController>(UINameConst::UIStore);
}

// Expects Gem or Flash, the areas the two tabs are made with. Energy is only a section on the
// Flash tab, so it would match neither and hide both pages.
void UIStoreController::SelectArea(ShowArea area) {
  for (auto* tab : {&gems_, &today_}) {
    tab->page->SetActive(tab->area == area);
    tab->selected->SetActive(tab->area == area);
    tab->normal->SetActive(tab->area != area);
  }
}

void UIStoreController::PrivateAwake() {
  Bind(close, &UIStoreController::OnCloseButton);
  BarLift::WhileShown(*this, {.hidesPlusButtons = true, .hidesShopButton = true});
  gems_ = MakeTab(ShowArea::Gem);
  today_ = MakeTab(ShowArea::Flash);

  auto& events = EventDispatcher::Instance();
  for (auto bought :
       {EventEnum::BATTLE_PASS_PURCHASE, EventEnum::BATTLE_PASS_II_PURCHASE, EventEnum::BATTLE_PASS_III_PURCHASE})
    events.AddEventListener(bought, {this, [this] { AnimCloseWindow(); }});
  events.AddEventListener(EventEnum::STORE_SWITCH_TAG, {this, &UIStoreController::ShowDiamonds});
  events.AddEventListener(EventEnum::FLASH_SALE_REFRESH, {this, &UIStoreController::RefreshFlashShop});
  EventBus::Register<IAPInitialized>({this, &UIStoreController::Refresh});
  Every(1, &UIStoreController::Refresh, 1);  // midnight brings new prices and finds
}

void UIStoreController::OnOpenWindow(const Args& args) {
  if (args.empty()) return;
  source_ = args.Get<std::string>(0);
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventStoreOpen, source_);
  // An empty content node marks a window not yet filled. FillGems adds a section in any case, so
  // reopening a window that was closed without being destroyed doesn't stock the shelves twice.
  if (gems_.content->Children().empty()) {
    FillGems();
    FillToday();
  }
  // Without the store service the requested area is ignored and the tab of the day opens.
  const auto area = EditionHas(Service::Store) ? args.Get<ShowArea>(1, ShowArea::Gem) : ShowArea::Flash;
  SelectArea(area);
  // Only the pond gives no source: it comes for its parcels, at the top. Everybody else comes for diamonds.
  if (area == ShowArea::Gem && !source_.empty()) ShowDiamonds();
}

void UIStoreController::OnCloseWindow(bool destroy) {
  if (destroy) {
    // The tiles hang below this window's nodes, so they go back to their pools before those nodes
    // are gone. The exchange empties borrowed_ before the first DeSpawn, so nothing called from
    // there finds a tile already returned. On a close without destroy they stay for the next
    // opening.
    flashShopItems_.clear();
    for (auto& [pool, view] : std::exchange(borrowed_, {}))
      if (view) GamePool::ObjectPoolManager::Instance().DeSpawn(pool, view->GetNode());
  }
  EventDispatcher::DispatchEvent(EventEnum::UserDataUpdate);
}

UIStoreController::Tab UIStoreController::MakeTab(ShowArea area) {
  // The number of the enum value is part of the node names: an area with value 1 uses "Lable1" and
  // "ScrollView1". Renumbering ShowArea or correcting the spelling here breaks the lookup unless
  // the layout changes too.
  const auto label = Format("Root/LabelGroup/Viewport/Content/Lable{0}", {static_cast<int>(area)});
  const auto page = Format("Root/ScrollViewGroup/ScrollView{0}", {static_cast<int>(area)});
  Bind(GetItem<Button>(label), [this, area] { SelectArea(area); });
  return {.area = area,
          .normal = GetItem(label + "/Normal"),
          .selected = GetItem(label + "/Selected"),
          .page = GetItem(page),
          .content = GetItem(page + "/Viewport/Content")};
}

void UIStoreController::FillGems() {
  StoreHooks::Instance().addCells(*gems_.content);
  auto& shelves = AddSection(gems_, ShowArea::Gem).NormalContent();
  for (auto* row : GlobalConfigManager::Instance().GetTableShopByType(ShopProductType::Diamond))
    Borrow<UIStoreNormalItem>(Pools::ShopItemNormalPath, shelves).Init(*row, source_);
}

void UIStoreController::FillToday() {
  auto& energy = AddSection(today_, ShowArea::Energy).EnergyContent();
  for (auto* row : AdConfigHandle::Instance().GetEnergyShops())
    if (row->Type != kNotOnShelves) Borrow<UIStoreEnergyItem>(Pools::ShopItemEnergyPath, energy).InitItem(*row);

  // While the finds are locked, flashShopItems_ stays empty, and RefreshFlashShop returns at once
  // on each later tick.
  if (!FunctionUnlock::IsOpen(FuncUnlockType::FlashSale)) return;
  auto& finds = AddSection(today_, ShowArea::Flash).NormalContent();
  while (flashShopItems_.size() < FlashSale::kSlots)
    flashShopItems_.push_back(&Borrow<UIStoreFlashItem>(Pools::ShopItemFlashPath, finds));
  RefreshFlashShop();
}

// The offers of the events stand above, and leave at least the first row of diamonds in view.
void UIStoreController::ShowDiamonds() {
  SelectArea(ShowArea::Gem);
  const auto first = gems_.content->Find("Goods/NormalContent/Item1");
  if (!first) return;
  // The tiles may have been created in this same call chain, so the layout is rebuilt before
  // anything is measured.
  Layout::RebuildNow(gems_.content.get());
  const Lane lane(gems_.page->Get<ScrollArea>());
  // How far the lower edge of the first tile lies below the view. With its centre at 1000, a
  // height of 200 and a view of 900, that is 1000 + 100 - 900 = 200, and the lane scrolls on by
  // 200. At 0 or less the tile already fits and the lane stays put.
  const float beyondView = lane.InView(first.get()) + first->Size().y / 2 - lane.View();
  if (beyondView > 0) lane.ScrollTo(lane.Scrolled() + beyondView);
}

GiftTitleItem& UIStoreController::AddSection(const Tab& tab, ShowArea area) {
  auto* node = LoadAsset<NodeTemplate>(Pools::GiftTitlePath)->Create(tab.content.get());
  node->SetName(area == ShowArea::Energy ? "Energy" : "Goods");
  auto& section = *node->Add<GiftTitleItem>();
  section.Init(area);
  return section;
}

// The copies of a shelf are "Item1", "Item2" ...
template <class T> T& UIStoreController::Borrow(std::string_view pool, Node& parent) {
  const auto node = GamePool::ObjectPoolManager::Instance().Spawn(pool);
  node->SetParent(&parent, Node::Reset);
  // Named after SetParent, so the count includes the new node and the first tile in an empty
  // parent is "Item1", the name ShowDiamonds looks for.
  node->SetName(Format("Item{0}", {parent.Children().size()}));
  const auto view = node->template GetOrAdd<T>();
  borrowed_.push_back({pool, view.get()});
  return *view;
}

void UIStoreController::Refresh() {
  RefreshFlashShop();
  // Flash tiles are left out because SetItemId has just refreshed those with an offer. A tile in a
  // slot without one may never have had an offer, and its Refresh would dereference a null
  // pointer.
  for (auto& [pool, view] : borrowed_)
    if (pool != Pools::ShopItemFlashPath) view->Refresh();
}

void UIStoreController::RefreshFlashShop() {
  if (flashShopItems_.empty()) return;
  auto& offers = FlashSale::GetFlashSaleItems().items;
  // With 4 offers and 6 tiles, tiles 0 to 3 are shown and 4 and 5 hidden. Offers beyond the last
  // tile aren't shown.
  for (std::size_t slot = 0; slot < flashShopItems_.size(); ++slot) {
    flashShopItems_[slot]->GetNode()->SetActive(slot < offers.size());
    if (slot < offers.size()) flashShopItems_[slot]->SetItemId(offers[slot]);
  }
}

void UIStoreController::OnCloseButton() {
  // Sent for the close button alone; the close after a battle pass purchase goes straight to
  // AnimCloseWindow.
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventStoreClose, source_);
  AnimCloseWindow();
}
