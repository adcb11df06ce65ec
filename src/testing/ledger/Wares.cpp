/*
 * Works out which goods a purchase or a watched video has to bring, and returns them as a list. A
 * purchase is matched by its product type in kWares, whose function then finds the goods by the
 * shop id, usually in a config table. The bank, the melon parcel and the pass upgrade also read
 * saved progress, so their answer depends on the moment they are asked. Two further functions
 * serve the events: one tells whether a good is theirs, the other adds up what their saves hold.
 */
#include "testing/ledger/Wares.h"

#include "activity/battlepass/BattlePassModel.h"
#include "activity/gifts/GiftTables.h"
#include "activity/piggybank/PigBankModel.h"
#include "activity/shootmouse/ShootMouseModel.h"
#include "activity/treasurehunt/TreasureHuntConfigManager.h"
#include "activity/watermelon/SummerWatermelonModel.h"
#include "config/ad/ADConstDefine.h"
#include "config/ad/AdConfigHandle.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "daily/DailyRVModel.h"
#include "merge/balloon/LuckyBalloon.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {

using Goods = std::vector<ResData>;

StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }
GlobalConfigManager& Tables() { return GlobalConfigManager::Instance(); }
AdConfigExtendConfigManager& Offers() { return AdConfigExtendConfigManager::Instance(); }

// Each product is sold by one row alone. Without its table it can't be delivered yet.
template <class Row> const Row& RowOf(const Table<Row>& table, int Row::*product, const Purchase& paid) {
  // A reference has to be returned even when nothing matches, so each row type gets one default
  // row that outlives the call. Callers then read its default fields and need no check of their
  // own.
  static const Row none;
  auto* row = table.First([&](auto& each) { return each.*product == paid.row.Id; });
  return row ? *row : none;
}

// The amount stands in the shop row itself, so no other table is asked.
Goods Diamonds(const Purchase& paid) { return {{ResourceId::Diamond, paid.row.Amount}}; }

Goods Bundle(const Purchase& paid) {
  auto& row = RowOf(Tables().BundleList, &Global::Bundle::ShopItemId, paid);
  return RewardsOf(row.BundleItemList, row.BundleItemCountList);
}

Goods IceBreakPack(const Purchase& paid) {
  auto& row = RowOf(Offers().IceBreakPackList, &AdConfigExtend::IceBreakPack::ShopItem, paid);
  return RewardsOf(row.Content, row.Count);
}

Goods NewbieGift(const Purchase& paid) {
  auto& row = RowOf(Tables().NewbieGiftList, &Global::NewbieGift::ShopItem, paid);
  return RewardsOf(row.Content, row.Count);
}

Goods DailyPack(const Purchase& paid) {
  auto& row = RowOf(Tables().NewDailyPackPackageConfigList, &Global::NewDailyPackPackageConfig::ShopId, paid);
  return RewardsOf(row.Contain, row.ContainCount);
}

Goods EnergyPack(const Purchase& paid) {
  // This table has no separate shop column: the Id of the package is compared with the shop id.
  auto& row = RowOf(Tables().EnergyPackageList, &Global::EnergyPackage::Id, paid);
  return RewardsOf(row.ItemId, row.ItemNum);
}

Goods BalloonParcel(const Purchase& paid) {
  auto& row = RowOf(Offers().BalloonPackList, &AdConfigExtend::BalloonPack::ShopItem, paid);
  return RewardsOf(row.Content, row.Count);
}

Goods Resources(const Purchase& paid) {
  // A group of products and its rewards are parallel lists, so the position of the shop id picks
  // the count. If the id is third in EnergyGroup, the answer is Energy with EnergyReward[2]. The
  // first match ends the search, and each reward list must be at least as long as its group.
  for (auto& row : Offers().BuyResourceList)
    for (auto& [id, products, counts] : {std::tuple(ResourceId::Coin, &row.CoinGroup, &row.CoinReward),
                                         std::tuple(ResourceId::Diamond, &row.DiamondGroup, &row.DiamondRward),
                                         std::tuple(ResourceId::Energy, &row.EnergyGroup, &row.EnergyReward)})
      for (std::size_t i = 0; i < products->size(); ++i)
        if ((*products)[i] == paid.row.Id) return {{id, (*counts)[i]}};
  return {};
}

// Shared by both ways to get an entry, with money and with a video, so that the two can't differ
// in their goods.
Goods VideoShopEntry(const AdConfigExtend::RVshopResource& entry) { return RewardsOf(entry.RewardID, entry.Amount); }

