/*
 * Takes a purchase from the tap to the goods, and also completes payments whose receipts turn up
 * when nobody waits for them. Purchase() and OnPaymentPending() both pass GetIPAReward() to
 * IAPManager as the deliverer; the first ends in OnPurchased(), with notices, the second directly
 * in Announce(). GetIPAReward() finds the shop row and the recorded sale, lets the taker
 * registered for that kind of product pay, and counts the payment only after that. Both ways share
 * nowItemPos_, the place of the tap, and askAgain_, which holds back transactions whose taker
 * could not deliver. Takers have to be registered in StoreHooks before their products can be sold.
 */
#include "store/payments/StoreModel.h"

#include "ads/Interruption.h"
#include "app/UserData.h"
#include "config/ad/AdConfigHandle.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/rewards/CommonRewardManager.h"
#include "engine/draw/Screen.h"
#include "engine/io/Preferences.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/text/StringExtension.h"
#include "framework/text/StringUtils.h"
#include "net/AccountManager.h"
#include "net/BIManager.h"
#include "orders/BaseOrderManager.h"
#include "sdk/SDKEvents.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"
#include "store/PayLevelModel.h"
#include "ui/popups/UIPopupNoticeController.h"
#include "ui/popups/WaitingManager.h"

namespace {

using Reason = PurchaseFailureReason;

constexpr auto kNoAds = static_cast<ShopProductType>(99);
constexpr double kTablesInterval = 10;  // seconds until a taker that lacked its tables is asked again
// No clock reaches it, so a transaction marked with it is not tried again in this session.
constexpr double kNever = std::numeric_limits<double>::infinity();

// Of CommonMonetizationIAPEvent.
enum { kClick = 1, kSuccess = 2, kNotSuccess = 3 };
enum { kNoReason = 0, kCancelled = 1, kOtherReason = 2 };

StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }

// In its shortest form: "4.99", "10".
std::string DollarsOf(const Global::Shop& row) { return Format("{0:0.##}", {row.Price}); }

void Tell(std::string_view key) { CommonUtils::OpenCommonConfirmWindow({.DescString = Format("&key.{0}", {key})}); }

std::string_view NoticeOf(Reason reason) {
  switch (reason) {
    case Reason::PurchasingUnavailable:
    case Reason::ProductUnavailable: return "UI_cannot_connect_to_google_play";
    case Reason::UserCancelled: return "UI_purchase_failed_desc_05";
    case Reason::ExistingPurchasePending:
    case Reason::DuplicateTransaction: return "UI_purchase_under_way";
    default: return "UI_purchase_failed";
  }
}

// A value other than 0 and 1 counts as a subscription.
EProductType KindOf(const Global::Shop& row) {
  switch (row.PurchaseType) {
    case 0: return EProductType::CONSUMABLE;
    case 1: return EProductType::NONCONSUMABLE;
    default: return EProductType::SUBSCRIPTION;
  }
}

// The row that was bought, or else the first that sells the product.
const Global::Shop* RowOf(const UnfulfilledPayment& payment) {
  auto& tables = GlobalConfigManager::Instance();
  // UserData is the row's id as OrderOf() wrote it, such as "301". Empty or unreadable text
  // becomes 0, and if no row is found the product id decides, as for a receipt that has no record.
  auto* row = tables.GetTableShopByID(StringUtils::ReadWhole<int>(payment.UserData).value_or(0));
  return row ? row : tables.GetTableShopByPruchaseId(payment.ProductId);
}

// As ResData::ParseList reads it.
std::string Written(const std::vector<ResData>& goods) {
  std::string list;
  // The separator goes before each entry but the first: 50 of 101 and 10 of 102 give
  // "101,50;102,10", and no goods give an empty text.
  for (auto& good : goods) list += Format("{0}{1},{2}", {list.empty() ? "" : ";", good.id, good.count});
  return list;
}

// Copies into the record what a delivery in a later session will need, since the tables may have
// changed by then. The place of the tap is left out, as it means nothing after a restart.
UnfulfilledPayment OrderOf(const Global::Shop& row, const Origin& origin) {
  return {.ProductId = row.Product_id,
          .UserData = std::to_string(row.Id),
          .Source = origin.source,
          .ActivityId = origin.activityId,
          .PackId = origin.packId,
          .Goods = Written(origin.pack.goods),
          .Gifts = Written(origin.pack.gifts)};
}

Origin OriginOf(const UnfulfilledPayment& payment) {
  // A list that can't be parsed becomes an empty one, so a damaged record does not stop the
  // delivery here.
  const auto read = [](const std::string& list) { return ResData::ParseList(list).value_or(std::vector<ResData>()); };
  return {.source = payment.Source,
          .activityId = payment.ActivityId,
          .packId = payment.PackId,
          .pack = {.goods = read(payment.Goods), .gifts = read(payment.Gifts)}};
}

