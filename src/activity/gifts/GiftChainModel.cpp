#include "activity/gifts/GiftChainModel.h"

#include "economy/rewards/CommonRewardManager.h"
#include "framework/DebugRows.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "store/PayLevelModel.h"
#include "ui/UINameConst.h"

namespace {

StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }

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
          .owns = {.products = {ShopProductType::GiftBagSendOne}},
          .debug = {.category = "买一赠一礼包",
                    .reset = {.name = "ResetGiftBagSendOne", .label = "重置礼包链"},
                    .end = {.name = "GiftBagSendOneSetEnd", .label = "倒计时10秒"},
                    .show = {.name = "ShowGiftBagSendOne", .label = "显示礼包链"}}};
}

}  // namespace

void GiftChainModel::SetCurIndex(int index) {
  kind_.indices.Set(StorageKey(), index);
  onChanged();
}

bool GiftChainModel::IsOver() const {
  auto* pack = PackAt(GetCurIndex());
  return !pack || (GetPhase() == Phase::Over && !pack->IsFree());
}

void GiftChainModel::GetReward(int index) {
  auto* pack = PackAt(index);
  if (!pack || index < GetCurIndex() || IsOver()) return;
  if (pack->IsPaid()) Buy(pack->ConsumeAmount, {.packId = pack->Id});
  if (!pack->IsFree()) return;
  kind_.indices.AddTo(StorageKey(), 1);
  Grant({pack});
}

// A payment moves the chain of the run that sold it. One for a pack that is no longer ahead brings its goods alone.
Delivery GiftChainModel::PurchaseSuccess(const Purchase& paid) {
  const auto isSold = [&](const GiftBag::Resource& pack) { return pack.IsSoldAs(paid.row.Id); };
  auto* bought = PaidRow(kind_.tables.Resources, paid.origin.packId, isSold);
  if (!bought) return Delivery::Pending;

  const auto key = paid.origin.activityId.empty() ? StorageKey() : StorageKeyOf(paid.origin.activityId);
  auto* chain = kind_.tables.ChainOf(kind_.groups.Get(key));
  const auto ahead = chain ? chain->From(kind_.indices.Get(key)) : std::vector<const GiftBag::Resource*>();
  const auto first = std::ranges::find_if(ahead, [&](auto* pack) { return isSold(*pack); });
  if (first == ahead.end()) {
    Grant({bought});
    return Delivery::Done;
  }

  // After the end nobody can come for the free packs that were paid for with this one.
  const bool isLate = key != StorageKey() || GetPhase() == Phase::Over;
  const auto last =
      isLate ? std::find_if(first + 1, ahead.end(), [](auto* pack) { return !pack->IsFree(); }) : first + 1;
  kind_.indices.AddTo(key, static_cast<int>(last - first));
  Grant({first, last});
  return Delivery::Done;
}

void GiftChainModel::AddDebugRows() {
  ActivityEntityBase::AddDebugRows();
  const DebugRows::Category page{std::string(Info().debug.category)};
  const auto setIndex = [this](int index) {
    if (IsInitFromServer()) SetCurIndex(index);
  };
  page.Value<int>(
      Format("{0}CurIndex", {kind_.debugName}), "设置下标", [this] { return IsInitFromServer() ? GetCurIndex() : -1; },
      setIndex);
  page.Value<int>(Format("{0}CurGroup", {kind_.debugName}), "当前分组",
                  [this] { return IsInitFromServer() ? GetCurActiveId() : -1; });
}

bool GiftChainModel::IsReady() const { return StoreHooks::Instance().TakesMoney() && PackAt(GetCurIndex()); }

// A pay level without a group is asked again.
void GiftChainModel::KeepRecord(bool mayBegin) {
  if (!mayBegin || GetCurActiveId() >= 1) return;
  if (auto* level = PayLevelModel::Instance().GetCurPayLevelConfig())
    kind_.groups.Set(StorageKey(), level->*kind_.groupOfPayLevel);
}

void GiftChainModel::ReleaseAllRecords() {
  kind_.groups.Clear();
  kind_.indices.Clear();
}

// onChanged comes again when the rewards have flown, since the cards move only then.
void GiftChainModel::Grant(const std::vector<const GiftBag::Resource*>& packs) {
  std::vector<ResData> goods;
  for (auto* pack : packs) std::ranges::copy(pack->Goods(), std::back_inserter(goods));
  ItemChangeReasonArgs reason(kind_.reason);
  reason.data1 = std::to_string(packs.front()->Id);
  const auto shown = [this, isPaid = packs.front()->IsPaid()] {
    onChanged();
    if (isPaid) StoreHooks::Instance().onPurchaseShown();
  };
  GameBIManager::Instance().SendMergeEvent(goods, kind_.itemEvent);
  CommonRewardManager::Instance().PopCommonReward(std::move(goods), reason, {this, shown});
  onChanged();
}

GiftBagLinkModel::GiftBagLinkModel()
    : GiftChainModel(LinkRow(), {.tables = GiftBagLinkConfigManager::Instance(),
                                 .groups = Home().giftBagLink.giftBagLinkIds,
                                 .indices = Home().giftBagLink.giftBagLinkiIndexs,
                                 .groupOfPayLevel = &Global::PayLevelConfig::GiftBagLinkGroupId,
                                 .reason = ItemChangeReason::GiftBagLinkGet,
                                 .itemEvent = MergeEventType::MergeChangeReasonGiftBagLinkGet,
                                 .debugName = "GiftBagLink"}) {}

GiftBagSendOneModel::GiftBagSendOneModel()
    : GiftChainModel(SendOneRow(), {.tables = GiftBagSendOneConfigManager::Instance(),
                                    .groups = Home().giftBagSendOne.giftBagSendOneIds,
                                    .indices = Home().giftBagSendOne.giftBagSendOneiIndexs,
                                    .groupOfPayLevel = &Global::PayLevelConfig::GiftBagSendOneGroupId,
                                    .reason = ItemChangeReason::GiftBagSendOneGet,
                                    .itemEvent = MergeEventType::MergeChangeReasonGiftBagSendOneGet,
                                    .debugName = "GiftBagSendOne"}) {}
