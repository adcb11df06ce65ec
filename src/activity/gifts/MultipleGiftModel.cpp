/*
 * Keeps the offer of three parcels and pays out what was bought. The beginning of a run stores a
 * group in the saved record, and Offer and ParcelsOf turn that group into table rows. PackOf finds
 * the goods behind a shop id, and PurchaseSuccess hands over the goods that the purchase carries
 * and marks the record of the run that sold them. IsReady reads that mark, so one purchase of
 * either kind ends the offer for that run.
 */
#include "activity/gifts/MultipleGiftModel.h"

#include "activity/cards/CardBookActivityModel.h"
#include "app/UserData.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/DebugRows.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "store/PayLevelModel.h"
#include "ui/UINameConst.h"

namespace {

constexpr std::size_t kParcels = 3;

StorageThreeGift& Record() { return StorageManager::Instance().GetStorage<StorageHome>().multipleGift; }
auto& Levels() { return MultipleGiftConfigManager::Instance().ThreeGiftLevelConfigList; }
auto& Parcels() { return MultipleGiftConfigManager::Instance().ThreeGiftConfigList; }

// The debug category is also the name of the page that AddDebugRows adds to and that the tests
// look up.
ActivityInfo Row() {
  return {.guid = "OPS_EVENT_TYPE_MULTIPLE_GIFT",
          .unlock = FuncUnlockType::ThreeGift,
          .tables = &MultipleGiftConfigManager::Instance(),
          .mainWindow = UINameConst::UIPopupMultipleGift,
          .entries = {{.key = "Dc_HomeMultipleGift",
                       .place = EntryPlace::HomeRight,
                       .path = "Activity/MultipleGift/DynamicHome_MultipleGift"}},
          .popups = {{.step = "MultipleGiftModel.CanShowUI",
                      .path = UINameConst::UIPopupMultipleGift,
                      .onceADay = "multipleGift"}},
          .owns = {.products = {ShopProductType::MultipleGift}},
          .debug = {.category = "三合一礼包",
                    .reset = {.name = "ClearThreeGift", .label = "重置"},
                    .end = {.name = "ThreeGiftSetEnd", .label = "倒计时10秒"}}};
}

// One such good is enough. The test takes the whole range of ids, both ends included.
bool HoldsCards(const MultipleGiftModel::Parcel& parcel) {
  return std::ranges::any_of(
      parcel.Contain, [](int id) { return id >= ResourceId::CardPackageFreeLevel1 && id <= ResourceId::WildCard5; });
}

}  // namespace

MultipleGiftModel::MultipleGiftModel() : ActivityOf(Record(), Row()) {}

const MultipleGiftModel::Level* MultipleGiftModel::Offer() const {
  // Group 0 means the first level. Any other group without a row gives null, not a substitute, and
  // IsReady then keeps the offer closed.
  if (Levels().empty()) return nullptr;
  return Saved().groupId == 0 ? &Levels()[0] : Levels().Find(Saved().groupId);
}

std::vector<const MultipleGiftModel::Parcel*> MultipleGiftModel::ParcelsOf(const Level& level) {
  std::vector<const Parcel*> parcels;
  // Keeps the order of the list and its repeats: [1, 1, 1] gives the same row three times. [1, 1,
  // 9] without a parcel 9 finds two, and the result is emptied.
  for (int id : level.PackageList)
    if (auto* parcel = Parcels().Find(id)) parcels.push_back(parcel);
  if (parcels.size() != kParcels) parcels.clear();
  return parcels;
}

std::optional<PackGoods> MultipleGiftModel::PackOf(int shopId, const Origin& origin) const {
  const auto sells = [=](auto& row) { return row.ShopId == shopId; };
  PackGoods pack;
  // Levels are searched first, so a shop id found in both tables counts as all three. Goods of the
  // same kind stay separate entries, and an unknown id gives an empty pack.
  if (auto* all = PaidRow(Levels(), origin.packId, sells)) {
    for (auto* parcel : ParcelsOf(*all)) std::ranges::copy(parcel->Goods(), std::back_inserter(pack.goods));
  } else if (auto* one = PaidRow(Parcels(), origin.packId, sells)) {
    pack.goods = one->Goods();
  }
  return pack;
}

// A payment ends the offer of the run that sold it, and no later one.
Delivery MultipleGiftModel::PurchaseSuccess(const Purchase& paid) {
  auto goods = paid.origin.pack.goods;
  // The goods are paid even when no record of that run is left. The mark must be set before
  // onChanged, whose listeners would otherwise still find the offer open.
  if (auto* record = RecordOf(paid.origin.activityId)) record->isPurchase = true;
  auto& analytics = GameBIManager::Instance();
  analytics.SendGameEvent(GameEventType::GameEventOneorallDealsSuccess, std::to_string(paid.row.Id));
  // Has to come before the reward popup, which takes the goods over by move.
  analytics.SendMergeEvent(goods, MergeEventType::MergeItemChangeIapBundle);
  CommonRewardManager::Instance().PopCommonReward(std::move(goods), ItemChangeReason::Iap);
  onChanged();
  return Delivery::Done;
}

void MultipleGiftModel::AddDebugRows() {
  ActivityOf::AddDebugRows();
  const DebugRows::Category page{std::string(Info().debug.category)};
  page.Value<int>(
      "LevelThreeGift", "修改档位", [] { return Record().groupId(); }, [](int group) { Record().groupId = group; });
}

// Envelopes are sold only while there is an album for them.
bool MultipleGiftModel::IsReady() const {
  if (!StoreHooks::Instance().TakesMoney() || Saved().isPurchase) return false;
  if (!Offer() || ParcelsOf(*Offer()).empty()) return false;
  // Looks at every parcel in the table and not just at the three on offer.
  return !Parcels().First(HoldsCards) || CardBookActivityModel::Instance().IsOpened();
}

void MultipleGiftModel::OnPeriodBegun(StorageThreeGift& record) {
  // Stored once, so a change of pay level during the run doesn't swap the parcels. Without a pay
  // level the record keeps its group.
  if (auto* level = PayLevelModel::Instance().GetCurPayLevelConfig()) record.groupId = level->ThreeGiftGroupId;
}

bool MultipleGiftModel::OpenPopup(const Popup& popup) {
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventOneorallDealsPop);
  return ActivityOf::OpenPopup(popup);
}
