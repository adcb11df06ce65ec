// What BattlePassModel sells, and how a pass ends.
#include "activity/battlepass/BattlePassModel.h"
#include "app/CoolingTimeManager.h"
#include "app/UserData.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/save/StorageManager.h"
#include "ui/popups/UIPopupNoticeController.h"

namespace {

using Config = BattlePassModel::Config;

constexpr int kLeastLevelForEndBuy = 6;

bool HasEnded(const StorageBattlePass& pass) { return pass.manualEnd || Clock::ServerMs() >= pass.endTime; }

// A payment that comes late never takes away the bonus of an earlier one.
void RaiseBonus(StorageBattlePass& pass, int percent) { pass.scoreMultiple = std::max(pass.scoreMultiple(), percent); }

void GrantUpgrade(StorageBattlePass& pass, const Config& config) {
  pass.isUltimatePurchase = true;
  pass.buyType = static_cast<int>(BuyType::Ultimate);
  RaiseBonus(pass, config.UltimateScoreMultiple);
  pass.activityScore = BattlePassUtils::ScoreAfterSkip(pass, config.UltimateSkipStep);
}

// A product that the tables don't list brings what the golden tier does. A golden tier that comes after the ultimate
// one leaves its ticket.
std::vector<ResData> GrantTier(StorageBattlePass& pass, const Config& config, int shopId) {
  constexpr int kUltimate = static_cast<int>(BuyType::Ultimate);
  const int tier = static_cast<int>(std::ranges::find(config.UserShopIds, shopId) - config.UserShopIds.begin()) + 1;
  const bool isUltimate = tier == kUltimate;
  if (pass.buyType != kUltimate) pass.buyType = tier;
  std::vector<ResData> goods;
  for (auto& perk : BattlePassModel::PerksOf(config, isUltimate ? BuyType::Ultimate : BuyType::Golden)) {
    if (perk.id == BattlePass::kBonus) {
      RaiseBonus(pass, perk.count);
    } else if (perk.id == BattlePass::kPoints) {
      pass.activityScore = CountedOn(pass.activityScore, perk.count);
      pass.isGoldPurchase = true;
    } else {
      goods.push_back(perk);
    }
  }
  return goods;
}

// The running edition to which a payment can still bring something.
BattlePassModel* RunningEditionFor(bool isUpgrade) {
  for (auto& edition : BattlePassEditions()) {
    auto& model = BattlePassModel::Of(edition);
    const bool hasIt = isUpgrade ? model.Saved().isUltimatePurchase : model.Saved().isPurchase;
    if (model.IsRunning() && !hasIt) return &model;
  }
  return nullptr;
}

}  // namespace

// --- Offers ---

std::vector<ResData> BattlePassModel::PerksOf(const Config& config, BuyType tier) {
  if (tier == BuyType::Ultimate) return RewardsOf(config.RewardType_2, config.RewardNum_2);
  return RewardsOf(config.RewardType_1, config.RewardNum_1);
}

bool BattlePassModel::IsLocalPurchasing() const {
  for (auto& [key, pass] : StorageManager::Instance().GetStorage<StorageHome>().*edition_.records)
    if (pass->isPurchase && !HasEnded(*pass)) return true;
  return false;
}

bool BattlePassModel::IsOnSale() const {
  return IsRunning() && !IsPurchase() && StoreHooks::Instance().TakesMoney() && !AwaitsPayment(ActivityId());
}

bool BattlePassModel::AwaitsPayment(std::string_view activityId) {
  auto& store = StoreHooks::Instance();
  return store.hasOpenPayment(activityId) && !store.isPaying();
}

void BattlePassModel::Sell(int shopId, Origin origin) const {
  if (origin.activityId.empty()) origin.activityId = ActivityId();
  if (AwaitsPayment(origin.activityId))
    CommonUtils::OpenCommonConfirmWindow({.DescString = "&key.UI_purchase_under_way"});
  else
    Buy(shopId, std::move(origin));
}

