/*
 * Turns energy spent on the merge board into hammers, and hammers into blows at the cells of a
 * level, one of which has the key. OnPaidTap gathers the energy and hands out awards; BreakItem
 * spends a hammer, draws for the key first and for a random reward only without it. The key leads
 * to FinishLevel, which clears the cells for the next level and, after the last, marks the hunt
 * finished, so that IsReady no longer holds. All progress lies in one record of the save, while
 * costs and levels are looked up in the tables at each use, as a run may bring its own.
 */
#include "activity/treasurehunt/TreasureHuntModel.h"

#include "app/UserData.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/rewards/CommonRewardManager.h"
#include "engine/core/Random.h"
#include "framework/DebugRows.h"
#include "merge/MergeMainController.h"
#include "merge/MergeNeighbours.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr std::string_view kInStrip = "Dc_GameTreasureHunt";
constexpr int kStartGuide = 901, kBreakGuide = 902, kHammerGuide = 903;
constexpr int kUsualEnergy = 100;  // of an award, when the table doesn't say

TreasureHuntConfigManager& Tables() { return TreasureHuntConfigManager::Instance(); }

const TreasureHunt::ActivityConfig& Settings() {
  // Stands in when the table has no row, so that callers get empty columns and no hammers instead
  // of a missing row. It is static because a reference to it is returned.
  static const TreasureHunt::ActivityConfig none;
  auto& rows = Tables().TreasureHuntActivityConfigList;
  return rows.empty() ? none : rows[0];
}

// At the last tier of the awards.
int EnergyOfAHammer() {
  // With 200 energy at the last tier and 4 hammers to an award, a hammer is worth 50. The inner
  // bound avoids a division by zero, the outer one keeps a hammer from being worth nothing.
  const int ofAnAward = Settings().Energy.empty() ? kUsualEnergy : Settings().Energy.back();
  return std::max(1, ofAnAward / std::max(1, Settings().HammerCount));
}

// A draw from 0 to 99 that is at most the percentage.
bool Draw(int chances, int among) { return Random::Range(0, 100) <= chances * 100 / among; }

void ReportHammers(int count, const std::string& source) {
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventTreasureHuntHammerGet, std::to_string(count), source);
}

// Both popups share one key for the day, so a player who joins at the poster isn't shown the main
// window as a second popup on the same day.
ActivityInfo::Popup Daily(std::string_view path, ActivityInfo::Popup::Audience audience) {
  return {.step = "TreasureHuntModel.CanShowUI",
          .path = path,
          .audience = audience,
          .onceADay = "TreasureHunt",
          .waitsFor = {UINameConst::UIPopupMonopolyNoHammer, UINameConst::UIPopupTreasureHuntGift}};
}

// Through "owns", changes to the hammers and purchases of the gift are this model's business;
// ChangeRes and PurchaseSuccess handle them.
ActivityInfo Row() {
  return {.guid = "OPS_EVENT_TYPE_TREASURE_HUNT",
          .unlock = FuncUnlockType::TreasureHunt,
          .tables = &Tables(),
          .mainWindow = UINameConst::UITreasureHuntMain,
          .entries = {{.key = "Dc_HomeTreasureHunt",
                       .place = EntryPlace::HomeLeft,
                       .path = "Activity/TreasureHunt/DynamicHome_TreasureHunt"},
                      {.key = kInStrip,
                       .place = EntryPlace::Strip,
                       .path = "Activity/TreasureHunt/DynamicGame_TreasureHunt"}},
          .posters = {{.path = UINameConst::UIPopupTreasureHuntStart, .joins = ActivityInfo::Poster::AtItsButton},
                      {.path = UINameConst::UITreasureHuntHelp}},
          .popups = {Daily(UINameConst::UIPopupTreasureHuntStart, ActivityInfo::Popup::NotJoined),
                     Daily(UINameConst::UITreasureHuntMain, ActivityInfo::Popup::Joined)},
          .owns = {.resources = {ResourceId::Hammer}, .products = {ShopProductType::TreasureHuntGift}},
          .guides = {kStartGuide, kBreakGuide, kHammerGuide},
          .debug = {.category = "砸罐子",  // treasure hunt
                    .reset = {.name = "ClearTreasureHuntStorage", .label = "清除数据", .closes = false}}};
}

