/*
 * Moves the player along a chain of packs and pays out each step. A free pack is granted on the
 * spot; for a paid one PackOf lists the goods, and PurchaseSuccess moves the chain. Group and
 * position lie in the save under the run's storage key, and steps taken in play call KeepGifts
 * afterwards, which works out anew which free packs are owed. When a run has ended, EndedRuns
 * reports these and MarkPaid strikes them off. The two models at the end differ in their tables,
 * save fields and names.
 */
#include "activity/gifts/GiftChainModel.h"

#include "activity/ActivityManager.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/DebugRows.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "store/PayLevelModel.h"
#include "ui/UINameConst.h"

namespace {

StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }

// Keeps the order of the packs and doesn't merge: an item that two packs contain appears twice.
std::vector<ResData> GoodsIn(const GiftChain::Packs& packs) {
  std::vector<ResData> goods;
  for (auto* pack : packs) std::ranges::copy(pack->Goods(), std::back_inserter(goods));
  return goods;
}

ActivityInfo LinkRow() {
  return {.guid = "OPS_EVENT_TYPE_GIFT_BAG_LINK",
          .unlock = FuncUnlockType::GiftBagLink,
          .tables = &GiftBagLinkConfigManager::Instance(),
          .mainWindow = UINameConst::UIPopupGiftBagLink,
          .entries = {{.key = "Dc_HomeGiftBagLink",
                       .place = EntryPlace::HomeRight,
                       .path = "Activity/GiftBagLink/DynamicHome_GiftBagLink"}},
          .popups = {{.step = "UIGiftBagLinkController.CanShowUI",
                      .path = UINameConst::UIPopupGiftBagLink,
                      .onceADay = "GiftBagLink"}},
          .owed = {.step = "GiftBagLinkModel.CanShowUnCollectRewardsUI",
                   .reason = ItemChangeReason::GiftBagLinkGet,
                   .itemEvent = MergeEventType::MergeChangeReasonGiftBagLinkGet},
          .owns = {.products = {ShopProductType::GiftBagLink}},
          .debug = {.category = "礼包链",
                    .reset = {.name = "ResetGiftLink", .label = "重置礼包链"},
                    .show = {.name = "ShowGiftLink", .label = "显示礼包链"}}};
}

ActivityInfo SendOneRow() {
  return {.guid = "OPS_EVENT_TYPE_GIFT_BAG_SEND_ONE",
          .unlock = FuncUnlockType::GiftBagSendOne,
          .tables = &GiftBagSendOneConfigManager::Instance(),
          .mainWindow = UINameConst::UIPopupGiftBagSendOne,
          .entries = {{.key = "Dc_HomeGiftBagSendOne",
                       .place = EntryPlace::HomeRight,
                       .path = "Activity/GiftBagSendOne/DynamicHome_GiftBagSendOne"}},
          .popups = {{.step = "UIPopupGiftBagSendOneController.CanShowUI",
                      .path = UINameConst::UIPopupGiftBagSendOne,
                      .onceADay = "UIPopupGiftBagSendOne"}},
          .owed = {.step = "GiftBagSendOneModel.CanShowUnCollectRewardsUI",
                   .reason = ItemChangeReason::GiftBagSendOneGet,
                   .itemEvent = MergeEventType::MergeChangeReasonGiftBagSendOneGet},
          .owns = {.products = {ShopProductType::GiftBagSendOne}},
          .debug = {.category = "买一赠一礼包",
                    .reset = {.name = "ResetGiftBagSendOne", .label = "重置礼包链"},
                    .end = {.name = "GiftBagSendOneSetEnd", .label = "倒计时10秒"},
                    .show = {.name = "ShowGiftBagSendOne", .label = "显示礼包链"}}};
}

}  // namespace

void GiftChainModel::SetCurIndex(int index) {
  kind_.indices.Set(StorageKey(), index);
  // Comes after Set, since it reads the position back from the save, and before onChanged, so that
  // listeners find position and gifts in step.
  KeepGifts();
  onChanged();
}

bool GiftChainModel::IsOver() const {
  auto* pack = PackAt(GetCurIndex());
  // With the time up, a free pack at the current position keeps the chain open, while a paid one
  // ends it. Behind the last pack, or without a group, there is no pack and the chain is over
  // whatever the time.
  return !pack || (GetPhase() == Phase::Over && !pack->IsFree());
}

