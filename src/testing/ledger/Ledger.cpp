#include "testing/ledger/Ledger.h"

#include "activity/ActivityTables.h"
#include "activity/cards/CardBookTables.h"
#include "activity/coincollect/CoinCollectModel.h"
#include "activity/coincompetition/CoinCompetitionModel.h"
#include "ads/pretend/PretendAds.h"
#include "ads/pretend/StandIns.h"
#include "app/SceneHooks.h"
#include "config/ad/AdConfigHandle.h"
#include "framework/async/Async.h"
#include "framework/events/QueuedEvents.h"
#include "merge/balloon/LuckyBalloon.h"
#include "orders/BaseOrderManager.h"
#include "orders/OrderHooks.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"
#include "store/payments/PaymentBook.h"
#include "store/pretend/PretendStore.h"
#include "ui/UIManager.h"

namespace {

constexpr int kWallet[] = {ResourceId::Coin, ResourceId::Diamond, ResourceId::Energy, ResourceId::Exp};
const Account kOrders{.name = "orders", .reasons = {}, .state = [](Statement&) {}};
const std::string kPurchases = "purchases", kVideos = "videos", kHandIns = "hand-ins", kBought = "bought for";

// Under which diamonds and coins are spent on something that comes at once.
constexpr std::array kPrices{ItemChangeReason::ShopFlashSale, ItemChangeReason::ShopBuyEnergy,
                             ItemChangeReason::DailyEnergyChest, ItemChangeReason::RvshopGems,
                             ItemChangeReason::BalloonGems};

// Under which something comes that no record tells of: at once for what the player gives or does, or as a gift.
constexpr std::array kWithoutAccount{ItemChangeReason::CreateProfile, ItemChangeReason::TimeEnergy,
                                     ItemChangeReason::SaleMergeItem, ItemChangeReason::ShopBuyEnergy,
                                     ItemChangeReason::ShopFlashSale, ItemChangeReason::HarvestMergeItem,
                                     ItemChangeReason::RecallReward,  ItemChangeReason::MinigameGet,
                                     ItemChangeReason::DogGet,        ItemChangeReason::Adv};

// A part of the save that the game leaves alone.
auto& Books() { return StorageManager::Instance().GetStorage<StorageHome>().statisticsIntData; }

// The game counts them for a day, the books for good.
int VideosPaid() {
  auto& common = StorageManager::Instance().GetStorage<StorageCommon>();
  const auto line = Format("video {0} until {1}", {common.adRewardWatchedCount(), common.adCountResetTime()});
  if (common.adRewardWatchedCount > 0 && !Books().Contains(line)) {
    Books().Set(line, 1);
    Books().AddTo(kVideos, 1);
  }
  return Books().Get(kVideos);
}

std::string PageOf(const Account& account) { return "due from " + account.name + ": "; }
std::string WalletLine(int id) { return "wallet: " + std::to_string(id); }

// An envelope counts as what it is exchanged for while no album is open.
std::map<int, int> Worth(const std::vector<ResData>& goods) {
  std::map<int, int> worth;
  for (auto& good : goods) {
    if (auto* exchange = CardTables().CardPackageResourceExchange.Find(good.id))
      for (auto& instead : RewardsOf(*exchange)) worth[instead.id] += instead.count * good.count;
    else if (good.id > 0)
      worth[good.id] += good.count;
  }
  return worth;
}

void AddDue(const Account& account, int id, int count) { Books().AddTo(PageOf(account) + std::to_string(id), count); }

const Account* AccountOf(const ItemChangeReasonArgs& reason) {
  if (reason.reason == ItemChangeReason::MainTaskReward && !reason.data1.empty()) return &kOrders;
  for (auto& account : Accounts())
    if (std::ranges::count(account.reasons, reason.reason) > 0) return &account;
  return nullptr;
}

void NoteChange(int id, std::int64_t change, std::uint64_t, const ItemChangeReasonArgs& reason) {
  if (std::ranges::count(kWallet, id) > 0) Books().AddTo(WalletLine(id), static_cast<int>(change));
  if (change > 0) Books().Remove(kBought);
  if (change < 0 && std::ranges::count(kPrices, reason.reason) > 0)
    Books().Set(kBought, static_cast<int>(reason.reason));
}

// --- What the coin events have to count ---

std::string SpentLine(const std::string& run, int id) { return Format("spent in {0}: {1}", {run, id}); }
std::string CoinsLine(const std::string& run) { return "coins of orders in " + run; }

void NoteSpending(const EventUserDataConsumeRes* spent) {
  if (auto& rush = CoinCollectModel::Instance(); rush.IsListening())
    Books().AddTo(SpentLine(rush.StorageKey(), spent->ResId), spent->Count);
}

void NoteCoinsOfAnOrder(int coins) {
  if (auto& competition = CoinCompetitionModel::Instance(); competition.IsListening())
    Books().AddTo(CoinsLine(competition.StorageKey()), coins);
}

struct Auditor : Component {
  Callback<void()> audit, onEnd;
  void LateUpdate() override { audit(); }
  void OnDestroy() override { onEnd(); }
};

}  // namespace

