/*
 * Runs a piggy bank that gains diamonds with finished orders and sells them for a payment. Four
 * saved maps, keyed by run, hold the list of banks, the current index, the collected value and
 * whether the popup has opened. A new run takes its list from the player's pay level; orders then
 * fill the current bank, which can be bought from Stage_1 and is full at Stage_2. A delivered
 * purchase pays the diamonds and moves on to the next bank. Records of earlier runs stay while a
 * payment for them is open.
 */
#include "activity/piggybank/PigBankModel.h"

#include "activity/ActivityOf.h"
#include "activity/piggybank/PigBankViews.h"
#include "app/UserData.h"
#include "config/ad/AdConfigHandle.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/rewards/CommonRewardManager.h"
#include "engine/core/Random.h"
#include "framework/DebugRows.h"
#include "orders/OrderHooks.h"
#include "sdk/ConfigurationController.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "store/PayLevelModel.h"
#include "ui/UIManager.h"

namespace {

constexpr int kLooks = 3;
// The bounds for how many chances are drawn before a full bank's popup asks again.
constexpr int kFewestChances = 3, kMostChances = 6;

ActivityInfo Row() {
  return {
      .guid = "OPS_EVENT_TYPE_PIGGY_BANK",
      .unlock = FuncUnlockType::PigBank,
      .mainWindow = UINameConst::UIPopupPigBox,
      .entries = {{.key = "Dc_HomePigBank",
                   .place = EntryPlace::HomeRight,
                   .path = "Activity/PigBox/DynamicHome_PigBox"},
                  {.key = "Dc_GamePigBank", .place = EntryPlace::Strip, .path = "Activity/PigBox/DynamicGame_PigBox"},
                  {.key = "Dc_GamePigBankAnim",
                   .place = EntryPlace::Board,
                   .path = "Activity/PigBox/DynamicGame_PigBoxAnim",
                   .type = &TypeOf<Game_PigBankAnim>()}},
      .posters = {{.path = UINameConst::UIPigBoxHelp}},
      .popups = {{.step = "PigBankModel.CanShow", .path = UINameConst::UIPopupPigBox, .onceADay = "PigBankCooling"}},
      .owns = {.products = {ShopProductType::PigBank}},
      .debug = {.category = "小猪活动",
                .reset = {.name = "ResetPigBank", .label = "重置小猪"},
                .end = {.name = "PigBankSetEnd", .label = "活动倒计时10秒"},
                .show = {.name = "ShowPigBank", .label = "显示小猪"}}};
}

void Report(GameEventType type, const GameBIManager::Extras& extras = {}) {
  GameBIManager::Instance().SendGameEvent(type, {}, {}, {}, extras);
}

// Here "diamond" is what the bank holds when full, and "collectDiamond" is what the sale pays.
GameBIManager::Extras SaleOf(const PigBankModel::Bank& bank, int index, int shopId, int diamonds) {
  return {{"pigIndex", std::to_string(index)},
          {"pigShopId", std::to_string(shopId)},
          {"diamond", std::to_string(bank.Stage_2)},
          {"collectDiamond", std::to_string(diamonds)}};
}

}  // namespace

PigBankModel::PigBankModel()
    : ActivityEntityBase(Row()), record_(StorageManager::Instance().GetStorage<StorageHome>().pigBankData) {}

// --- The current bank ---

int PigBankModel::GetCurIndex() const { return record_.indexs.Get(StorageKey()); }
int PigBankModel::GetCurCollectValue() const { return record_.pigBankValue.Get(StorageKey()); }

// Caps the collected value at the bank's size: 130 collected in a bank of 100 count as 100.
// Without a bank the plain value is returned.
int PigBankModel::DiamondsFor(const std::string& key) const {
  auto* bank = BankOf(key);
  const int collected = record_.pigBankValue.Get(key);
  return bank ? std::min(collected, bank->Stage_2) : collected;
}

bool PigBankModel::IsFull() const {
  auto* bank = GetAdPigBankTable();
  return bank && GetCurCollectValue() >= bank->Stage_2;
}

bool PigBankModel::IsCanBuy() const {
  auto* bank = GetAdPigBankTable();
  // A bank needn't be full to be sold; reaching Stage_1 during a run is enough.
  return IsRunning() && bank && GetCurCollectValue() >= bank->Stage_1;
}

int PigBankModel::Look() const {
  const int index = GetCurIndex();
  // Turns an index from 0 into a look from 1. Indexes 0 to 2 give 1 to 3, and whatever lies
  // outside falls back to 1.
  return index >= 0 && index < kLooks ? index + 1 : 1;
}

void PigBankModel::AddCollectValue() {
  auto* bank = GetAdPigBankTable();
  if (!bank) return;
  // The value is stored before the report and the listeners, so both see the new total. It counts
  // even if the shop has no product for the bank, in which case only the report is left out.
  record_.pigBankValue.Set(StorageKey(), CountedOn(GetCurCollectValue(), bank->Value));
  if (auto* product = GlobalConfigManager::Instance().GetTableShopByID(bank->ShopId))
    Report(GameEventType::GameEventPiggyBankObtain, {{"pigIndex", std::to_string(GetCurIndex())},
                                                     {"pigPrice", Format("{0:0.##}", {product->Price})},
                                                     {"diamond", std::to_string(GetCurCollectValue())},
                                                     {"collectDiamond", std::to_string(bank->Value)}});
  onChanged();
}

