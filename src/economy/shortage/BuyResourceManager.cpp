/*
 * Opens the window that fits a shortage, and finds the pack to sell from the config rows and a
 * saved record. The record has one row id for all resources, but an index, a declined flag and a
 * time for each. InitResData starts an offer, GetBuyResourceData reads the pack at the index, and
 * PurchaseSuccess pays the goods and moves the index on. GoodsOf goes the other way, from a shop
 * id to its goods, through the same lists.
 */
#include "economy/shortage/BuyResourceManager.h"

#include "app/UserData.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "economy/Offered.h"
#include "economy/rewards/CommonRewardManager.h"
#include "sdk/Utils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"

namespace {

using AdConfigExtend::BuyResource;

StorageBuyResource& Record() { return StorageManager::Instance().GetStorage<StorageHome>().buyResource; }

const BuyResource* RowOnOffer() {
  return AdConfigExtendConfigManager::Instance().BuyResourceList.Find(Record().buyResourcesId);
}

// The packs of one resource. The lists run in parallel, so entry i of each describes pack i. They
// are references into the config row and must not outlive it.
struct Packs {
  int id;
  const std::vector<int>&products, &counts;
  const std::vector<std::string>& icons;
};

std::array<Packs, 3> PacksOf(const BuyResource& row) {
  return {{{ResourceId::Coin, row.CoinGroup, row.CoinReward, row.CoinIcons},
           {ResourceId::Diamond, row.DiamondGroup, row.DiamondRward, row.DiamondIcons},
           {ResourceId::Energy, row.EnergyGroup, row.EnergyReward, row.EnergyIcons}}};
}

// An index past the end gives the last entry: index 9 in a list of three becomes min(9, 2) = 2. An
// empty list gives 0 or an empty string.
template <class T> T AtOrLast(const std::vector<T>& list, std::ptrdiff_t index) {
  return list.empty() ? T() : list[std::min(static_cast<std::size_t>(index), list.size() - 1)];
}

// The product's position picks the count: a shop id third in CoinGroup pays the third CoinReward,
// or the last one if that list is shorter.
std::optional<ResData> FindRewardByShopId(int shopId, const BuyResource& row) {
  for (auto& packs : PacksOf(row))
    if (auto found = std::ranges::find(packs.products, shopId); found != packs.products.end() && !packs.counts.empty())
      return ResData{packs.id, AtOrLast(packs.counts, found - packs.products.begin())};
  return std::nullopt;
}

}  // namespace

bool BuyResourceManager::TryShowBuyResource(int id, int needed, std::string_view source) {
  auto& windows = UIManager::Instance();
  if (id == ResourceId::Energy) {
    windows.OpenWindow(UINameConst::UIPopupBuyEnergy, {source});
  } else if (id == ResourceId::Diamond) {
    // Stays empty without a store, and the window then shows OK in place of the way to the shop.
    // The source is copied into a string, because the view may no longer be valid when the player
    // taps.
    Callback<void()> toShop;
    if (EditionHas(Service::Store))
      toShop = [source = std::string(source)] { StoreHooks::Instance().open(ShowArea::Gem, source); };
    windows.OpenWindow(UINameConst::UIPopupDiamondLnsufficient, {toShop, needed});
  }
  return id == ResourceId::Energy || id == ResourceId::Diamond || id == ResourceId::Coin;
}

void BuyResourceManager::ShowNoMoney(int id) { UIManager::Instance().OpenWindow(UINameConst::UIPopupNoMoney, {id}); }

// --- Packs ---

void BuyResourceManager::InitResData(int id, int rowId) {
  auto& record = Record();
  // The row is shared: starting one resource on another row moves the others to that row too,
  // while they keep their own index.
  record.buyResourcesId = rowId;
  record.isCloseResView.Set(id, false);
  record.popupResTime.Set(id, Utils::GetTomorrowTimestamp());
  record.buyResIndex.Set(id, 0);
}

std::optional<BuyResourceManager::Pack> BuyResourceManager::GetBuyResourceData(int id) const {
  const auto* row = RowOnOffer();
  if (!row) return std::nullopt;
  // Grows with each purchase and is never cut to the length of the lists; AtOrLast does that on
  // reading.
  const int bought = Record().buyResIndex.Get(id);
  for (auto& packs : PacksOf(*row))
    if (packs.id == id && !packs.products.empty() && !packs.counts.empty())
      return Pack{AtOrLast(packs.products, bought), AtOrLast(packs.counts, bought), AtOrLast(packs.icons, bought)};
  return std::nullopt;
}

void BuyResourceManager::SetResCloseData(int id, bool isDeclined) { Record().isCloseResView.Set(id, isDeclined); }

std::vector<ResData> BuyResourceManager::GoodsOf(int shopId) {
  // The row on offer has the first say, because another row may list the same product with a
  // different count. The other rows follow, so a purchase still finds its goods when the offer has
  // changed or ended.
  auto reward = RowOnOffer() ? FindRewardByShopId(shopId, *RowOnOffer()) : std::nullopt;
  for (auto& row : AdConfigExtendConfigManager::Instance().BuyResourceList)
    if (!reward) reward = FindRewardByShopId(shopId, row);
  return reward ? std::vector{*reward} : std::vector<ResData>();
}

Delivery BuyResourceManager::PurchaseSuccess(const Purchase& paid) {
  const auto& product = paid.row;
  // Must hold at least one reward, as the first one names the resource whose offer moves on.
  const auto& goods = paid.origin.pack.goods;
  ItemChangeReasonArgs reason(ItemChangeReason::RescurcPopBuy);
  reason.data1 = std::to_string(product.Id);
  EventDispatcher::Instance().DispatchEvent(EventEnum::BUYSOURCES_PURCHASE, {&product});
  CommonRewardManager::Instance().PopCommonReward(goods, reason, [] { StoreHooks::Instance().onPurchaseShown(); });
  // The next offer shows the following pack, and an earlier refusal no longer counts.
  Record().buyResIndex.AddTo(goods[0].id, 1);
  SetResCloseData(goods[0].id, false);
  return Delivery::Done;
}