void Ledger::Watch() {
  game_ = Game::Loads;
  parcel_.reset();
  purchases_.inSave = Books().Get(kPurchases);
  videos_.inSave = VideosPaid();
  StorageManager::Instance().onRebuild += {this, &Ledger::OnAnotherSave};  // one may arrive while the game loads
  SceneHooks::Instance().loading.onServices += {this, &Ledger::Listen};

  auto* node = Node::Create("Ledger");
  node->KeepAcrossScenes();
  auto* auditor = node->Add<Auditor>();
  auditor->audit = {this, &Ledger::Audit};
  auditor->onEnd = [this] { game_ = Game::HasEnded; };
}

void Ledger::Open() {
  for (int id : kWallet) Books().Set(WalletLine(id), UserData::Instance().GetRes(id));
  Books().Set(kHandIns, BaseOrderManager::Instance().FinishOrderCount());
  for (auto& account : Accounts())
    for (auto [id, count] : Surplus(account)) AddDue(account, id, -count);
  isOpen_ = true;
}

// A save that has just arrived is on the disk before the game tells of it.
Ledger Ledger::AfterWrite() const {
  auto ledger = *this;
  if (game_ == Game::HasEnded || parcel_) return ledger;
  const bool isSameSave = Books().Get(kPurchases) == purchases_.inSave && Books().Get(kVideos) == videos_.inSave;
  if (!isSameSave) ledger.OnAnotherSave();
  return ledger;
}

int Ledger::Undelivered() const { return PretendStore::Current().Sold() - purchases_.Count(); }

// --- Keeping the books ---

void Ledger::Listen() {
  if (game_ == Game::Runs) return;  // a return to the login loads again
  game_ = Game::Runs;
  // The game hears of the reward in the next frame, and so do the books: nobody is quick enough to end it in between.
  StandIns::Instance().ads->onWatched +=
      [this] { Async::RunOnMainThread([this] { amounts_["videos"] = ++watched_; }); };
  EventDispatcher::Instance().AddEvent<EventResGranted>({this, &Ledger::OnGrant});
  GameBIManager::Instance().onItemChange += &NoteChange;
  EventDispatcher::Instance().AddEvent<EventUserDataConsumeRes>(&NoteSpending);
  OrderHooks::Instance().onDone += [this](const StorageOrderItem& order, OrderStep step, const Vec3&) {
    if (step == OrderStep::BeforeRewards) OnOrder(order);
  };
  LuckyBalloon::Instance().onTaken += [this] { isBalloonPaying_ = true; };
  WatchDeliveries();
}

// The store's goods, and those of videos: whether the game was told of one in time or pays it later.
void Ledger::WatchDeliveries() {
  for (auto& [type, hook] : StoreHooks::Instance().deliveries) {
    const Callback<Delivery(const Purchase&)> taker = hook;
    hook = [this, taker](const Purchase& purchase) { return Deliver(purchase, taker); };
  }
  auto& ads = AdHooks::Instance();
  const Callback<void(AdHooks::Video, Callback<void(bool)>)> play = ads.play;
  ads.play = [this, play](const AdHooks::Video& video, const Callback<void(bool)>& done) {
    const auto onEnd = [=, this, placement = std::string(video.placement), subject = video.subject](bool isWatched) {
      if (!isWatched) return done(false);
      PayVideo(placement, subject, [&] { done(true); });
    };
    play(video, onEnd);
  };
  for (auto& [placement, hook] : ads.latePayers) {
    const Callback<void(const Json&)> payer = hook;
    hook = [this, placement = placement, payer](const Json& subject) {
      PayVideo(placement, subject, [&] { payer(subject); });
    };
  }
}