void PigBankModel::BuyBank() const {
  if (!IsCanBuy()) return;
  // IsCanBuy has already made sure that there is a bank.
  auto& bank = *GetAdPigBankTable();
  Report(GameEventType::GameEventPiggyBankBuy, SaleOf(bank, GetCurIndex(), bank.ShopId, GetCanCollectValue()));
  Buy(bank.ShopId, {.source = "PigBank"});
}

// --- Hearing the game ---

EntryState PigBankModel::Entry(const ActivityInfo::Entry& entry) const {
  EntryState state{.picture = SmallPicture()};
  if (entry.place == EntryPlace::HomeRight) {
    state.hasRedPoint = IsCanBuy();
    if (IsFull()) state.mark = kFullText;
  } else if (entry.place == EntryPlace::Strip) {
    auto* bank = GetAdPigBankTable();
    // Right after a sale the next bank is still below Stage_1, so keepsTile_ holds the tile on the
    // strip until a new run begins.
    state.isShown = bank && (IsCanBuy() || keepsTile_);
    // The capped amount keeps the bar from running past its end.
    if (bank) state.bar = Progress{.have = GetCanCollectValue(), .need = bank->Stage_2, .stage = GetCurIndex()};
    state.canClaim = IsFull();
  }
  return state;
}

void PigBankModel::OnOrderDone(const StorageOrderItem&, OrderStep step, const Vec3& from) {
  // An order passes through several steps. Acting at just one of them feeds the bank once for each
  // order.
  if (step != OrderStep::AfterRewards || !GetAdPigBankTable()) return;
  AddCollectValue();
  onFed(from);
}

std::optional<PackGoods> PigBankModel::PackOf(int /*shopId*/, const Origin& sale) const {
  // The amount comes from the run that the sale names, which need not be the current one.
  return PackGoods{.goods = {{ResourceId::Diamond, DiamondsFor(StorageKeyOf(sale.activityId))}}};
}

// Never less than was shown. An older save may have come meanwhile: its bank holds less, or is gone, which pays a full
// one.
Delivery PigBankModel::PurchaseSuccess(const Purchase& paid) {
  const auto key = KeyOfPaidBank(paid);
  const auto sells = [&](const Bank& bank) { return bank.ShopId == paid.row.Id; };
  // Without a matching record, the first configured bank that sells this product stands in, and
  // its full amount is paid.
  auto* bank = key ? BankOf(*key) : AdConfigExtendConfigManager::Instance().PigBankList.First(sells);
  // Nothing has been changed up to here, so a pending delivery leaves the records as they were.
  if (!bank) return Delivery::Pending;
  // The index and the amount are read before Empty moves the run to its next bank.
  const int index = key ? record_.indexs.Get(*key) : 0;
  int diamonds = key ? DiamondsFor(*key) : bank->Stage_2;
  // If the sale showed 80 diamonds and the record now holds 50, this pays 80.
  for (auto& shown : paid.origin.pack.goods) diamonds = std::max(diamonds, shown.count);

  // The bank is emptied before the reward is shown, so the same diamonds can't be sold again
  // meanwhile.
  if (key) Empty(*key);
  Report(GameEventType::GameEventPiggyBankBuySuccess, SaleOf(*bank, index, paid.row.Id, diamonds));
  ItemChangeReasonArgs reason(ItemChangeReason::GemsPiggybankBuy);
  reason.data1 = std::to_string(paid.row.Id);
  reason.data2 = std::to_string(index);
  CommonRewardManager::Instance().PopCommonReward({{ResourceId::Diamond, diamonds}}, reason);
  onChanged();
  return Delivery::Done;
}

void PigBankModel::AddShopCells(Node& parent) {
  if (IsCanBuy()) UIStorePigItem::AddTo(parent);
}

void PigBankModel::AddDebugRows() {
  ActivityEntityBase::AddDebugRows();
  const DebugRows::Category page{std::string(Info().debug.category)};
  page.Command("AddCollectValue", "灌注增加", {this, &PigBankModel::AddCollectValue});

  // A switch that nothing but its row reads.
  const auto isOpen = std::make_shared<bool>();
  // Outside a debug version the switch reads as off and ignores changes.
  const auto isDebug = [] { return ConfigurationController::Instance().version == VersionStatus::DEBUG; };
  page.Value<bool>(
      "DebugOpenPigBank", "开启 OR 关闭 小猪", [=] { return isDebug() && *isOpen; },
      [=](bool value) {
        if (isDebug()) *isOpen = value;
      });
}

// --- The run ---

