/*
 * Keeps the day's list of offers in the player's save and prices, books and looks them up there.
 * GetFlashSaleItems is the entry that keeps the list current: it repairs offers that no longer
 * fit, begins a new day when one is due, and drops useless items. The first draw takes a fixed
 * row, later ones draw by weight and then swap in items that orders need. Lookups by item read the
 * stored list and draw nothing, so they show what the last draw left. The pig sale shares the day
 * logic but has its own list.
 */
#include "store/shop/FlashSale.h"

#include "app/ServerDay.h"
#include "app/UserData.h"
#include "config/ad/AdConfigHandle.h"
#include "config/tables/GlobalConfigManager.h"
#include "config/tables/MergeConfigManager.h"
#include "economy/level/FunctionUnlock.h"
#include "framework/helpers/CommonUtils.h"
#include "merge/UselessItems.h"
#include "orders/BaseOrderManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace FlashSale {
namespace {

using Row = AdConfigExtend::FlashSale;

constexpr std::int64_t kDay = 86'400;  // seconds
constexpr int kDailyRow = 0;           // a row's type; any other is the number of the draw that it fixes
constexpr int kLeastRefreshPrice = 20;
constexpr std::size_t kMostSwaps = 2;

StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }
StorageFlashSale& Sale() { return Home().flashSale; }
std::int64_t Now() { return Clock::ServerMs() / 1000; }
void TellOfChange() { EventDispatcher::DispatchEvent(EventEnum::FLASH_SALE_REFRESH); }

bool Has(const std::vector<int>& list, int value) { return std::ranges::count(list, value) > 0; }

std::optional<int> LineOf(int item) {
  auto* row = MergeConfigManager::Instance().GetItemConfig(item);
  return row ? std::optional(row->In_line) : std::nullopt;
}

bool IsBuilding(const Row& row, int item) {
  const auto line = LineOf(item);
  return line && Has(row.BuildingMergeline, *line);
}

bool IsSound(const std::shared_ptr<Offer>& offer) {
  // An item missing from the tables has no line and so fails here. The base price is what counts:
  // an offer made free by a factor of 0 is still sound.
  return offer && offer->canBuyCount != 0 && offer->price != 0 && LineOf(offer->itemId);
}

// Begins a day's list when there is none of today.
template <class List> bool BeginDay(List& list) {
  // Seconds become a day number: 86,400 * 3 + 5 gives day 3. A forceRefresh of 0 marks a list that
  // was never begun, so the first call returns true whatever the day. The count rises before the
  // caller draws, which makes the first draw number 1.
  const auto day = static_cast<int>(list.refreshTime() / kDay);
  if (ServerDay::IsImpossible(day)) list.refreshTime = Now();
  const bool isNewDay = ServerDay::IsOver(day);
  if (!isNewDay && list.forceRefresh != 0) return false;
  if (isNewDay) list.items.Clear();
  list.forceRefresh = 1;
  ++list.totalRefreshCount;
  list.refreshTime = Now();
  return true;
}

// --- Drawing ---

void AddOffer(const Row& row, std::size_t candidate, int site) {
  // The price list may be shorter than the items; a place without a price yields no offer.
  if (candidate >= row.GemItem.size() || candidate >= row.GemPrice.size()) return;
  auto& offer = *Sale().items.AddNew();
  offer.itemId = row.GemItem[candidate];
  offer.price = row.GemPrice[candidate];
  offer.priceIdex = row.GemIncrease;
  offer.canBuyCount = IsBuilding(row, offer.itemId) ? row.MaxTimes : row.GemTimes;
  offer.site = site;
  offer.priceType = ForDiamonds;
}

// A place in GemItem, by weight, or -1. While others remain, no line comes twice and no more buildings than allowed.
int GenerateRandomItem(const Row& row) {
  std::vector<int> takenLines;
  int buildings = 0;
  for (auto& offer : Sale().items) {
    if (const auto line = LineOf(offer->itemId)) takenLines.push_back(*line);
    if (IsBuilding(row, offer->itemId)) ++buildings;
  }
  // With MaxLocality 2, two buildings on offer set the weights of the remaining ones to 0.
  const bool hasAllBuildings = buildings > 0 && buildings >= row.MaxLocality;

  std::vector<int> weights = row.GmeWighht;
  for (std::size_t i = 0; i < weights.size(); ++i) {
    // Indexing GemItem by a place in the weights relies on DrawOffers having checked that both
    // lists are equally long.
    const auto line = LineOf(row.GemItem[i]);
    if (line && Has(takenLines, *line)) weights[i] = 0;
    if (hasAllBuildings && IsBuilding(row, row.GemItem[i])) weights[i] = 0;
    if (IsUseless(row.GemItem[i])) weights[i] = 0;
  }
  const int drawn = CommonUtils::RandomIndexByWeight(weights);
  // When nothing is left to draw, the row's own weights are used, so a short row still fills its
  // sites at the price of repeated lines.
  return drawn >= 0 ? drawn : CommonUtils::RandomIndexByWeight(row.GmeWighht);
}