void Ledger::OnGrant(const EventResGranted* grant) {
  // What an envelope is exchanged for is granted next.
  if (!isOpen_ || UserData::Instance().AfterExchange({grant->good}).at(0).id != grant->good.id) return;
  const auto paid = Worth({grant->good});
  Books().Remove(kBought);
  if (parcel_) {
    CountPurchase();
    for (auto [id, count] : paid) parcel_->goods[id] += count;
    return;
  }
  // A placement's own bonus. Other videos pay through their callers.
  if (grant->reason.reason == ItemChangeReason::Adv && !grant->reason.data1.empty()) {
    const auto bonus = AdConfigHandle::Instance().GetBonus(grant->reason.data1, /*isUpdateIndex=*/false);
    if (std::ranges::count(bonus, grant->good) == 0)
      Complain(Format("the video {0} brings {1} of {2}", {grant->reason.data1, grant->good.count, grant->good.id}));
  }
  // The balloon and the item of unlimited energy pay without a reason, and leave no record.
  const auto reason = grant->reason.reason;
  const bool isUnrecorded = isBalloonPaying_ || grant->good.id == ResourceId::Infinity_Energy;
  if (reason == ItemChangeReason::Debug && isUnrecorded) return;
  // Envelopes and blank cards that a full album exchanges were entered when they came.
  if (reason == ItemChangeReason::GetGallery && !grant->reason.data1.empty()) return;
  auto* account = AccountOf(grant->reason);
  if (!account) {
    if (std::ranges::count(kWithoutAccount, reason) == 0)
      Complain(Format("no account knows the ItemChangeReason {0}: see Accounts.cpp", {static_cast<int>(reason)}));
    return;
  }
  Enter(*account);  // now, for the record may go before the frame ends
  for (auto [id, count] : paid) AddDue(*account, id, -count);
  ++amounts_[account->name];
}

void Ledger::OnOrder(const StorageOrderItem& order) {
  Books().AddTo(kHandIns, 1);
  auto goods = RewardsOf(order.rewardIds(), order.rewardNums());
  std::ranges::copy(RewardsOf(order.extraRewardIds(), order.extraRewardNums()), std::back_inserter(goods));
  for (auto& good : goods)  // a coupon raises them
    good.count = static_cast<int>(BaseOrderManager::Instance().RewardFactor(good.id) * static_cast<double>(good.count));
  for (auto [id, count] : Worth(goods)) AddDue(kOrders, id, count);
  NoteCoinsOfAnOrder(Worth(goods)[ResourceId::Coin]);
}

// What was delivered into the other save, and never confirmed, is still to come in this one.
void Ledger::OnAnotherSave() {
  auto& store = PretendStore::Current();
  const auto isToCome = [](auto& transaction) { return !PaymentBook::WasDelivered(transaction); };
  const auto toCome = std::ranges::count_if(store.OpenTransactions(), isToCome);
  purchases_.inSave = Books().Get(kPurchases);
  purchases_.givenUp = store.Sold() - purchases_.inSave - static_cast<int>(toCome);
  videos_.TakeFromAnotherSave(VideosPaid());
}

// --- Goods for money and for videos ---

Delivery Ledger::Deliver(const Purchase& purchase, const Callback<Delivery(const Purchase&)>& taker) {
  auto promised = GoodsOf(purchase);
  const auto version = storageChanges.localVersion;
  BeginParcel(/*isPurchase=*/true);
  const auto result = taker(purchase);
  const bool hasChanged = storageChanges.localVersion != version;
  if (hasChanged != (result == Delivery::Done))
    Complain(Format("the taker of {0} {1}", {purchase.row.Id, hasChanged ? "pays, and waits" : "gives nothing"}));
  if (result != Delivery::Done) {
    parcel_.reset();
    return result;
  }
  if (promised.empty()) promised = GoodsOf(purchase);  // an event loads its tables for the delivery
  CountPurchase();
  CheckParcel(Format("product {0}", {purchase.row.Id}), promised);
  purchases_.inSave = Books().Get(kPurchases);
  ++amounts_[Format("purchases of type {0}", {static_cast<int>(purchase.row.ProductType)})];
  return result;
}

void Ledger::PayVideo(std::string_view placement, const Json& subject, const Callback<void()>& pay) {
  const auto promised = GoodsOf(placement, subject);
  BeginParcel(/*isPurchase=*/false);
  pay();
  CheckParcel(Format("the video {0}", {placement}), promised);
}

// Events keep some of the goods, without telling of them.
void Ledger::BeginParcel(bool isPurchase) {
  parcel_ = Parcel{.isUncounted = isPurchase};
  for (auto [id, count] : KeptByEvents()) parcel_->goods[id] -= count;
}