StorageTreasureHunt& InSave() { return StorageManager::Instance().GetStorage<StorageHome>().treasureHunt; }

}  // namespace

// Base and model work on the same record; inSave_ lets ChangeRes reach it directly.
TreasureHuntModel::TreasureHuntModel() : ActivityOf(InSave(), Row()), inSave_(InSave()) {}

// --- Hammers ---

int TreasureHuntModel::GetCastEnergy() const {
  auto& settings = Settings();
  if (!settings.Limit || settings.Energy.empty()) return kUsualEnergy;
  // Finds the last tier whose limit the earlier awards have reached. With limits 0, 3, 10 and
  // energies 50, 80, 120, the fifth award comes after 4 others and takes 80. Below the first limit
  // the first tier holds, and where the columns differ in length only the rows in both count.
  std::size_t tier = 0;
  for (std::size_t i = 0; i < std::min(settings.Limit.size(), settings.Energy.size()); ++i)
    if (settings.Limit[i] <= Saved().taskHummer) tier = i;
  return settings.Energy[tier];
}

// --- Levels ---

int TreasureHuntModel::LevelCount() const { return static_cast<int>(Tables().TreasureHuntLevelConfigList.size()); }

const TreasureHuntModel::Level* TreasureHuntModel::GetTreasureHuntLevelConfig() const {
  // Must come before the clamp, whose upper bound would be -1 without levels.
  if (LevelCount() == 0) return nullptr;
  // After the last key the saved level equals the number of levels, and the clamp then keeps the
  // last row in view.
  const int level = std::clamp(Saved().level(), 0, LevelCount() - 1);
  return &Tables().TreasureHuntLevelConfigList[static_cast<std::size_t>(level)];
}

std::vector<ResData> TreasureHuntModel::FinalRewards() const { return RewardsOf(Settings().Reward, Settings().Count); }

int TreasureHuntModel::CellsOf(const Level& level) { return std::clamp(level.ItemCount, 0, kMostCells); }

// --- Playing ---

void TreasureHuntModel::Join() {
  Edit().isStart = true;
  Tutorial().FinishCurrent(GuideTargetType::TreasureHuntStart);
  onChanged();
}

// Returns false, with no hammer spent, when the hunt isn't running, no hammer is left, or the cell
// doesn't exist or is broken already.
bool TreasureHuntModel::BreakItem(int index) {
  if (!IsRunning() || Saved().hammer < 1) return false;
  auto& level = *GetTreasureHuntLevelConfig();
  if (index < 0 || index >= CellsOf(level) || IsBreak(index)) return false;

  auto& record = Edit();
  // Taken before the blow is counted: with 9 cells and 2 broken, 7 are left and this is one of
  // them.
  const int cellsLeft = std::max(1, CellsOf(level) - record.breakCount);  // this one too
  --record.hammer;
  ++record.breakCount;
  record.breakItems.Add(index);
  // The blow has been counted by now, so UnderLimit means the number of the blow itself: with 3,
  // the third may find the key.
  const bool isFindKey = DrawKey(level, cellsLeft);
  ResData found;
  if (isFindKey)
    FinishLevel(level);
  else
    found = PayRandomReward(level, cellsLeft);

  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventTreasureHuntHammerUse, std::to_string(GetHammer()),
                                          std::to_string(isFindKey ? 1 : found.id), std::to_string(record.level()));
  // Sent at once and ahead of onChanged, so that listeners learn what this blow found before they
  // hear of the changed record. After a key, that record already belongs to the next level, with
  // no cell broken.
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::TREASURE_HUNT_ITEM_BREAK,
                                                       {index, isFindKey, found.id, found.count});
  onChanged();
  return true;
}

void TreasureHuntModel::AddDebugRows() {
  ActivityOf::AddDebugRows();
  const DebugRows::Category page{std::string(Info().debug.category)};
  auto add = [](int count) { UserData::Instance().AddRes(ResourceId::Hammer, count, ItemChangeReason::Debug); };
  page.Value<int>("SetHammer", "设置锤子", {this, &TreasureHuntModel::GetHammer}, add);  // an edit adds hammers
}

