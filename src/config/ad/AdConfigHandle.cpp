/*
 * Answers what the ad configuration holds for the current player. Most questions start at
 * GetCommon, which picks one settings row by group, platform and highest payment; its columns then
 * name the groups of offers that GroupOf collects from the extension tables. Placements are picked
 * the same way, by place instead of payment, and lead to a bonus whose format decides which
 * rewards are given. Rows are handed out as pointers into the tables, so they last no longer than
 * the tables' own rows. Some calls also write to the save: turns of a bonus, and the group of ice
 * break packs.
 */
#include "config/ad/AdConfigHandle.h"

#include "config/ad/AdConfigManager.h"
#include "config/ad/UserGroupManager.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "engine/io/Assets.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageAd.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"

using namespace AdConfigExtend;

namespace {

template <class Row> using Rows = AdConfigHandle::Rows<Row>;

auto& Module() { return AdConfigManager::Instance(); }
auto& Offers() { return AdConfigExtendConfigManager::Instance(); }
auto& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }

// Keeps the table's order, which matters to callers that take the first row.
template <class Row> Rows<Row> Where(const Table<Row>& table, int Row::*column, int value) {
  Rows<Row> rows;
  for (auto& row : table)
    if (row.*column == value) rows.push_back(&row);
  return rows;
}

// The server sends the rows of the player's group alone; the shipped document has those of all groups.
template <class Row, class Test>
const Row* Pick(const Table<Row>& table, Rows<Row>& shipped, int subUserGroup, Test test) {
  const int platform = AdConfigHandle::GetPlatformGroup();
  auto fits = [&](const Row& row) {
    return row.SubUserGroup.Has(subUserGroup) && row.PlatformGroup.Has(platform) && test(row);
  };
  // The remote table is searched directly and never enters the shipped list, which holds rows of
  // the other table.
  if (Module().IsRemote) return table.First(fits);
  // The list is filled by the first call and reused afterwards. Only the user group is settled in
  // it; subgroup, platform and test can differ between calls and are checked each time.
  if (shipped.empty())
    for (auto& row : table)
      if (row.UserGroup.Has(UserGroupManager::Instance().UserGroup())) shipped.push_back(&row);
  for (auto* row : shipped)
    if (fits(*row)) return row;
  return nullptr;
}

bool IsWithin(const std::vector<int>& bounds, float paid) {
  // No bounds fit nobody. {5} takes payments up to and including 5, {-1} takes any. {5, 20} takes
  // 5 but not 20, so that a neighbouring {20, -1}, open at the top, can start there.
  if (bounds.empty()) return false;
  if (bounds.size() == 1) return bounds[0] < 0 || paid <= static_cast<float>(bounds[0]);
  return paid >= static_cast<float>(bounds[0]) && (bounds[1] < 0 || paid < static_cast<float>(bounds[1]));
}

// None when all have had their turn today and the weights take over.
std::optional<int> NextTurn(const Ad::Bonus& bonus, int count, bool isUpdateIndex) {
  auto& turns = StorageManager::Instance().GetStorage<StorageAd>().adData.adRewardIndex;
  auto& days = Home().coolTimeData.otherDay;
  const auto key = "ADRewardKey_" + std::to_string(bonus.Id);
  // The first call of a day starts at 0 whatever was stored. Later ones move on by one with
  // isUpdateIndex, and repeat the stored turn without it.
  int turn = CommonUtils::IsSameDayWithToday(days.Get(key)) ? turns.Get(key) + isUpdateIndex : 0;
  // With three rewards the day's updating calls give 0, 1, 2 and then none. The stored turn stays
  // at 2, so further calls that day end here too.
  if (turn >= count && isUpdateIndex && bonus.RewardFormat == Ad::Bonus::InTurnThenByWeight) return std::nullopt;
  // Formats that only go in turn wrap round here: after 2 of three comes 0. It also catches a
  // stored turn that lies beyond a list which has become shorter.
  if (turn < 0 || turn >= count) turn = 0;
  turns.Set(key, turn);
  days.Set(key, Clock::UtcMs());
  return turn;
}

}  // namespace

// --- The player's settings ---

const Ad::Common* AdConfigHandle::GetCommon() { return GetCommon(UserGroupManager::Instance().SubUserGroup()); }