// By the taker of its kind. Of a product that an update has taken out of the shop, it is known what was sold.
Delivery HandOver(const Global::Shop* row, Origin sale) {
  // Without a row there is no kind and so no taker. Goods and gifts are handed over together as
  // one bundle. If the record names neither, Pending keeps the payment open, so that it is not
  // used up for nothing.
  if (!row) {
    Log::Warning("shop Config not found in OnPurchased");
    auto goods = std::move(sale.pack.goods);
    std::ranges::copy(sale.pack.gifts, std::back_inserter(goods));
    if (goods.empty()) return Delivery::Pending;
    StoreModel::HandOverBundle(std::move(goods));
    return Delivery::Done;
  }
  auto& hooks = StoreHooks::Instance();
  if (!hooks.deliveries.contains(row->ProductType)) return Delivery::Pending;
  // For a receipt without a record the pack is still empty and gets its goods here. What was
  // recorded at the sale must stay as it was.
  if (!hooks.NameGoods(*row, sale.pack)) {
    Log::Error("nobody knows what product {0} brings", row->Id);
    return Delivery::Pending;
  }
  const Callback<Delivery(const Purchase&)>& taker = hooks.deliveries[row->ProductType];  // a hook would hide its error
  // An exception has to get through to GetIPAReward(), which decides whether the goods were
  // already paid.
  return taker({*row, std::move(sale)});
}

// Asked for receipts that come by themselves. A player who has tapped is waiting for the goods, so
// Purchase() does not ask.
bool IsQuietMoment() { return AccountManager::Instance().HasLogin() && MayInterruptPlayer(); }

// Kinds without a label are not reported. Diamonds go without an amount, and the two gift bag
// kinds also carry the highest task id reached.
void ReportToStoreFunnel(const Purchase& paid) {
  using enum ShopProductType;
  static const std::map<ShopProductType, std::string> kLabels{
      {Diamond, "diamond"},           {Bundle, "bundle"},
      {PigBank, "PigBank"},           {RvShop, "rvshop"},
      {BuyResources, "buyResources"}, {GiftBagSendOne, "GiftGagSendOne"},
      {GiftBagLink, "GiftBagLink"}};
  const auto type = paid.row.ProductType;
  if (!kLabels.contains(type)) return;
  GameBIManager::Extras extras{{"type", "iap"}};
  if (type != Diamond) extras["amount"] = DollarsOf(paid.row);
  const bool isOfChain = type == GiftBagSendOne || type == GiftBagLink;
  const auto order = isOfChain ? std::to_string(BaseOrderManager::Instance().GetCurMaxTaskID()) : "";
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventStoreBuySuccess, paid.origin.source, order,
                                          kLabels.at(type), extras);
}

}  // namespace

void StoreModel::InitImmediately() {
  EventBus::Register<UnfulfilledPaymentPending>({this, &StoreModel::OnPaymentPending});
}

// Several rows may sell the same product, but the store gets each product id once, with the type,
// name and price of the first such row. Rows without a product id are left out.
void StoreModel::InitIAP() {
  Billing::Catalogue catalogue;
  for (auto& row : GlobalConfigManager::Instance().ShopList) {
    const bool isListed = std::ranges::count(catalogue, row.Product_id, &Billing::Ware::id) > 0;
    if (isListed || StringExtension::IsEmptyString(row.Product_id)) continue;
    catalogue.push_back({.id = row.Product_id, .type = KindOf(row), .name = row.Name, .dollars = row.Price});
  }
  Instance();  // hears of the receipts that follow
  IAPManager::Instance().Init(std::move(catalogue));
}

// Returns whether a purchase is under way afterwards. Everything that could prevent the delivery
// is checked before the store is asked, and the player gets a notice for each refusal except the
// one for a purchase that is already running.
bool StoreModel::Purchase(int shopId, Origin origin) {
  if (IsPaying()) return false;
  auto& payments = IAPManager::Instance();
  if (payments.GetAllProductInfo().empty()) {
    Tell(NoticeOf(Reason::PurchasingUnavailable));
    return false;
  }
  auto* row = GlobalConfigManager::Instance().GetTableShopByID(shopId);
  const auto& hooks = StoreHooks::Instance();
  // The order matters: the row must exist before its kind is looked up. NameGoods() fills
  // origin.pack, which OrderOf() then writes into the record, so what is sold is settled here.
  if (!row || !hooks.deliveries.contains(row->ProductType) || !hooks.NameGoods(*row, origin.pack)) {
    Log::Error("nobody would deliver product {0}", shopId);
    Tell(NoticeOf(Reason::Unknown));
    return false;
  }

  // Opened before the store is asked, because OnPurchased() closes it and may run before
  // PurchaseProduct() returns.
  WaitingManager::Instance().OpenWindow(IAPManager::kPatience, 0);
  if (!payments.IsProductAlreadyOwned(row->Product_id)) Report(kClick, kNoReason, {std::to_string(shopId)});
  nowItemPos_ = origin.from;
  payments.PurchaseProduct(OrderOf(*row, origin),
                           {.deliver = {this, &StoreModel::GetIPAReward}, .onEnd = {this, &StoreModel::OnPurchased}});
  // Asked anew, as the purchase may have ended during the call above.
  return IsPaying();
}