// The last cell has the key whatever the limit says, so that every level can be finished.
bool TreasureHuntModel::DrawKey(const Level& level, int cellsLeft) const {
  if (cellsLeft == 1) return true;
  // The chance is one among the cells left: with 7, 100 / 7 gives 14, and a draw from 0 to 14
  // finds the key. It grows with every blow that misses.
  return Saved().breakCount >= level.UnderLimit && Draw(1, cellsLeft);
}

ResData TreasureHuntModel::PayRandomReward(const Level& level, int cellsLeft) {
  // Holds places in the row, not item ids, so a reward that is listed twice can be found twice.
  std::vector<int> hidden;
  for (int i = 0; i < static_cast<int>(std::min(level.RandomReward.size(), level.RandomRewardCount.size())); ++i)
    if (!Saved().randomReward.Contains(i)) hidden.push_back(i);
  // With 3 rewards hidden among 6 cells the percentage is 50. Once there are no more cells than
  // hidden rewards it reaches 100, and the draw can't miss.
  if (hidden.empty() || !Draw(static_cast<int>(hidden.size()), cellsLeft)) return {};

  const auto place = static_cast<std::size_t>(Random::Pick(hidden));
  const auto reward = UserData::Instance().InPlaceOf({level.RandomReward[place], level.RandomRewardCount[place]});
  // Nothing can be given for this place, so it isn't marked as found and may be drawn again.
  if (reward.id < 1) return {};
  Edit().randomReward.Add(static_cast<int>(place));
  UserData::Instance().AddRes(reward, ItemChangeReason::TreasureHuntGet);
  return reward;
}

void TreasureHuntModel::FinishLevel(const Level& level) {
  auto& record = Edit();
  // Raised first, so that the comparison below sees the number of finished levels: of 3 levels,
  // the third key makes it 3 and ends the hunt.
  ++record.level;
  record.breakCount = 0;
  record.breakItems.Clear();
  record.randomReward.Clear();
  record.isFinish = record.level >= LevelCount();

  auto& wallet = UserData::Instance();
  // The level was passed in and isn't looked up again, since a lookup would now give the next one.
  wallet.AddRes(RewardsOf(level.FinishReward, level.FinishRewardCount), ItemChangeReason::TreasureHuntGet);
  if (record.isFinish) wallet.AddRes(FinalRewards(), ItemChangeReason::Debug);
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventTreasureHuntReward, std::to_string(record.level()));
}

// Only the picture of an award that the record already has, so it can be left out when the merge
// screen or the tile isn't in view.
void TreasureHuntModel::FlyHammer(const MergeTap& tap) {
  auto* screen = MergeMainController::Instance();
  const auto tile = Entries().GetDynamicEntry(kInStrip);
  if (!screen || !tile || !tile->ActiveInScene()) return;
  auto& flights = FlyGameObjectManager::Instance();
  const auto from = screen->Board().IndexToPosition(tap.index);
  flights.PerformFly(ResourceId::Hammer, Settings().HammerCount, from, tile->Position());
}

// --- Hooks ---

bool TreasureHuntModel::IsReady() const { return !Saved().isFinish && LevelCount() > 0; }

// Energy beyond what an award takes is not carried over.
void TreasureHuntModel::OnPaidTap(MergeTap& tap) {
  auto& record = Edit();
  // A tap costs 1 energy, doubled for each step of the frenzy: two steps make 1 << 2 = 4.
  record.energyCost += 1 << tap.doubleEnergyTimes;
  if (record.energyCost >= GetCastEnergy()) {
    record.energyCost = 0;
    // Counted after the comparison, since the limits ask for earlier awards: this one is paid for
    // at the old tier, and the next may take more.
    ++record.taskHummer;
    record.hammer = CountedOn(record.hammer, Settings().HammerCount);
    ReportHammers(Settings().HammerCount, "energy");
    FlyHammer(tap);
  }
  onChanged();
}

