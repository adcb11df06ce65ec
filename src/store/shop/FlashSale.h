#pragma once
// FlashSale is the finds of the day: up to six items of the board, each a few times and dearer each time. They are
// drawn anew at the server's midnight in UTC, or sooner for diamonds or a video; up to two are what an order needs.
//   for (auto& offer : FlashSale::GetFlashSaleItems().items)
//     Show(offer->itemId, FlashSale::GetFlashSaleItemPrice(*offer));
// Every change is told by the event FLASH_SALE_REFRESH.

#include "config/tables/AdTables.h"
#include "framework/ResData.h"
#include "sdk/storage/StorageFlashSale.h"
#include "sdk/storage/StoragePigSale.h"

namespace FlashSale {

using Offer = StorageStoreItem;
inline constexpr std::size_t kSlots = 6;
enum PriceType { ForDiamonds = 1, ForCoins = 2, ForVideos = 3 };

// --- The day's offers ---
StorageFlashSale& GetFlashSaleItems();  // draws them when that is due
int SecondsToNextDay();
enum class RefreshPaidWith { Video, Diamonds };
void RefreshFlashShop(RefreshPaidWith paid);  // the caller has taken the price
ResData GetDiamondsRefreshPrice();
const AdConfigExtend::FlashSale* GetCurFlashSaleConfig();  // the daily row that fits how far the player has come

// --- One offer ---
int GetBuyFlashSaleCount(const Offer& offer);  // how many are left
int GetFlashSaleItemPrice(const Offer& offer);
void BuyFlashSaleItem(Offer& offer);  // books it; the caller takes the price and hands the item over
bool AddWatchRvCount(Offer& offer);   // true when the videos make up its price; their count begins anew then

// --- By item, as the offers stand ---
std::shared_ptr<Offer> GetStorageStoreItem(int item);
bool IsHaveFlashItem(int item);
bool IsBuyFlashSaleItem();  // any of them was bought

// --- The pig sale: a second list of such offers, for which nothing is drawn ---
StoragePigSale& GetPigSaleItems();
std::optional<int> IsCanBuyFreeStoreItem();  // the item of its first offer that wasn't bought

}  // namespace FlashSale