// Up to two offers give way to hard items that an order needs now, each to be had once.
void HardTaskLogic(const Row& row) {
  std::vector<std::size_t> needed;  // places in HardItem
  for (std::size_t i = 0; i < std::min(row.HardItem.size(), row.HardPrice.size()); ++i)
    if (BaseOrderManager::Instance().IsOrderRequirementItem(row.HardItem[i])) needed.push_back(i);

  // A list of its own that shares the offers: erasing from it leaves the sale's list alone, while
  // writing through a target changes the offer on sale.
  auto candidates = Sale().items();
  for (std::size_t swaps = 0; swaps < kMostSwaps && !needed.empty() && !candidates.empty(); ++swaps) {
    auto target = IListExtensions::RandomPickOne(candidates);
    std::erase(candidates, target);
    for (std::size_t i = swaps; i < candidates.size(); ++i) {
      if (Has(row.BuildingMergeline, candidates[i]->itemId)) continue;
      target = candidates[i];
      break;
    }
    const auto hard = IListExtensions::RandomPickOne(needed);
    // Each place in HardItem is used once per draw at most.
    std::erase(needed, hard);
    target->itemId = row.HardItem[hard];
    target->price = row.HardPrice[hard];
    target->canBuyCount = 1;
    // Without factors GetFlashSaleItemPrice returns the plain price, so the hard price holds as
    // written. Site and price type stay those of the offer that gave way.
    target->priceIdex.Clear();
  }
}

void DrawOffers(const Row& row) {
  if (row.GemItem.empty() || row.GemItem.size() != row.GmeWighht.size())
    return Log::Error("row {0} of the flash sale needs items, and a weight for each", row.Id);
  // One draw for each site. AddOffer stores each result at once, so the next draw sees which lines
  // and buildings are taken. The swaps come last because they overwrite drawn offers.
  for (const int site : row.GemLocality)
    if (const int drawn = GenerateRandomItem(row); drawn >= 0) AddOffer(row, drawn, site);
  HardTaskLogic(row);
}

void TakeFixedOffers() {
  const auto rows = AdConfigHandle::Instance().GetFlashSales(Sale().curConfigGroup);
  // The row's type is matched with the number of the draw, so draw 1 takes the row of type 1.
  // Without such a row the list stays empty.
  const auto fixed = std::ranges::find(rows, Sale().totalRefreshCount(), &Row::Type);
  if (fixed == rows.end()) return;
  for (std::size_t slot = 0; slot < (*fixed)->GemLocality.size(); ++slot)
    AddOffer(**fixed, slot, (*fixed)->GemLocality[slot]);
}

void GenerateFlashShopItems() {
  auto& sale = Sale();
  auto* common = AdConfigHandle::Instance().GetCommon();
  // The group must be set before the daily row is looked up, since that search goes by the group.
  if (common) sale.curConfigGroup = common->FlashSale;
  auto* daily = GetCurFlashSaleConfig();
  if (!daily) return Log::Error("the flash sale has no daily row in group {0}", sale.curConfigGroup());
  sale.items.Clear();
  if (sale.totalRefreshCount > 1)
    DrawOffers(*daily);
  else
    TakeFixedOffers();
  // What a faulty row yields would have the sale drawn again at every look.
  sale.items.RemoveAll(std::not_fn(IsSound));
  // More than kSlots offers would make ReMapFlashSaleShop draw again.
  if (sale.items.size() > kSlots) sale.items.RemoveRange(kSlots, sale.items.size() - kSlots);
  TellOfChange();
}

// Offers of an older save may no longer fit the game.
void ReMapFlashSaleShop() {
  auto& sale = Sale();
  const bool hasTooMany = sale.items.size() > kSlots && sale.forceRefresh != 0;
  // An empty list counts as sound, so a day without offers isn't drawn over and over.
  if (!hasTooMany && std::ranges::all_of(sale.items, IsSound)) return;
  // GenerateFlashShopItems keeps the old list when there is no daily row, so the unfit offers are
  // cleared here. Neither the count nor refreshTime changes: a repair is no new day.
  sale.items.Clear();
  GenerateFlashShopItems();
}

}  // namespace

// --- The day's offers ---

StorageFlashSale& GetFlashSaleItems() {
  ReMapFlashSaleShop();
  const bool isNew = BeginDay(Sale());
  if (isNew) GenerateFlashShopItems();
  // Checked on each call, because an item may lose its use during the day. Its slot isn't filled
  // again.
  Sale().items.RemoveAll([](auto& offer) { return IsUseless(offer->itemId); });
  return Sale();
}