void PigBankModel::OnRunBegun() {
  keepsTile_ = false;
  // Records of earlier runs go before the new list is written.
  CleanStorage();
  auto* level = PayLevelModel::Instance().GetCurPayLevelConfig();
  // A run that already has its list keeps it, so a change of pay level doesn't swap the banks
  // under a saved index. Without a pay level there is no list, and the run has no bank to fill or
  // sell.
  if (level && !record_.pigBankIds.Contains(StorageKey()))
    record_.pigBankIds.GetOrAdd(StorageKey())->ids.AddRange(level->PigBankIdList);
}

bool PigBankModel::HasRecordOf(const std::string& activityId) const {
  return record_.pigBankIds.Contains(StorageKeyOf(activityId));
}

void PigBankModel::ReleaseAllRecords() { ClearStorage(record_); }

bool PigBankModel::IsDue(const Popup& popup) const {
  // A bank that isn't full never asks, nor does one whose window is already open.
  return ActivityEntityBase::IsDue(popup) && IsFull() && !UIManager::Instance().GetOpenedWindowByPath(popup.path);
}

// A full bank opens at its first chance. Then it lets some chances pass before it asks again.
bool PigBankModel::OpenPopup(const Popup& popup) {
  if (record_.pigBankAutoPop.Get(StorageKey())) {
    if (!chancesLeft_) chancesLeft_ = Random::Range(kFewestChances, kMostChances + 1);
    --*chancesLeft_;
    // A draw of 3 counts down to 2 and 1, which hold the popup back, and opens it at 0.
    if (*chancesLeft_ >= 1) return false;
  }
  // Empty clears this flag, so the next bank again opens at its first chance once it is full.
  record_.pigBankAutoPop.Set(StorageKey(), true);
  Report(GameEventType::GameEventPiggyBankOp);
  return ActivityEntityBase::OpenPopup(popup);
}

// --- The banks of all runs ---

const PigBankModel::Bank* PigBankModel::BankOf(const std::string& key) const {
  const auto list = record_.pigBankIds.Get(key);
  const int index = record_.indexs.Get(key);
  // A run without a list, with an empty list or with a negative index has no bank. Callers take
  // null as nothing to do.
  if (!list || list->ids.empty() || index < 0) return nullptr;
  // An index past the end stays with the last bank: in a list of two, index 4 still gives the
  // second.
  return AdConfigHandle::GetPigBank(list->ids[std::min(static_cast<std::size_t>(index), list->ids.size() - 1)]);
}

// A receipt that names no run is for the latest whose list has its product, and whose bank can be bought.
std::optional<std::string> PigBankModel::KeyOfPaidBank(const Purchase& paid) const {
  const auto sells = [&](int id) {
    auto* bank = AdConfigHandle::GetPigBank(id);
    return bank && bank->ShopId == paid.row.Id;
  };
  std::optional<std::string> latest;
  for (auto& [key, list] : record_.pigBankIds) {
    const bool isOfRun = paid.origin.activityId.empty() || key == StorageKeyOf(paid.origin.activityId);
    // What counts here is the run's current bank, while the product may belong to another bank in
    // the same list.
    auto* bank = BankOf(key);
    const bool isForSale = bank && record_.pigBankValue.Get(key) >= bank->Stage_1;
    // Later matches overwrite earlier ones, so the last in the order of pigBankIds wins. With no
    // match the result is empty.
    if (isOfRun && isForSale && std::ranges::any_of(list->ids, sells)) latest = key;
  }
  return latest;
}

void PigBankModel::Empty(const std::string& key) {
  // The key comes from KeyOfPaidBank, whose runs have a bank and so a list that isn't empty.
  const int last = static_cast<int>(record_.pigBankIds[key]->ids.size()) - 1;
  // The last bank repeats: with three banks, index 2 stays 2 and fills again.
  record_.indexs.Set(key, std::min(record_.indexs.Get(key) + 1, last));
  record_.pigBankValue.Set(key, 0);
  record_.pigBankAutoPop.Set(key, false);
  if (key == StorageKey()) keepsTile_ = true;
}

// The diamonds of earlier runs lapse, unless a payment for them is still open.
void PigBankModel::CleanStorage() {
  // Keys are gathered first, because removing an entry inside the loop would disturb the map it
  // walks over.
  std::vector<std::string> lapsed;
  for (auto& [key, list] : record_.pigBankIds) {
    // A key is the prefix followed by the activity's id. The limit keeps substr from throwing on a
    // key shorter than the prefix.
    const auto activityId = key.substr(std::min(key.size(), Info().keyPrefix.size()));
    if (key != StorageKey() && !StoreHooks::Instance().hasOpenPayment(activityId)) lapsed.push_back(key);
  }
  for (auto& key : lapsed) {
    // The four maps are cleared together, so no index or value is left behind without its list.
    record_.pigBankIds.Remove(key);
    record_.pigBankValue.Remove(key);
    record_.pigBankAutoPop.Remove(key);
    record_.indexs.Remove(key);
  }
}

void PigBankModel::OpenFromEntry() const {
  OpenWindow();
  // Opening by a tap on the entry has its own event, apart from the one that OpenPopup reports.
  Report(GameEventType::GameEventPiggyBankOpen);
}