void GiftChainModel::GetReward(int index) {
  auto* pack = PackAt(index);
  if (!pack || index < GetCurIndex() || IsOver()) return;
  // For a paid pack the position isn't moved here but in PurchaseSuccess. The next line leaves for
  // it, and also for a pack that is neither free nor paid.
  if (pack->IsPaid()) Buy(pack->ConsumeAmount, {.packId = pack->Id});
  if (!pack->IsFree()) return;
  // The step is saved before anything is granted, so a second call with the same index finds the
  // position passed and gives nothing.
  kind_.indices.AddTo(StorageKey(), 1);
  KeepGifts();
  Grant(pack->Id, pack->Goods(), {});
}

std::optional<PackGoods> GiftChainModel::PackOf(int shopId, const Origin& origin) const {
  const auto isSold = [=](const GiftBag::Resource& pack) { return pack.IsSoldAs(shopId); };
  auto* sold = PaidRow(kind_.tables.Resources, origin.packId, isSold);
  // When no row sells this product, the answer is a pack without goods, not an empty optional.
  if (!sold) return PackGoods();
  PackGoods pack{.goods = sold->Goods()};
  const auto key = KeyOf(origin);
  if (auto* chain = kind_.tables.ChainOf(kind_.groups.Get(key))) {
    const int position = kind_.indices.Get(key);
    const auto ahead = chain->From(position);
    const auto found = std::ranges::find(ahead, sold);
    // The gifts begin right behind the sold pack. If the chain stands at 2 and the pack is found
    // one further on, at 3, they are the free packs from 2 + 1 + 1 = 4 on. A pack that is no
    // longer ahead gets no gifts.
    if (found != ahead.end())
      pack.gifts = GoodsIn(chain->FreeFrom(position + static_cast<int>(found - ahead.begin()) + 1));
  }
  return pack;
}

// A payment moves the chain of the run that sold it to behind its pack. Where an older save has set the chain back, the
// free packs before that one come along. A pack that is passed, or has another to pay before it, comes alone.
Delivery GiftChainModel::PurchaseSuccess(const Purchase& paid) {
  const auto& sale = paid.origin;
  const auto key = KeyOf(sale);
  const bool isLate = key != StorageKey() || GetPhase() == Phase::Over;  // nobody can come for the gifts any more
  auto goods = sale.pack.goods;
  if (isLate) std::ranges::copy(sale.pack.gifts, std::back_inserter(goods));

  auto* chain = kind_.tables.ChainOf(kind_.groups.Get(key));
  int position = kind_.indices.Get(key);
  // Say the saved position is 2, with a free pack there and the bought one at 3. Then `before`
  // holds one pack, the position becomes 3 and `next` matches, so the free pack's goods come along
  // and the chain ends up at 4. For a late payment `before` stays empty, and only a pack exactly
  // at the saved position counts as next.
  const auto before = chain && !isLate ? chain->FreeFrom(position) : GiftChain::Packs();
  position += static_cast<int>(before.size());
  auto* next = chain ? chain->At(position) : nullptr;
  // A packId of 0 means that the sale names no pack; then the product alone decides.
  const bool isNext = next && next->IsSoldAs(paid.row.Id) && (sale.packId == 0 || sale.packId == next->Id);
  if (isNext) {
    std::ranges::copy(GoodsIn(before), std::back_inserter(goods));
    ++position;
    // The gifts of a late payment were added to the goods above, so the chain has to step over
    // them as well. With the pack at 3 and two free ones behind it, the position becomes 4 + 2 =
    // 6.
    if (isLate) position += static_cast<int>(chain->FreeFrom(position).size());
    kind_.indices.Set(key, position);
    KeepGifts();
  }
  Grant(isNext ? next->Id : sale.packId, std::move(goods), [] { StoreHooks::Instance().onPurchaseShown(); });
  return Delivery::Done;
}

EntryState GiftChainModel::Entry(const ActivityInfo::Entry&) const {
  auto* pack = PackAt(GetCurIndex());
  return {.hasRedPoint = pack && pack->IsFree()};
}

void GiftChainModel::AddDebugRows() {
  ActivityEntityBase::AddDebugRows();
  const DebugRows::Category page{std::string(Info().debug.category)};
  // Before the activity has its data from the server, both rows show -1 and a new index is
  // ignored.
  const auto setIndex = [this](int index) {
    if (IsInitFromServer()) SetCurIndex(index);
  };
  page.Value<int>(
      Format("{0}CurIndex", {kind_.debugName}), "设置下标", [this] { return IsInitFromServer() ? GetCurIndex() : -1; },
      setIndex);
  page.Value<int>(Format("{0}CurGroup", {kind_.debugName}), "当前分组",
                  [this] { return IsInitFromServer() ? GetCurActiveId() : -1; });
}