// At 86,310 seconds into the day 90 are left; exactly at midnight it is a whole 86,400, never 0.
int SecondsToNextDay() { return static_cast<int>(kDay - Now() % kDay); }

void RefreshFlashShop(RefreshPaidWith paid) {
  auto& sale = Sale();
  const bool isCounted = BeginDay(sale);
  // BeginDay has already counted when this is the day's first draw, so the count rises by one
  // either way.
  if (!isCounted) ++sale.totalRefreshCount;
  GenerateFlashShopItems();
  if (paid == RefreshPaidWith::Diamonds) {
    ++sale.refreshCount_diamonds;
    sale.diamongs_refresh_time = Now();
  } else {
    ++sale.refreshCount_Rv;
    sale.rv_refresh_time = Now();
  }
}

ResData GetDiamondsRefreshPrice() {
  const int price = GlobalConfigManager::Instance().GetNumValue("store_refresh_diamond");
  // A configured price of 5 becomes 20; one of 30 stays.
  return {ResourceId::Diamond, std::max(price, kLeastRefreshPrice)};
}

// A row's StarNum is the most coins that its players have earned; the highest row serves all beyond.
const Row* GetCurFlashSaleConfig() {
  const Row* highest = nullptr;
  for (auto* row : AdConfigHandle::Instance().GetFlashSales(Sale().curConfigGroup)) {
    if (row->Type != kDailyRow) continue;
    // The first fitting row wins, so the rows must stand in rising order of StarNum. With limits
    // 100 and 500, a player with 100 coins gets the first, one with 101 the second, and one with
    // 900 the second too, as the highest. Null when the group has no daily row.
    if (row->StarNum >= UserData::Instance().GetTotalDecoCoin()) return row;
    if (!highest || row->StarNum > highest->StarNum) highest = row;
  }
  return highest;
}

// --- One offer ---

int GetBuyFlashSaleCount(const Offer& offer) { return std::max(0, offer.canBuyCount - offer.buyCount); }

// Past the end of its factors the last one holds.
int GetFlashSaleItemPrice(const Offer& offer) {
  if (offer.priceIdex.empty()) return offer.price;
  // The factor is chosen by how often the offer was bought. A price of 15 at 110 percent is 16.5
  // and rounds up to 17.
  const int percent = offer.priceIdex[std::min<std::size_t>(offer.buyCount, offer.priceIdex.size() - 1)];
  return static_cast<int>(std::ceil(static_cast<float>(percent) * static_cast<float>(offer.price) / 100));
}

void BuyFlashSaleItem(Offer& offer) {
  // Stock isn't checked here, so the caller has to ask GetBuyFlashSaleCount first.
  ++offer.buyCount;
  offer.buyTime = Now();
  TellOfChange();
}

bool AddWatchRvCount(Offer& offer) {
  ++offer.rvWatched;
  // With a price of 3 the first two videos return false and the third true. The price depends on
  // buyCount, so the purchase must be booked after this, not before.
  if (offer.rvWatched < GetFlashSaleItemPrice(offer)) return false;
  offer.rvWatched = 0;
  return true;
}

// --- By item ---

std::shared_ptr<Offer> GetStorageStoreItem(int item) {
  // An item that an order needs may be on offer twice.
  std::shared_ptr<Offer> found;
  // A sold-out match gives way to a later one. If all matches are sold out the last is returned,
  // and null means that the item isn't on offer.
  for (auto& offer : Sale().items)
    if (offer->itemId == item && (!found || GetBuyFlashSaleCount(*found) == 0)) found = offer;
  return found;
}

bool IsHaveFlashItem(int item) {
  const auto offer = GetStorageStoreItem(item);
  return offer && GetBuyFlashSaleCount(*offer) > 0 && FunctionUnlock::IsOpen(FuncUnlockType::GameStore);
}

bool IsBuyFlashSaleItem() {
  return std::ranges::any_of(Sale().items, [](auto& offer) { return offer->buyCount > 0; });
}

// --- The pig sale ---

StoragePigSale& GetPigSaleItems() {
  ReMapFlashSaleShop();
  auto& sale = Home().pigSale;
  const bool isNew = BeginDay(sale);
  if (!isNew) return sale;
  // BeginDay has emptied the list for a new day; this also covers the very first call, when it
  // leaves the items alone.
  if (AdConfigHandle::Instance().GetPigSale())
    sale.items.Clear();
  else
    Log::Error("the player's group has no pig sale");
  return sale;
}

std::optional<int> IsCanBuyFreeStoreItem() {
  // The first in list order; nothing when the list is empty or each offer was bought.
  for (auto& offer : Home().pigSale.items)
    if (offer->buyCount == 0) return offer->itemId();
  return std::nullopt;
}

}  // namespace FlashSale