Goods OfTheVideoShop(const Purchase& paid) {
  // For entries sold for money, ConsumeAmount holds a shop id and not a price. The type has to be
  // compared too, since in other rows the same number means something else.
  auto* entry = Offers().RVshopResourceList.First(
      [&](auto& row) { return row.ConsumeType == DailyRVModel::Money && row.ConsumeAmount == paid.row.Id; });
  return entry ? VideoShopEntry(*entry) : Goods();
}

// --- Live events ---

// What the bank has collected, up to its second stage; a full one when the save no longer has it. Never less than when
// it was sold.
Goods PiggyBank(const Purchase& paid) {
  auto& row = RowOf(Offers().PigBankList, &AdConfigExtend::PigBank::ShopId, paid);
  auto& pig = PigBankModel::Instance();
  // A purchase that names no activity is looked up under the bank's present storage key.
  const auto run = paid.origin.activityId.empty() ? pig.StorageKey() : pig.StorageKeyOf(paid.origin.activityId);
  const int collected = Home().pigBankData.pigBankValue.Get(run);
  // With stages of 100 and 200, a collected 150 gives 150 and 250 gives 200. A collected 40 is
  // below the first stage, where the bank counts as already emptied, and gives 200. If the pack
  // was sold with 180 while 150 are found, the loop below raises the answer to 180.
  int diamonds = collected < row.Stage_1 ? row.Stage_2 : std::min(collected, row.Stage_2);
  for (auto& sold : paid.origin.pack.goods) diamonds = std::max(diamonds, sold.count);
  return {{ResourceId::Diamond, diamonds}};
}

// Serves config managers that have a Resources table whose rows offer IsSoldAs and Goods. The
// template parameter hides the function Tables above.
template <class Tables> Goods PaidPack(const Purchase& paid) {
  auto* pack = Tables::Instance().Resources.First([&](auto& row) { return row.IsSoldAs(paid.row.Id); });
  return pack ? pack->Goods() : Goods();
}

// One of the three parcels, or all together.
Goods Parcels(const Purchase& paid) {
  auto& tables = MultipleGiftConfigManager::Instance();
  // The shop id is looked up in both tables and the results are joined. A single parcel is found
  // here, and the offer of all together in the level table, whose PackageList names the parcels to
  // append.
  Goods goods = RowOf(tables.ThreeGiftConfigList, &MultipleGift::ThreeGiftConfig::ShopId, paid).Goods();
  for (int id : RowOf(tables.ThreeGiftLevelConfigList, &MultipleGift::ThreeGiftLevelConfig::ShopId, paid).PackageList)
    std::ranges::copy(tables.ThreeGiftConfigList.Get(id).Goods(), std::back_inserter(goods));
  return goods;
}

Goods Hammers(const Purchase& paid) {
  auto& row = RowOf(TreasureHuntConfigManager::Instance().TreasureHuntStoreConfigList,
                    &TreasureHunt::StoreConfig::ShopId, paid);
  return RewardsOf(row.RewardId, row.RewardCount);
}

Goods Butterflies(const Purchase& paid) {
  return RowOf(ShootMouseConfigManager::Instance().ShootMousePackageConfigList,
               &ShootMouse::ShootMousePackageConfig::ShopId, paid)
      .Goods();
}

// After its run the gift comes along.
Goods MelonParcel(const Purchase& paid) {
  using Row = SummerWatermelonThree::SummerWatermelonThreePackageConfig;
  auto& tables = SummerWatermelonThreeConfigManager::Instance();
  auto& row = RowOf(tables.SummerWatermelonThreePackageConfigList, &Row::ShopId, paid);
  Goods goods = RewardsOf(row);
  auto* sold = SummerWatermelonModel::Instance().RecordOf(paid.origin.activityId);
  // A run without a record counts as over. The end itself does too: with an end at 1000, the gift
  // is added at 1000 but not at 999.
  if (!sold || Clock::ServerMs() >= sold->activityEndTime())
    std::ranges::copy(row.FreeGoods(), std::back_inserter(goods));
  return goods;
}