// Without a group, or once the chain has been taken to its end, there is no pack at the index and
// the event isn't ready.
bool GiftChainModel::IsReady() const { return StoreHooks::Instance().TakesMoney() && PackAt(GetCurIndex()); }

// A pay level without a group is asked again.
void GiftChainModel::KeepRecord(bool mayBegin) {
  // A group once saved stays, so a change of pay level can't put the player on another chain in
  // the middle of a run.
  if (!mayBegin || GetCurActiveId() >= 1) return;
  if (auto* level = PayLevelModel::Instance().GetCurPayLevelConfig())
    kind_.groups.Set(StorageKey(), level->*kind_.groupOfPayLevel);
}

void GiftChainModel::ReleaseAllRecords() {
  kind_.groups.Clear();
  kind_.indices.Clear();
  gifts_.Clear();
}

// --- The gifts ---

// Counting them anew is right whatever has moved the chain.
void GiftChainModel::KeepGifts() {
  // Goes back over the free packs before the current position to see whether a paid one stands in
  // front of them. With paid, free, free, free at 0 to 3 and the position at 2, `last` goes from 1
  // to 0, which is paid, so the packs at 2 and 3 are owed. Where a chain starts with free packs,
  // `last` reaches -1, which has no pack, and nothing is owed.
  int last = GetCurIndex() - 1;
  while (PackAt(last) && PackAt(last)->IsFree()) --last;
  const bool isBought = PackAt(last) && PackAt(last)->IsPaid();
  const auto gifts = isBought ? Chain()->FreeFrom(GetCurIndex()) : GiftChain::Packs();
  // The number of packs is kept beside the goods, because MarkPaid needs it to move the position
  // without a chain.
  gifts_.Keep(ActivityId(), GoodsIn(gifts), static_cast<int>(gifts.size()));
}

void GiftChainModel::OnPhase(Phase before, Phase now) {
  if (before == Phase::Running && now == Phase::Over) QueueEnd();
}

// A run that the server no longer lists is over too.
std::vector<GiftChainModel::EndedRun> GiftChainModel::EndedRuns() const {
  std::vector<EndedRun> ended;
  for (auto& run : gifts_.Runs()) {
    // Another run counts as ended only when there is a list from the server; without one, its
    // absence proves nothing.
    const bool isOver = run == ActivityId() ? GetPhase() == Phase::Over : ActivityManager::Instance().HasList();
    if (isOver) ended.push_back({.activityId = run, .owed = gifts_.Of(run)});
  }
  return ended;
}

// The run's tables may be gone by now.
void GiftChainModel::MarkPaid(const std::string& activityId) {
  // Has to come before the next line, which replaces the entry that the number of packs is read
  // from.
  kind_.indices.AddTo(StorageKeyOf(activityId), gifts_.PacksOf(activityId));
  gifts_.Keep(activityId, {});
}

// onChanged comes again when the rewards have flown, since the cards move only then.
void GiftChainModel::Grant(int packId, std::vector<ResData> goods, Callback<void()> shown) {
  ItemChangeReasonArgs reason(Info().owed.reason);
  reason.data1 = std::to_string(packId);
  // The event needs the goods, so it is sent before they are moved into the reward popup.
  GameBIManager::Instance().SendMergeEvent(goods, Info().owed.itemEvent);
  const auto closed = [this, shown] {
    onChanged();
    shown();
  };
  CommonRewardManager::Instance().PopCommonReward(std::move(goods), reason, {this, closed});
  onChanged();
}

// The base keeps references to the tables and to the dictionaries of the save, not copies, so what
// it sets lands in the save itself.
GiftBagLinkModel::GiftBagLinkModel()
    : GiftChainModel(LinkRow(), {.tables = GiftBagLinkConfigManager::Instance(),
                                 .groups = Home().giftBagLink.giftBagLinkIds,
                                 .indices = Home().giftBagLink.giftBagLinkiIndexs,
                                 .groupOfPayLevel = &Global::PayLevelConfig::GiftBagLinkGroupId,
                                 .debugName = "GiftBagLink"}) {}

GiftBagSendOneModel::GiftBagSendOneModel()
    : GiftChainModel(SendOneRow(), {.tables = GiftBagSendOneConfigManager::Instance(),
                                    .groups = Home().giftBagSendOne.giftBagSendOneIds,
                                    .indices = Home().giftBagSendOne.giftBagSendOneiIndexs,
                                    .groupOfPayLevel = &Global::PayLevelConfig::GiftBagSendOneGroupId,
                                    .debugName = "GiftBagSendOne"}) {}