// Takes the hammers that come through UserData, such as those of the debug row. The number is a
// change and not a new total. Awards for energy don't pass here, as OnPaidTap writes them into the
// record itself.
void TreasureHuntModel::ChangeRes(int, int by, const ItemChangeReasonArgs&) {
  UpdateActivityState();  // a run that has just begun takes over the record first
  inSave_.hammer = CountedOn(inSave_.hammer, by);
  onChanged();
}

// With the hunt's window open, rewards fly to its hammer icon, otherwise to wherever the base
// sends them.
Ref<Node> TreasureHuntModel::FlyTarget(int id) const {
  auto* window = UIManager::Instance().GetOpenedWindowByPath(Info().mainWindow);
  return window ? window->GetItem("Root/Hammer/Icon") : ActivityOf::FlyTarget(id);
}

// A shop id that the table doesn't know gives a pack without goods, which is not the same as no
// answer.
std::optional<PackGoods> TreasureHuntModel::PackOf(int shopId, const Origin&) const {
  auto* pack = Tables().TreasureHuntStoreConfigList.First([=](auto& row) { return row.ShopId == shopId; });
  return pack ? PackGoods{.goods = RewardsOf(pack->RewardId, pack->RewardCount)} : PackGoods();
}

// Hammers that arrive when there is nothing left to dig would lapse unused, so they come as the energy that earns them.
Delivery TreasureHuntModel::PurchaseSuccess(const Purchase& purchase) {
  auto goods = purchase.origin.pack.goods;
  if (IsRunning()) {
    // The tables put the hammers first in a pack, so the front is what gets reported.
    ReportHammers(goods.front().count, "purchase");
  } else {
    // Where a hammer is worth 50 energy, 3 of them become 150. The other goods stay as they are.
    for (auto& good : goods)
      if (good.id == ResourceId::Hammer) good = {ResourceId::Energy, good.count * EnergyOfAHammer()};
  }
  // Comes after the exchange, so that listeners hear of what is really paid, and before the goods
  // are moved into the reward window.
  EventDispatcher::DispatchEvent(EventEnum::PURCHASE_SUCCESS_REWARD, {goods});
  auto shown = [] { EventDispatcher::DispatchEvent(EventEnum::TREASURE_HUNT_PURCHASE); };
  CommonRewardManager::Instance().PopCommonReward(std::move(goods), ItemChangeReason::Iap, shown);
  return Delivery::Done;
}

EntryState TreasureHuntModel::Entry(const ActivityInfo::Entry&) const {
  // An award sets the energy back to 0, so the number of awards goes along to tell one filling of
  // the bar from the next.
  const Progress energy{.have = Saved().energyCost, .need = GetCastEnergy(), .stage = Saved().taskHummer};
  return {.number = GetHammer(), .bar = energy, .reward = ResourceId::Hammer};
}

// A poster that can't join the hunt lists no prizes of its own; the others show what the last key
// brings.
std::optional<std::vector<ResData>> TreasureHuntModel::PrizesOf(const Poster& poster) const {
  if (poster.joins == Poster::Never) return std::nullopt;
  return FinalRewards();
}

void TreasureHuntModel::OnPosterSeen(const Poster& poster) {
  auto* window = UIManager::Instance().GetOpenedWindowByPath(poster.path);
  if (!window || poster.joins == Poster::Never) return;
  // The step needs its target before it is triggered, and the button exists only while the poster
  // is open.
  const auto button = window->GetItem("Root/Start/Button");
  Tutorial().RegisterTarget(GuideTargetType::TreasureHuntStart, button, {.topLayers = {button}});
  Tutorial().Trigger(GuideTriggerPosition::TreasureHuntStart);
}

// A step whose target has gone would hold up every popup.
void TreasureHuntModel::AfterPoster(const Poster& poster, bool byButton) {
  // Join finishes the step when the hunt is started. A poster that was closed in another way
  // leaves it open, and it ends here.
  if (Tutorial().IsTargetTypeGuide(GuideTargetType::TreasureHuntStart)) Tutorial().CloseCurrent(/*isInit=*/true);
  ActivityOf::AfterPoster(poster, byButton);
}