const Ad::Common* AdConfigHandle::GetCommon(int subUserGroup) {
  return Pick(Module().CommonList, commons_, subUserGroup,
              [](auto& row) { return IsWithin(row.MaxpayGroup, Home().payMaxAmount); });
}

// The fallback stands in when no settings row fits the player, not when the column holds 0.
int AdConfigHandle::CommonValue(int Ad::Common::*column, int fallback) {
  auto* common = GetCommon();
  return common ? common->*column : fallback;
}

std::vector<int> AdConfigHandle::GetLuckBalloonResIds() {
  auto* common = GetCommon();
  if (!common) return {};
  return common->LuckBalloonResIds;
}

// A listed function is closed; without a settings row nothing is.
bool AdConfigHandle::CanCloseFunction(std::string_view funcType) {
  auto* common = GetCommon();
  return common && common->FunctionOpenType.Has(std::string(funcType));
}

int AdConfigHandle::GetPlatformGroup() {
  constexpr int kIOS = 0;
  auto& account = StorageManager::Instance().GetStorage<StorageCommon>();
  // Gives 11 for iOS in the US and 12 for iOS elsewhere, 21 and 22 for other platforms. An empty
  // country counts as elsewhere.
  return (account.platform == kIOS ? 11 : 21) + (ToLower(account.country()) != "us");
}

// --- Placements ---

const Ad::RVAd* AdConfigHandle::GetRvAd(int subUserGroup, std::string_view placeId) {
  // A place without a row is logged here, whereas GetInterstitialAd returns null silently.
  auto* row = Pick(Module().RVAdList, rvAds_, subUserGroup, [&](auto& each) { return each.PlaceId == placeId; });
  if (!row) Log::Error("GetRvAd  Failed  subUserGroup={0} placeId= {1}", subUserGroup, placeId);
  return row;
}

const Ad::InterstitialAd* AdConfigHandle::GetInterstitialAd(int subUserGroup, std::string_view placeId) {
  return Pick(Module().InterstitialAdList, interstitialAds_, subUserGroup,
              [&](auto& row) { return row.PlaceId == placeId; });
}

std::vector<ResData> AdConfigHandle::GetBonus(std::string_view placeId, bool isUpdateIndex) {
  auto* place = GetRvAd(UserGroupManager::Instance().SubUserGroup(), placeId);
  return place ? GetBonus(place->Bonus, isUpdateIndex) : std::vector<ResData>();
}

std::vector<ResData> AdConfigHandle::GetBonus(int id, bool isUpdateIndex) {
  auto* bonus = Module().BonusList.Find(id);
  if (!bonus) return {};
  std::vector<ResData> rewards;
  // Ids and amounts are paired by position; the longer list's surplus is dropped.
  for (std::size_t i = 0; i < std::min(bonus->Rewardid.size(), bonus->Num.size()); ++i)
    rewards.push_back({bonus->Rewardid[i], bonus->Num[i]});
  const int format = bonus->RewardFormat, count = static_cast<int>(rewards.size());
  // Formats outside this range give all rewards together, those within it just one.
  if (format < Ad::Bonus::InTurn || format > Ad::Bonus::InTurnThenByWeight) return rewards;
  const auto turn = format == Ad::Bonus::ByWeight ? std::nullopt : NextTurn(*bonus, count, isUpdateIndex);
  // Weights decide for ByWeight, and for InTurnThenByWeight once the day's turns are used up.
  const int index = turn ? *turn : CommonUtils::RandomIndexByWeight(bonus->Weight);
  // Covers an empty reward list, where turn 0 is already out of range, and a weight list longer
  // than the rewards.
  if (index < 0 || index >= count) return {};
  return {rewards[static_cast<std::size_t>(index)]};
}

// --- Offers ---

template <class Row>
Rows<Row> AdConfigHandle::GroupOf(const Table<Row>& table, int Row::*column, int Ad::Common::*group) {
  // The settings column holds a group number: if it is 3, the rows whose own column is 3 are
  // returned.
  auto* common = GetCommon();
  return common ? Where(table, column, common->*group) : Rows<Row>();
}

const ConsumeExtend* AdConfigHandle::GetConsumeExtendID(int id) {
  // The settings row serves only as a condition here; the id alone finds the entry.
  return GetCommon() ? Offers().ConsumeExtendList.Find(id) : nullptr;
}