// No less may arrive than was promised. What is more must have been owed by an account, as by a pass that has ended.
void Ledger::CheckParcel(const std::string& name, const std::vector<ResData>& promised) {
  auto goods = std::exchange(parcel_, std::nullopt)->goods;
  for (auto [id, count] : KeptByEvents()) goods[id] += count;
  for (auto [id, count] : Worth(promised)) goods[id] -= count;
  for (auto& account : Accounts())
    for (auto [id, count] : Surplus(account)) {
      const int settled = std::clamp(count, 0, std::max(0, goods[id]));
      goods[id] -= settled;
      AddDue(account, id, -settled);
    }
  const bool hasEnergyInstead = goods[ResourceId::Energy] > 0 && std::ranges::any_of(goods, [](auto& line) {
                                  return line.second < 0 && BelongsToAnEvent(line.first);
                                });
  if (hasEnergyInstead)
    std::erase_if(goods, [](auto& line) { return line.first == ResourceId::Energy || BelongsToAnEvent(line.first); });
  for (auto [id, count] : goods)
    if (count != 0)
      Complain(Format("{0} brings {1} of {2} too {3}", {name, std::abs(count), id, count < 0 ? "few" : "many"}));
}

// Before its first good, so that the disk never has the one without the other.
void Ledger::CountPurchase() {
  if (!parcel_->isUncounted) return;
  parcel_->isUncounted = false;
  Books().AddTo(kPurchases, 1);
}

// --- Checking the books ---

Statement Ledger::Enter(const Account& account) {
  Statement statement;
  account.state(statement);
  for (auto& prize : statement.earned) {
    const auto line = "earned in " + account.name + ": " + prize.key;
    if (Books().Contains(line)) continue;
    Books().Set(line, 1);
    for (auto [id, count] : Worth(prize.goods)) AddDue(account, id, count);
  }
  return statement;
}

Ledger::Goods Ledger::Surplus(const Account& account) {
  const auto statement = Enter(account);
  const auto page = PageOf(account);
  Goods surplus;
  if (statement.isUnknown) return surplus;
  for (auto& [line, due] : Books())
    if (line.starts_with(page)) surplus[std::stoi(line.substr(page.size()))] = due;
  for (auto [id, count] : Worth(statement.owed)) surplus[id] -= count;
  std::erase_if(surplus, [&](auto& line) { return line.second == 0 || (line.second > 0 && statement.owesTheRest); });
  return surplus;
}

void Ledger::Audit() {
  isBalloonPaying_ = false;
  const int windows = UIManager::Instance().GetWindowsCount();  // an end poster makes leftovers due
  const bool isAsBefore = storageChanges.localVersion == auditedVersion_ && windows == auditedWindows_;
  if (!isOpen_ || game_ != Game::Runs || isAsBefore) return;
  auditedWindows_ = windows;
  const auto check = [this](const Account& account) {
    for (auto [id, count] : Surplus(account))
      Complain(Format("{0}: {1} of {2} {3}", {account.name, std::abs(count), id, count > 0 ? "lost" : "too many"}));
  };
  check(kOrders);
  for (auto& account : Accounts()) check(account);
  AuditWallet();
  AuditCounts();
  AuditOutside();
  ++amounts_["audits"];
  auditedVersion_ = storageChanges.localVersion;
}

void Ledger::AuditWallet() {
  for (int id : kWallet)
    if (const int has = UserData::Instance().GetRes(id); has != Books().Get(WalletLine(id)))
      Complain(Format("the wallet has {0} of {1}, the books {2}", {has, id, Books().Get(WalletLine(id))}));
  if (Books().Get(kHandIns) != BaseOrderManager::Instance().FinishOrderCount()) Complain("a hand-in wasn't counted");
  if (Books().Contains(kBought)) Complain(Format("nothing came for what was spent under {0}", {Books().Get(kBought)}));
}

// The coin rush hears of a payment through the queue, a frame later.
void Ledger::AuditCounts() {
  auto& home = StorageManager::Instance().GetStorage<StorageHome>();
  for (auto& [run, competition] : home.coinCompetition)
    if (competition->totalScore < Books().Get(CoinsLine(run))) Complain("the competition hasn't counted an order");
  if (QueuedEvents::Any()) return;
  for (auto& [run, rush] : home.coinCollect)
    for (int id : kWallet)
      if (rush->targetConsumeState.Get(id) < Books().Get(SpentLine(run, id)))
        Complain(Format("the coin rush hasn't counted a payment of {0}", {id}));
}

// The store tells of a receipt until it is confirmed, so an unconfirmed one is still owed.
void Ledger::AuditOutside() {
  videos_.inSave = VideosPaid();
  if (UnpaidVideos() < 0) Complain("a video was paid twice");
  if (Undelivered() < 0) Complain("a purchase was delivered twice");
  if (Undelivered() > PretendStore::Current().Unconfirmed()) Complain("a purchase is confirmed, and not delivered");
}

void Ledger::Complain(const std::string& fault) {
  if (std::ranges::count(faults_, fault) == 0) faults_.push_back(fault);
}