bool BattlePassModel::CanShowUltimatePurchase() const {
  if (!IsRunning() || !IsPurchase() || Saved().isUltimatePurchase || AwaitsPayment(ActivityId())) return false;
  auto& config = BattlePassActiveConfig();
  const auto seconds = (Clock::ServerMs() - Saved().startTime) / 1000;
  return seconds >= config.UltimateShowHour * std::int64_t{60} && IsSold(config.UltimateShopId);
}

bool BattlePassModel::IsSold(int shopId) {
  return StoreHooks::Instance().TakesMoney() && GlobalConfigManager::Instance().GetTableShopByID(shopId);
}

int BattlePassModel::GetShopId(BuyType tier) const {
  auto& ids = BattlePassActiveConfig().UserShopIds;
  const auto place = static_cast<std::size_t>(tier);
  return place >= 1 && place <= ids.size() ? ids[place - 1] : -1;
}

int BattlePassModel::EndBuyShopId() const { return GlobalConfigManager::Instance().GetNumValue(edition_.endBuyKey); }

void BattlePassModel::CountOffer(int source) {
  auto& analytics = GameBIManager::Instance();
  analytics.SendGameEvent(GameEventType::GameEventBpBuyBuy, std::to_string(Saved().purchasePopCount));
  analytics.SendGameEvent(GameEventType::GameEventBpBuyPop, std::to_string(source));
  if (HasRecord()) ++Edit().purchasePopCount;
}

void BattlePassModel::OfferUpgrade() {
  auto& cooling = CoolingTimeManager::Instance();
  auto& key = edition_.upgradeCooling;
  if (!CanShowUltimatePurchase() || cooling.IsCooling(CoolingTimeManager::OtherDay, key)) return;
  cooling.UpdateCoolTime(CoolingTimeManager::OtherDay, key, CommonUtils::GetTimeStamp());
  Open(edition_.windows.upgrade);
}

// --- Deliveries ---

// A payment goes to the pass that sold it. When the save no longer has that one, it goes to the edition that runs now.
// Without either its goods are all that can be paid; the upgrade has none, and waits for the next pass.
Delivery BattlePassModel::PurchaseSuccess(const Purchase& purchase) {
  const int shopId = purchase.row.Id;
  if (tables_.BattlePassConfigList.empty()) return Delivery::Pending;
  if (auto* pass = PassOf(purchase)) {
    DeliverTo(*this, *pass, shopId);
  } else if (auto* running = RunningEditionFor(IsUpgrade(shopId))) {
    DeliverTo(*running, running->Edit(), shopId);
  } else if (IsUpgrade(shopId)) {
    return Delivery::Pending;
  } else {
    StorageBattlePass forgotten;
    PayGoods(Grant(forgotten, shopId), *this);
  }
  return Delivery::Done;
}

// The owner is the edition of the pass, whose windows hear of it.
void BattlePassModel::DeliverTo(BattlePassModel& owner, StorageBattlePass& pass, int shopId) {
  const auto goods = Grant(pass, shopId);
  if (HasEnded(pass)) {
    Settle(pass, goods);
    owner.TellOfPurchase();
  } else if (IsUpgrade(shopId)) {
    owner.TellOfPurchase();
  } else {
    PayGoods(goods, owner);
  }
  owner.onChanged();
}

void BattlePassModel::PayGoods(const std::vector<ResData>& goods, BattlePassModel& owner) const {
  CommonRewardManager::Instance().PopCommonReward(goods, edition_.reasons.wallet,
                                                  {&owner, &BattlePassModel::TellOfPurchase});
}

bool BattlePassModel::IsEndBuy(int shopId) const {
  return shopId == EndBuyShopId() && !BattlePassActiveConfig().UserShopIds.Has(shopId);
}

// A receipt without its record names no run. It is for the current one, or for the last that ended unbought.
StorageBattlePass* BattlePassModel::PassOf(const Purchase& purchase) const {
  if (!purchase.origin.activityId.empty() || !IsEndBuy(purchase.row.Id)) return RecordOf(purchase.origin.activityId);
  for (auto* pass : Ended())
    if (!pass->isPurchase) return pass;
  return nullptr;
}