// The store's own text, in the buyer's currency, comes first. Until the store knows the product
// the row's dollars stand in, such as "$4.99" or "$10"; an unknown row gives an empty text.
std::string StoreModel::GetPrice(int shopId) {
  auto* row = GlobalConfigManager::Instance().GetTableShopByID(shopId);
  if (!row) return {};
  auto* product = IAPManager::Instance().GetProduct(row->Product_id);
  return product ? product->localizedPriceString : "$" + DollarsOf(*row);
}

void StoreModel::RestorePurchase() {
  if (!IAPManager::Instance().IsInitialized()) return;
  IAPManager::Instance().RestorePurchases([](std::vector<std::string> productIds) {
    if (productIds.empty()) return Tell("UI_store_common_restore_purchase_notice1");
    // A product without a row is logged and skipped, so the others are still restored. Nothing is
    // counted as a sale here.
    for (auto& id : productIds) {
      auto* row = GlobalConfigManager::Instance().GetTableShopByPruchaseId(id);
      if (!row)
        Log::Warning("the restored product {0} has no row", id);
      else if (row->ProductType == kNoAds || row->ProductType == ShopProductType::GiftBagLink)
        Home().shopData.gotNoAds = true;
    }
    // Sent without a row id, since no single row was bought.
    EventDispatcher::DispatchEvent(EventEnum::OnIAPItemPaid);
    Tell("UI_store_common_restore_purchase_notice");
  });
}

std::vector<ResData> StoreModel::GoodsOfBundle(int shopId) {
  auto* bundle = GlobalConfigManager::Instance().GetTableBundleByShopID(shopId);
  if (!bundle) return {};
  return CommonUtils::FormatReward(bundle->BundleItemList, bundle->BundleItemCountList);
}

void StoreModel::HandOverBundle(std::vector<ResData> goods) {
  // Has to come first: the next line moves the goods away.
  GameBIManager::Instance().SendMergeEvent(goods, MergeEventType::MergeItemChangeIapBundle);
  CommonRewardManager::Instance().PopCommonReward(std::move(goods), ItemChangeReason::Iap);
}

void StoreModel::OnPaymentPending(const UnfulfilledPaymentPending& waiting) {
  auto& payment = *waiting.data;
  // A payment that is turned away stays open and is offered again. A transaction seen for the
  // first time gets a zero in askAgain_, which lies in the past and holds nothing up.
  if (IsPaying() || !IsQuietMoment() || Clock::RealTime() < askAgain_[payment.TransactionId]) return;
  // Nobody tapped, and the place of an earlier purchase must not be used. The diamonds then fly
  // from the middle of the screen.
  nowItemPos_.reset();
  IAPManager::Instance().CompleteUnfulfilledPayment(
      payment.ProductId, {.deliver = {this, &StoreModel::GetIPAReward}, .onEnd = {this, &StoreModel::Announce}});
}

// The taker comes first: while it has to wait, nothing else is counted.
Delivery StoreModel::GetIPAReward(const UnfulfilledPayment& payment) {
  // While the player has yet to choose between two saves, the goods could go into the one that is
  // dropped. Returning before askAgain_ is touched means that no waiting time is lost once he has
  // chosen.
  if (!IsSaveSettled()) return Delivery::Pending;
  auto& askAgain = askAgain_[payment.TransactionId];
  if (askAgain == kNever) return Delivery::Pending;
  // Set before the taker runs, so it holds however the taker ends: asked at second 100, it is
  // asked again by itself from second 110. A tap does not wait for this, as only
  // OnPaymentPending() compares the time.
  askAgain = Clock::RealTime() + kTablesInterval;
  auto* row = RowOf(payment);
  auto sale = OriginOf(payment);
  sale.from = nowItemPos_;
  // Shows after an exception whether the taker had already paid.
  const int grantsBefore = UserData::Instance().Grants();
  try {
    if (HandOver(row, std::move(sale)) == Delivery::Pending) return Delivery::Pending;
  } catch (...) {
    LogError("delivery", std::current_exception());
    // A taker pays in one step. If that step lies behind it, asking again would pay twice.
    if (UserData::Instance().Grants() == grantsBefore) {
      // Nothing was paid, so the payment stays open, but this taker is not asked again before the
      // next start, by a tap or otherwise. If something was paid, the code goes on below as after
      // a normal delivery.
      askAgain = kNever;
      return Delivery::Pending;
    }
  }
  // A product that has left the shop has no price to count, but its delivery is still complete.
  if (row) {
    PayLevelModel::Instance().OnPaySuccess(*row);
    Home().payMaxAmount = std::max(Home().payMaxAmount(), row->Price);
  }
  Preferences::SetInt("RFMWeight", Preferences::GetInt("RFMWeight") + 2);
  // The waiting time set above has served its purpose once the goods are delivered.
  askAgain_.erase(payment.TransactionId);
  return Delivery::Done;
}

