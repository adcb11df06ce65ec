/*
 * Draws the goods of the shop and carries out their purchase. The base paints picture, button and
 * reward flight, while the three kinds of tile decide price, stock and payment. The shop window
 * gives each tile its row or offer and then calls Refresh again and again, so a tile keeps only a
 * pointer to what it sells and reads price and stock anew. A tap on energy or a find checks the
 * stock once more, charges UserData, records the purchase, gives the goods and redraws the tile.
 * Diamonds for money leave all that to StoreModel.
 */
#include "store/shop/StoreItems.h"

#include "app/UserData.h"
#include "app/localisation/LocalizationManager.h"
#include "config/tables/MergeConfigManager.h"
#include "economy/DailyPurchases.h"
#include "economy/Offered.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/shortage/BuyResourceManager.h"
#include "engine/scene/Template.h"
#include "framework/helpers/CommonUtils.h"
#include "store/payments/StoreModel.h"
#include "ui/UIHooks.h"
#include "ui/popups/UIPopupNoticeController.h"

namespace {

constexpr int kBestDeal = 2;
enum EnergyPriceKind { kFree, kForDiamonds };

GameBIManager& Analytics() { return GameBIManager::Instance(); }
const MergeItem* ItemRow(int id) { return MergeConfigManager::Instance().GetItemConfig(id); }
int KindOf(const AdConfigExtend::EnergyShop& row) { return row.Price.empty() ? kFree : row.Price[0]; }

}  // namespace

// With the store, the OK button only sends STORE_SWITCH_TAG, and the open shop window answers it
// by turning to its diamonds. Without the store, BuyResourceManager is asked instead.
void ShowLackOfDiamonds(int needed) {
  if (!EditionHas(Service::Store)) {
    BuyResourceManager::Instance().TryShowBuyResource(ResourceId::Diamond, needed, "diamond_lack_flash");
    return;
  }
  CommonUtils::OpenCommonConfirmWindow(
      {.DescString = "&key.UI_info_text13",
       .OKCallback = [] { EventDispatcher::DispatchEvent(EventEnum::STORE_SWITCH_TAG); },
       .OKButtonText = "&key.ui_shop_gems"});
}

// --- What all have ---

void UIStoreBaseItem::PrivateAwake() { Bind(buy, &UIStoreBaseItem::OnClickBuy); }

void UIStoreBaseItem::ShowGoods(int id) {
  if (auto sprite = UserData::GetResourceIcon(id, UserData::Big)) icon->SetSprite(sprite);
  help->GetNode()->SetActive(!UserData::IsResource(id));
  Bind(help, [id] { UIHooks::Instance().openItemInfo(id); });
}

void UIStoreBaseItem::ShowPrice(const ResData& price) {
  if (price.count > 0)
    ShowButton(Paid, std::to_string(price.count), price.id);
  else
    ShowButton(Free, "&key.button_free");
}

void UIStoreBaseItem::ShowMoney(const std::string& price) { ShowButton(Paid, price); }

void UIStoreBaseItem::ShowSoldOut() { ShowButton(SoldOut, {}); }

void UIStoreBaseItem::ShowButton(ButtonLook look, const std::string& label, int currency) {
  // Indexed by ButtonLook, so the order must stay Paid, Free, SoldOut. Each call sets all the
  // parts below, shown or hidden, because the same tile passes from one look to another. Currency
  // 0 means none, which is how ShowMoney leaves out both icons.
  constexpr std::string_view kBackgrounds[] = {"UI/ButtonYellow", "UI/ButtonGreen", "UI/ButtonGray"};
  buyBackground->SetSprite(kBackgrounds[look]);
  priceText->SetText(label);
  priceText->outline = Look::Color(look == Free ? "moss" : "toffee");
  priceText->GetNode()->SetActive(look != SoldOut);
  greyText->GetNode()->SetActive(look == SoldOut);
  blind->SetActive(look == SoldOut);
  buy->interactable = look != SoldOut;
  coin->SetActive(currency == ResourceId::Coin);
  diamond->SetActive(currency == ResourceId::Diamond);
}