// Changes the pass, and gives what is to be paid besides.
std::vector<ResData> BattlePassModel::Grant(StorageBattlePass& pass, int shopId) const {
  if (!pass.isPurchase) pass.purchaseTime = Clock::ServerMs();
  pass.isPurchase = true;
  auto& config = BattlePassActiveConfig();
  if (IsEndBuy(shopId)) return {{ResourceId::Energy, kEndBuyEnergy}};
  if (shopId != config.UltimateShopId) return GrantTier(pass, config, shopId);
  GrantUpgrade(pass, config);
  return {};
}

void BattlePassModel::TellOfPurchase() {
  EventDispatcher::Instance().DispatchEventImmediately(edition_.events.purchase, {true});
}

// --- The end ---

void BattlePassModel::DeclineEndBuy(const std::string& activityId) {
  auto* pass = RecordOf(activityId);
  if (!pass) return;
  if (BattlePassUtils::CanGetRewardCount(*pass) > 0)
    Open(edition_.windows.endBuy, {activityId, EndBuyOpenType::Receive});
  else
    Settle(*pass);
}

void BattlePassModel::PayWhatIsLeft(const std::string& activityId) {
  if (auto* pass = RecordOf(activityId)) Settle(*pass);
}

// A pass that was settled may go on after all, and then owes again.
bool BattlePassModel::IsSettled(const StorageBattlePass& pass) const {
  return pass.isGetAllReward && BattlePassUtils::CanGetRewardCount(pass) == 0;
}

// The oldest first. A pass that owes nothing has its poster once, and none if the player never met it.
bool BattlePassModel::ShowEnd() {
  auto ended = Ended();
  std::ranges::reverse(ended);
  for (auto* pass : ended) {
    if (IsSettled(*pass)) continue;
    const bool wasMet = pass->isShowStart || pass->isPurchase;
    if (BattlePassUtils::CanGetRewardCount(*pass) > 0 || (wasMet && !pass->isShowEnd)) {
      endShown_ = IdOf(*pass);
      return FunctionUnlock::IsOpen(edition_.unlock) && Open(edition_.windows.end);
    }
    pass->isGetAllReward = true;
  }
  return false;
}

// Whether the pass is offered depends on the edition's current run, while one is known: beside a new one it isn't.
void BattlePassModel::LeaveEnd() {
  const auto activityId = std::exchange(endShown_, {});
  auto* pass = activityId.empty() ? nullptr : RecordOf(activityId);
  if (!pass) return;
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventBpEnd, std::to_string(pass->activityScore));
  pass->isShowEnd = true;

  const int level = BattlePassUtils::LevelOf(HasRecord() ? Saved() : *pass);
  const bool owesLevels = BattlePassUtils::CanGetRewardCount(*pass) > BattlePassUtils::BoxesReady(*pass);
  const bool isOnSale = !pass->isPurchase && IsSold(EndBuyShopId()) && !AwaitsPayment(activityId);
  if (pass->isPurchase && owesLevels)
    Open(edition_.windows.endBuy, {activityId, EndBuyOpenType::Receive});
  else if (isOnSale && level >= kLeastLevelForEndBuy)
    Open(edition_.windows.endBuy, {activityId, EndBuyOpenType::EndBuy});
  else
    Settle(*pass);
}

// Pays the rewards and all that the pass owes, in one step. The reward popups follow each other by themselves.
void BattlePassModel::Settle(StorageBattlePass& pass, std::vector<ResData> rewards) {
  const auto due = BattlePassUtils::TakeDue(pass);
  rewards.insert(rewards.end(), due.begin(), due.end());
  pass.isGetAllReward = true;
  if (rewards.empty()) return;
  CommonRewardManager::Instance().PopCommonReward(rewards, ItemChangeReason::BpEnd);
  GameBIManager::Instance().SendMergeEvent(rewards, MergeEventType::MergeChangeReasonBpEnd);
}