// The end of a purchase that the player has waited for. The waiting window goes first, then a
// notice explains why there are no goods; a delivery needs none.
void StoreModel::OnPurchased(const UnfulfilledPayment& payment, PurchaseResult result) {
  WaitingManager::Instance().CloseWindow();
  if (result.outcome == PurchaseResult::Postponed) Tell("UI_purchase_will_follow");
  if (result.outcome == PurchaseResult::Deferred) Tell("UI_purchase_deferred");
  if (result.outcome == PurchaseResult::Failed) Tell(NoticeOf(result.reason));
  Announce(payment, result);
}

// Postponed and deferred payments pass without an event or a report, since they are neither failed
// nor finished. If they are delivered later, that is announced then.
void StoreModel::Announce(const UnfulfilledPayment& payment, PurchaseResult result) {
  auto* row = RowOf(payment);
  if (!row) return;
  const ::Purchase purchase{*row, OriginOf(payment)};
  const auto shopId = std::to_string(row->Id);
  // Report() takes these from analytics_, so they must be set before it is called.
  analytics_.productId = payment.ProductId;
  analytics_.data3 = std::to_string(AdConfigHandle::Instance().GetCommonID());

  if (result.outcome == PurchaseResult::Failed) {
    Report(kNotSuccess, result.reason == Reason::UserCancelled ? kCancelled : kOtherReason, {shopId});
    StoreHooks::Instance().onFailed(purchase);
  } else if (result.outcome == PurchaseResult::Delivered) {
    EventDispatcher::DispatchEvent(EventEnum::OnIAPItemPaid, {row->Id});
    GameBIManager::Instance().SendGameEvent(GameEventType::GameEventIapShopId, shopId, DollarsOf(*row));
    ReportToStoreFunnel(purchase);
    // Read after the delivery, so the number includes this purchase: the first one is reported as
    // 1.
    const auto purchases = StorageManager::Instance().GetStorage<StorageCommon>().revenueCount();
    Report(kSuccess, kNoReason, {shopId, std::to_string(purchases)});
    GameBIManager::Instance().SendPurchaseCompleteThirdBI(row->Price);
  }
}

void StoreModel::Report(int type, int reason, std::vector<std::string> more) const {
  // The three common values go in front: a success in row 301 as the fourth purchase sends data1,
  // data2, data3, "301", "4".
  more.insert(more.begin(), {analytics_.data1, analytics_.data2, analytics_.data3});
  BIManager::Instance().SendCommonMonetizationIAPEvent(type, "CommonMonetizationEventPlacementNone", reason,
                                                       analytics_.productId, "", more);
}

void RegisterPlainProducts() {
  auto& goods = StoreHooks::Instance().goods;
  // Both callers in this file have found the row before they ask for its goods, so the lookup is
  // not checked here.
  goods[ShopProductType::Diamond] = [](int shopId) {
    return std::vector<ResData>{
        {ResourceId::Diamond, GlobalConfigManager::Instance().GetTableShopByID(shopId)->Amount}};
  };
  goods[ShopProductType::Bundle] = &StoreModel::GoodsOfBundle;

  auto& takers = StoreHooks::Instance().deliveries;
  takers[ShopProductType::Diamond] = [](const Purchase& paid) {
    // Throws if the pack is empty. That happens before anything is paid, so GetIPAReward() leaves
    // the payment open.
    const int count = paid.origin.pack.goods.at(0).count;
    // Pays what was recorded at the sale, not what the row says now, and does so before the
    // flight, which is only for show.
    UserData::Instance().AddRes(ResourceId::Diamond, count, ItemChangeReason::Iap, false);
    const auto from = paid.origin.from.value_or(Screen::ToWorld(Screen::Size() / 2));
    Guarded("diamonds", [&] { FlyGameObjectManager::Instance().FlyCurrency(ResourceId::Diamond, count, from); });
    return Delivery::Done;
  };
  takers[ShopProductType::Bundle] = [](const Purchase& paid) {
    StoreModel::HandOverBundle(paid.origin.pack.goods);
    return Delivery::Done;
  };
  takers[kNoAds] = [] {
    // There is nothing to add up here, so setting the flag a second time changes nothing.
    Home().shopData.gotNoAds = true;
    return Delivery::Done;
  };
}