void UIStoreBaseItem::GiveItem(int item, int count, const GameBIManager::Extras& extras) {
  UserData::Instance().AddRes(item, count, ItemChangeReason::ShopFlashSale, false);
  Analytics().SendMergeEvent({.type = MergeEventType::MergeItemChangeShopFlashSale,
                              .itemAId = item,
                              .itemALevel = ItemRow(item) ? ItemRow(item)->Level : 0,
                              .isChange = true,
                              .extras = extras});
  FlyGameObjectManager::Instance().FlyToRewardBox(item, Place(), {.seconds = 1.2, .fromScale = 2});
}

// --- Diamonds ---

void UIStoreNormalItem::Init(const Global::Shop& row, std::string source) {
  row_ = &row;
  source_ = std::move(source);
  icon->SetSprite("CoomonAtlas/" + row.Image);
  amount->SetText(row.Amount);
  name->SetText("&key." + row.Name);
  bestValue->SetActive(row.Best_deal == kBestDeal);
  Refresh();
}

// The window refreshes its tiles when IAPInitialized arrives, so the price is read from StoreModel
// each time and not kept here.
void UIStoreNormalItem::Refresh() { ShowMoney(StoreModel::GetPrice(row_->Id)); }

void UIStoreNormalItem::OnClickBuy() {
  StoreModel::Instance().Purchase(row_->Id, {.source = source_, .from = Place()});
}

// --- Energy ---

void UIStoreEnergyItem::InitItem(const AdConfigExtend::EnergyShop& row) {
  row_ = &row;
  const auto goods = Goods();
  ShowGoods(goods.id);
  number->SetText(Format("+{0}", {goods.count}));
  number->GetNode()->SetActive(goods.count > 1);
  name->SetText(row.Name.empty() ? "" : "&key." + row.Name);
  name->GetNode()->SetActive(goods.count <= 1);
  Refresh();
}

void UIStoreEnergyItem::Refresh() {
  if (IsSoldOut()) return ShowSoldOut();
  // A free row goes in with a price of 0, which ShowPrice turns into the free button.
  ShowPrice({ResourceId::Diamond, KindOf(*row_) == kFree ? 0 : DailyPurchases::PriceOf(*row_)});
}

// A row with a kind of price that the shop doesn't know isn't sold.
bool UIStoreEnergyItem::IsSoldOut() const {
  const bool isKnown = KindOf(*row_) == kFree || KindOf(*row_) == kForDiamonds;
  return !isKnown || DailyPurchases::GetTodayBuyCount(row_->Id) >= row_->Amount;
}

ResData UIStoreEnergyItem::Goods() const { return UserData::Instance().InPlaceOf({row_->ItemId, row_->ItemCount}); }

void UIStoreEnergyItem::OnClickBuy() {
  if (IsSoldOut()) return Refresh();
  const bool isFree = KindOf(*row_) == kFree;
  // Read once, before AddReward raises the day's count, so that check, charge and report all name
  // the same sum.
  const ResData price{ResourceId::Diamond, DailyPurchases::PriceOf(*row_)};
  const auto id = std::to_string(row_->Id);
  const GameBIManager::Extras extras{{"type", isFree ? "Free" : "diamond"}, {"amount", std::to_string(price.count)}};
  if (isFree) {
    Analytics().SendGameEvent(GameEventType::GameEventStoreBuySuccess, "", "", id, extras);
    AddReward();
  } else if (UserData::Instance().CanAfford(price)) {
    UserData::Instance().ConsumeRes(price, ItemChangeReason::DailyEnergyChest);
    AddReward();
  } else {
    ShowLackOfDiamonds(price.count);
    Analytics().SendGameEvent(GameEventType::GameEventStoreLackDiamondPop);
  }
  Analytics().SendGameEvent(GameEventType::GameEventStoreBuy, "", "", id, extras);
}

void UIStoreEnergyItem::AddReward() {
  // Must come before the Refresh below, which compares this count with Amount to turn the button
  // grey.
  DailyPurchases::AddItemCount(row_->Id, row_->Price_idex);
  const auto goods = Goods();
  if (UserData::IsResource(goods.id)) {
    UserData::Instance().AddRes(goods, ItemChangeReason::ShopBuyEnergy, false);
    FlyGameObjectManager::Instance().FlyCurrency(goods.id, goods.count, Place());
  } else {
    // A count of 0 or 1 shows no number on the tile, and either gives one item.
    GiveItem(goods.id, std::max(1, goods.count), {});  // as many as the label says
  }
  Refresh();
}