// A tier brings goods and points, the upgrade points alone.
Goods Pass(const Purchase& paid) {
  // The edition is used below without a check, so each product type that kWares sends here needs
  // its entry in BattlePassEditions.
  const auto edition = std::ranges::find(BattlePassEditions(), paid.row.ProductType, &BattlePassEdition::product);
  auto& model = BattlePassModel::Of(*edition);
  auto& config = model.BattlePassActiveConfig();
  if (paid.row.Id == model.EndBuyShopId()) return {{ResourceId::Energy, BattlePassModel::kEndBuyEnergy}};
  // This is the upgrade, not the Ultimate tier, whose shop id comes from GetShopId further down.
  if (paid.row.Id == config.UltimateShopId) {
    auto* pass = model.RecordOf(paid.origin.activityId);
    if (!pass) return {};
    // Only the gain is returned: if the skip lifts a score of 120 to 300, that is 180 points. The
    // score must still be the one from before the delivery, or the gain comes out wrong.
    const int score = BattlePassUtils::ScoreAfterSkip(*pass, config.UltimateSkipStep);
    return {{BattlePass::kPoints, score - pass->activityScore}};
  }
  // Whatever id is left by now and isn't that of the Ultimate tier is treated as Golden.
  const bool isUltimate = paid.row.Id == model.GetShopId(BuyType::Ultimate);
  auto perks = BattlePassModel::PerksOf(config, isUltimate ? BuyType::Ultimate : BuyType::Golden);
  std::erase_if(perks, [](auto& perk) { return perk.id == BattlePass::kBonus; });
  return perks;
}

struct Ware {
  ShopProductType type;
  Goods (*goods)(const Purchase&);
};

// Types may share a function, as both bundles and the three passes do. The search takes the first
// row of a type, so a second row for it would have no effect.
constexpr Ware kWares[] = {{ShopProductType::Diamond, &Diamonds},
                           {ShopProductType::Bundle, &Bundle},
                           {ShopProductType::IceBreakPack, &IceBreakPack},
                           {ShopProductType::NewbieGift, &NewbieGift},
                           {ShopProductType::NewDailyPack, &DailyPack},
                           {ShopProductType::EnergyPack, &EnergyPack},
                           {ShopProductType::BallPack, &BalloonParcel},
                           {ShopProductType::BuyResources, &Resources},
                           {ShopProductType::RvShop, &OfTheVideoShop},
                           {ShopProductType::PigBank, &PiggyBank},
                           {ShopProductType::GiftBagLink, &PaidPack<GiftBagLinkConfigManager>},
                           {ShopProductType::GiftBagSendOne, &PaidPack<GiftBagSendOneConfigManager>},
                           {ShopProductType::MultipleGift, &Parcels},
                           {ShopProductType::FishPondCleanBundle, &Bundle},
                           {ShopProductType::TreasureHuntGift, &Hammers},
                           {ShopProductType::ShootMouse, &Butterflies},
                           {ShopProductType::SummerWatermelonThree, &MelonParcel},
                           {ShopProductType::BattlePass, &Pass},
                           {ShopProductType::BattlePassII, &Pass},
                           {ShopProductType::BattlePassIII, &Pass}};

}  // namespace

Goods GoodsOf(const Purchase& purchase) {
  const auto ware = std::ranges::find(kWares, purchase.row.ProductType, &Ware::type);
  // A type without a row gives an empty list, which a caller can't tell from a product whose goods
  // weren't found.
  return ware == std::end(kWares) ? Goods() : ware->goods(purchase);
}

// Most videos save time or open a bubble, and bring no goods.
Goods GoodsOf(std::string_view placement, const Json& subject) {
  // The subject of a balloon is enough to get its rewards, while that of the video shop only
  // carries the id of a table row.
  if (placement == ADConstDefine::RV_BALLOON) return BalloonOffer::OfSubject(subject).rewards;
  if (placement == ADConstDefine::RV_TV_REWARD)
    return VideoShopEntry(Offers().RVshopResourceList.Get(subject["entry"].Get<int>()));
  return {};
}

bool BelongsToAnEvent(int good) {
  return good == ResourceId::Hammer || ShootMouseModel::Instance().IsOfLine(good) ||
         SummerWatermelonModel::Instance().IsOfLine(good);
}

// Counts over all saved runs, not just the current one. An item that waits twice in one run and
// once in another gives 3, and passes with 30 and 50 points give 80. An item that waits nowhere
// has no key in the map.
std::map<int, int> KeptByEvents() {
  std::map<int, int> kept;
  for (auto& [run, workshop] : Home().shootMouse)
    for (int item : workshop->unSetItems) ++kept[item];
  for (auto& [run, melons] : Home().summerWatermelon3)
    for (int item : melons->unSetItems) ++kept[item];
  // Each edition points to its own map of records in StorageHome, so a new edition is counted
  // without a change here.
  for (auto& edition : BattlePassEditions())
    for (auto& [run, pass] : Home().*edition.records) kept[BattlePass::kPoints] += pass->activityScore;
  return kept;
}