Rows<BalloonPack> AdConfigHandle::GetBallPack() {
  return GroupOf(Offers().BalloonPackList, &BalloonPack::Groupid, &Ad::Common::BalloonPack);
}

const BalloonPack* AdConfigHandle::GetBallPack(int id) { return Offers().BalloonPackList.Find(id); }

Rows<EnergyShop> AdConfigHandle::GetEnergyShops() {
  return GroupOf(Offers().EnergyShopList, &EnergyShop::RvGroup, &Ad::Common::DilayShop);
}

Rows<FlashSale> AdConfigHandle::GetFlashSales(int flashSaleGroup) {
  auto asked = Where(Offers().FlashSaleList, &FlashSale::GroupId, flashSaleGroup);
  // The asked group counts only if it isn't 0 and has rows; otherwise the group from the player's
  // settings is used.
  if (GetCommon() && flashSaleGroup != 0 && !asked.empty()) return asked;
  return GroupOf(Offers().FlashSaleList, &FlashSale::GroupId, &Ad::Common::FlashSale);
}

const PigSale* AdConfigHandle::GetPigSale() {
  // Pig sales share the FlashSale group number of the settings, and the first row of the group is
  // taken.
  const auto rows = GroupOf(Offers().PigSaleList, &PigSale::GroupId, &Ad::Common::FlashSale);
  return rows.empty() ? nullptr : rows.front();
}

Rows<IceBreakPack> AdConfigHandle::GetIceBreakPacks() {
  auto* common = GetCommon();
  if (!common || Offers().IceBreakPackList.empty()) return {};
  // A reference into the save: assigning to it below keeps the group for later calls, even if the
  // settings name another by then.
  auto& group = Home().iceBreakPackData.curConfigGroup;
  auto packs = [&] { return Where(Offers().IceBreakPackList, &IceBreakPack::RvGroup, group); };
  // The group is replaced only if none was chosen or the tables no longer have rows for it. The
  // lambda reads it by reference, so the call after this finds the new group's packs.
  if (group == 0 || packs().empty()) group = common->PackData;
  return packs();
}

const IceBreakPack* AdConfigHandle::GetIceBreakPackByShopID(int shopId) {
  // Searches the player's current group only, and may settle that group in the save on the way.
  for (auto* pack : GetIceBreakPacks())
    if (pack->ShopItem == shopId) return pack;
  return nullptr;
}

const RvShopPrice* AdConfigHandle::GetRvShopPrice() {
  auto* common = GetCommon();
  return common ? Offers().RvShopPriceList.Find(common->RvshopList) : nullptr;
}

Rows<RVshopList> AdConfigHandle::GetRvShopListByGroup(int group) {
  return GetCommon() ? Where(Offers().RVshopListList, &RVshopList::Group, group) : Rows<RVshopList>();
}

const RVshopList* AdConfigHandle::GetRvShopListByID(int shopId) {
  return GetCommon() ? Offers().RVshopListList.Find(shopId) : nullptr;
}

// Unlike the shop lookups above, these work without a settings row.
const RVshopResource* AdConfigHandle::GetRVshopResource(int id) { return Offers().RVshopResourceList.Find(id); }
const Table<RvShopPriceRules>& AdConfigHandle::GetRvShopPriceRules() { return Offers().RvShopPriceRulesList; }
const BuyResource* AdConfigHandle::GetBuyResource(int id) { return Offers().BuyResourceList.Find(id); }
const PigBank* AdConfigHandle::GetPigBank(int id) { return Offers().PigBankList.Find(id); }
const Table<DailyBonusChest>& AdConfigHandle::GetDailyBonusChest() { return Offers().DailyBonusChestList; }

const DailyBonus* AdConfigHandle::GetDailyBonus(int day) {
  constexpr int kWeek = 7;
  auto& table = Offers().DailyBonusList;
  // After seven claimed days, day 3 looks up entry 10, provided that the table has more than seven
  // rows; a shorter table repeats its first week.
  const bool isLaterWeek = Home().dailyBonus.totalClaimDailyBonusDay >= kWeek && table.size() > kWeek;
  return table.Find(isLaterWeek ? day + kWeek : day);
}