// --- The finds of the day ---

void UIStoreFlashItem::SetItemId(std::shared_ptr<FlashSale::Offer> offer) {
  // The window calls this every second for each slot with an offer. Comparing pointers leaves
  // picture and help alone while the offer stays the same. Refresh runs regardless, since stock
  // and watched videos change within one offer.
  if (offer != offer_) {
    offer_ = std::move(offer);
    ShowGoods(offer_->itemId);
    rare->SetActive(ItemRow(offer_->itemId)->Sold_confirm);
  }
  Refresh();
}

void UIStoreFlashItem::Refresh() {
  const int count = FlashSale::GetBuyFlashSaleCount(*offer_);
  const auto price = Price();
  // The two buttons exclude each other. An offer for 3 videos with 1 watched hides the buy button
  // and shows "1/3". One for 0 videos keeps the buy button, which ShowPrice makes free, and a
  // sold-out one shows it in grey.
  const bool takesVideos = count > 0 && price.id == 0 && price.count > 0;
  left->SetText(Format(LocalizationManager::Instance().GetLocalizedString("UI_info_text11"), {count}));
  videos->SetText(Format("{0}/{1}", {offer_->rvWatched(), price.count}));
  video->SetActive(takesVideos);
  buy->GetNode()->SetActive(!takesVideos);
  if (count > 0)
    ShowPrice(price);
  else
    ShowSoldOut();
}

ResData UIStoreFlashItem::Price() const {
  const int count = FlashSale::GetFlashSaleItemPrice(*offer_);
  switch (offer_->priceType) {
    case FlashSale::ForCoins: return {ResourceId::Coin, count};
    case FlashSale::ForVideos: return {0, count};
    default: return {ResourceId::Diamond, count};
  }
}

void UIStoreFlashItem::OnClickBuy() {
  // Midnight may have come since the offer was shown.
  const bool isOnSale = FlashSale::GetFlashSaleItems().items.Contains(offer_);
  if (!isOnSale || FlashSale::GetBuyFlashSaleCount(*offer_) == 0) return;
  const auto price = Price();
  // Id 0 means videos, but Refresh hides this button while videos are still asked for, so a tap
  // here belongs to a video offer with a price of 0.
  if (price.id == 0) return AddRewardItem("free");

  const std::string paidWith = price.id == ResourceId::Coin ? "coin" : "gem";
  // Sent before the wallet is checked, so it counts attempts; GameEventShopFlashsaleGet below
  // follows only a paid purchase.
  Analytics().SendGameEvent(GameEventType::GameEventShopFlashsaleBuy, paidWith);
  if (!UserData::Instance().CanAfford(price)) return ShowLack(price);
  ItemChangeReasonArgs reason(ItemChangeReason::ShopFlashSale);
  reason.data1 = std::to_string(offer_->itemId);
  reason.data2 = "1";  // in the shop, not from an item's window
  UserData::Instance().ConsumeRes(price, reason);
  AddRewardItem(paidWith);
  Analytics().SendGameEvent(GameEventType::GameEventShopFlashsaleGet, paidWith, reason.data1);
}

void UIStoreFlashItem::ShowLack(const ResData& price) const {
  if (price.id == ResourceId::Coin) {
    BuyResourceManager::Instance().TryShowBuyResource(price.id, price.count, "coin_lack_flash");
    return;
  }
  Analytics().SendGameEvent(GameEventType::GameEventStoreLackDiamondPop, "gem", std::to_string(offer_->itemId));
  ShowLackOfDiamonds(price.count);
}

void UIStoreFlashItem::AddRewardItem(const std::string& paidWith) {
  // AddWatchRvCount is reached for "rv" alone. While it returns false no item is given, yet the
  // tile is still refreshed so that its video count is up to date.
  const bool isPaid = paidWith != "rv" || FlashSale::AddWatchRvCount(*offer_);
  if (isPaid) {
    FlashSale::BuyFlashSaleItem(*offer_);
    GiveItem(offer_->itemId, 1, {{"type", paidWith}});
  }
  Refresh();
}
