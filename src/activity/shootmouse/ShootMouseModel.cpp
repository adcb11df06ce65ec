/*
 * Keeps the rules of the butterfly workshop, whose state lives in a saved record. Paid taps draw
 * items into a queue for the event's own merge board. Each shot picks a mouse, gives its prize if
 * that is still there, and counts both towards the round and towards the current stage. A full
 * stage may queue one more item. Shooting doesn't end a round: CheckFinish() is a step of its own
 * that clears the round's state and leaves the stages alone.
 */
#include "activity/shootmouse/ShootMouseModel.h"

#include <numeric>

#include "app/SceneFsm.h"
#include "engine/core/Random.h"
#include "framework/DebugRows.h"
#include "merge/MergeMainController.h"
#include "merge/MergeNeighbours.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UINameConst.h"
#include "ui/guide/Guide.h"

namespace {

// Names the strip's entry in the row below and is where items from paid taps fly to, so both must
// use the same key.
constexpr std::string_view kInStrip = "Dc_GameShootMouse";

ShootMouseConfigManager& Tables() { return ShootMouseConfigManager::Instance(); }

ActivityInfo Row() {
  return {
      .guid = "OPS_EVENT_TYPE_BUTTERFLY_WORKSHOP",
      .unlock = FuncUnlockType::ShootMouse,
      .tables = &Tables(),
      .mainWindow = UINameConst::UIShootMouseMain,
      .entries = {{.key = "Dc_HomeShootMouse",
                   .place = EntryPlace::HomeLeft,
                   .path = "Activity/ShootMouse/DynamicHome_ShootMouse",
                   .guide = GuideTargetType::ButterFlyWorkShopStart},
                  {.key = kInStrip, .place = EntryPlace::Strip, .path = "Activity/ShootMouse/DynamicGame_ShootMouse"}},
      .posters = {{.path = UINameConst::UIShootMouseHelp}},
      .popups = {{.step = "ShootMouseModel.CanShowUI",
                  .path = UINameConst::UIShootMouseMain,
                  .onceADay = "ShootMouse"}},
      .owns = {.products = {ShopProductType::ShootMouse}},
      .guides = {4102, 4103, 4104, 4105, 4106},
      .debug = {.category = "打地鼠活动",
                .reset = {.name = "ResetButterflyWorkShop", .label = "重置"},
                .end = {.name = "ButterflyWorkShopSetEnd", .label = "活动倒计时10秒"}}};
}

// Drops all other slots, unless none is preferred.
void Prefer(std::vector<int>& slots, auto isPreferred) {
  // The list thus never runs empty here: of {1, 2, 3} with only 2 preferred {2} is left, with none
  // preferred all three.
  if (std::ranges::any_of(slots, isPreferred)) std::erase_if(slots, std::not_fn(isPreferred));
}

}  // namespace

ShootMouseModel::ShootMouseModel()
    : BoardActivity(StorageManager::Instance().GetStorage<StorageHome>().shootMouse, MergeBoardEnum::ShootMouse,
                    Row()) {}

// IsReady() answers false while this table has no row.
const ShootMouse::ShootMouseConfig& ShootMouseModel::Config() { return FirstRowOf(Tables().ShootMouseConfigList); }

void ShootMouseModel::Join() {
  // OpenPopup() calls this each time, so a second call must not reset a board that is already in
  // play.
  if (!IsRunning() || IsJoined()) return;
  Edit().isStart = true;
  MergeManager::Instance().ResetBoard(BoardId());
  onChanged();
}

// --- Mice ---

std::vector<ResData> ShootMouseModel::Prizes() const { return RewardsOf(Config()); }

// A slot in several groups takes the first one's id, a slot in none takes 1.
int ShootMouseModel::GetButterFlyType(int slot) const {
  for (auto& group : Tables().ShootMouseRewardConfigList)
    if (group.Reward.Has(slot)) return group.Id;
  return 1;
}

// The round draws its line at the first shot.
const ShootMouse::ShootMouseRewardConfig* ShootMouseModel::GroupOfShot() {
  auto& record = Edit();
  auto& lines = Tables().ShootMouseRandomConfigList;
  // 0 means not drawn yet. The id is saved, so the round keeps its line after a restart.
  if (record.randomLine == 0 && !lines.empty())
    record.randomLine = lines[static_cast<std::size_t>(Random::Range(0, static_cast<int>(lines.size())))].Id;
  auto* line = lines.Find(record.randomLine);
  const auto shot = static_cast<std::size_t>(record.maxUnlockLevel());
  // The counter holds the shots already made this round, so it is the index of the coming one.
  // With an order of {2, 1, 3} the first shot goes to group 2, and from the fourth on there is no
  // group.
  return line && shot < line->Order.size() ? Tables().ShootMouseRewardConfigList.Find(line->Order[shot]) : nullptr;
}

// A mouse of the shot's group: one that still holds its prize, if there is any.
int ShootMouseModel::GetRandomIndex() {
  std::vector<int> slots(Prizes().size());
  std::iota(slots.begin(), slots.end(), 1);
  // The group comes before the claims. With five prizes and group {2, 4}, slot 2 claimed, the
  // slots shrink to {2, 4} and then {4}. With both claimed {2, 4} stays, and the shot hits a mouse
  // of the right group without a prize. The other way round it would leave the group.
  if (auto* group = GroupOfShot()) Prefer(slots, [group](int slot) { return group->Reward.Has(slot); });
  Prefer(slots, [this](int slot) { return !IsClaimed(slot); });
  return Random::Pick(slots);
}

// --- Stages ---

// After the last row come those that loop, or without any the last row again.
const ShootMouse::StageRewardConfig* ShootMouseModel::GetStageRewardConfig() const {
  auto& rows = Tables().StageRewardConfigList;
  if (rows.empty()) return nullptr;
  const auto stage = static_cast<std::size_t>(Saved().stage());
  if (stage < rows.size()) return &rows[stage];
  std::vector<const ShootMouse::StageRewardConfig*> loop;
  for (auto& row : rows)
    if (row.Loop) loop.push_back(&row);
  // With five rows of which the last two loop, stages 5, 6 and 7 take the first, second and first
  // looping row.
  return loop.empty() ? &rows[rows.size() - 1] : loop[(stage - rows.size()) % loop.size()];
}

Progress ShootMouseModel::StageProgress() const {
  auto* row = GetStageRewardConfig();
  return {.have = Saved().stageStore, .need = row ? row->Score : 0, .stage = Saved().stage};
}

int ShootMouseModel::StageItem() const {
  auto* row = GetStageRewardConfig();
  // Only the first id counts, and an id without a merge item gives 0, so nothing unknown gets into
  // the queue.
  const bool hasItem = row && !row->RewardId.empty() && MergeConfigManager::Instance().GetItemConfig(row->RewardId[0]);
  return hasItem ? row->RewardId[0] : 0;
}

// Answers with the item that it has queued, or 0.
int ShootMouseModel::FinishFullStage() {
  // A stage needs at least one shot, so a second call in a row can't finish the next one as well.
  if (Saved().stageStore == 0 || !GetStageRewardConfig() || !StageProgress().IsFull()) return 0;
  // Read before the stage moves on, as StageItem() answers for the current one. The shots then
  // start from 0, with no surplus carried over.
  const int item = StageItem();
  auto& record = Edit();
  if (item != 0) record.unSetItems.Add(item);
  record.stageStore = 0;
  ++record.stage;
  return item;
}

// --- Playing ---

std::optional<ShootMouseModel::Shot> ShootMouseModel::Shoot() {
  if (!IsRunning() || Prizes().empty()) return std::nullopt;
  auto& record = Edit();
  // Picked before the counters rise, since the group depends on the shots made so far.
  Shot shot{.slot = GetRandomIndex()};
  if (!IsClaimed(shot.slot)) {
    record.claimedItem.Add(shot.slot);
    // Slots count from 1, the prizes from 0.
    shot.prize = {Prizes()[static_cast<std::size_t>(shot.slot - 1)]};
  }
  ++record.maxUnlockLevel;
  ++record.stageStore;
  // Taken after the shot is counted but before a full stage is reset, so the caller can show 5 of
  // 5 instead of 0 of the next stage.
  shot.stage = StageProgress();
  // Afterwards StageItem() would already name the next stage's item.
  const auto itemOfStage = std::to_string(StageItem());
  shot.stageItem = FinishFullStage();
  for (auto& prize : shot.prize) UserData::Instance().AddRes(prize, ItemChangeReason::ButterFlyGet, /*isEvent=*/false);

  auto& analytics = GameBIManager::Instance();
  const GameBIManager::Extras round{{"round", std::to_string(Round())}};
  if (shot.prize.empty())
    analytics.SendGameEvent(GameEventType::GameEventButterflyUse, "0", {}, {}, round);
  else
    analytics.SendGameEvent(GameEventType::GameEventButterflyUse, "1", std::to_string(record.stage), itemOfStage,
                            round);
  return shot;
}

bool ShootMouseModel::CheckFinish() {
  // With nothing claimed no round ends, so a call right after a finish answers false and doesn't
  // skip a round.
  if (Saved().claimedItem.empty() || !IsFinish()) return false;
  auto& record = Edit();
  ++record.level;
  record.claimedItem.Clear();
  // Makes the next shot draw a new line. The stage and its shots are kept, so stages run on across
  // rounds.
  record.randomLine = 0;
  record.maxUnlockLevel = 0;
  onChanged();
  return true;
}

// With weights 30 and 20 out of 100, a draw of 35 falls to 5 and then to -15, which picks the
// second item. A draw of 70 is still 20 after both and brings nothing.
int ShootMouseModel::DrawProduct(int draw, int doublings) {
  auto& items = MergeConfigManager::Instance();
  auto& config = Config();
  const MergeItem* item = nullptr;
  for (std::size_t i = 0; i < std::min(config.Weight.size(), config.OutPut.size()) && draw >= 0; ++i) {
    draw -= config.Weight[i];
    if (draw < 0) item = items.GetItemConfig(config.OutPut[i]);
  }
  if (!item) return 0;
  for (int i = 0; i < doublings; ++i)
    if (auto* next = items.GetItemConfig(item->Next_level)) item = next;
  return item->Id;
}

// --- Hooks ---

bool ShootMouseModel::IsReady() const { return !Tables().ShootMouseConfigList.empty(); }

void ShootMouseModel::OnPeriodBegun(StorageShootMouse& record) {
  for (int level : Config().InitItems) EnqueueLevel(record, level);
}

void ShootMouseModel::OnPaidTap(MergeTap& tap) {
  const int item = DrawProduct(Random::Range(0, Config().MaxWeight), tap.doubleEnergyTimes);
  if (item == 0) return;
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventButterflyGet);
  // Queued before the flight begins, so an animation that is cut short loses nothing.
  Edit().unSetItems.Add(item);
  auto* screen = MergeMainController::Instance();
  // Without the merge screen there is no tile to start from, so the default position serves.
  const auto from = screen ? screen->Board().IndexToPosition(tap.index) : Vec3();
  Tasks::Start(this, FlyIn({.entry = kInStrip, .item = item, .from = from}));
}

std::optional<PackGoods> ShootMouseModel::PackOf(int shopId, const Origin&) const {
  auto* pack = Tables().ShootMousePackageConfigList.First([=](auto& row) { return row.ShopId == shopId; });
  return pack ? PackGoods{.goods = pack->Goods()} : PackGoods();
}

Delivery ShootMouseModel::PurchaseSuccess(const Purchase& purchase) {
  auto& goods = purchase.origin.pack.goods;
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventButterflyPurchase,
                                          std::to_string(goods.front().count), "purchase");
  // Goods and run id come from the purchase itself, so a table changed since the payment began
  // doesn't alter what is handed over.
  HandOver(goods, RecordOf(purchase.origin.activityId), ItemChangeReason::Iap);
  return Delivery::Done;
}

EntryState ShootMouseModel::Entry(const ActivityInfo::Entry& entry) const {
  // The strip shows its entry only once the event is joined, other places show theirs regardless.
  return {.isShown = entry.place != EntryPlace::Strip || IsJoined(), .number = UnSetItemsCount()};
}

// The check itself starts the event. The first time, the tutorial points at the entry instead of the window opening.
bool ShootMouseModel::OpenPopup(const Popup& popup) {
  // Comes before the question whether the popup is due, so the event starts also when no window
  // opens.
  Join();
  const bool mayGuide = SceneFsm::Instance().IsInSceneHome() && !Tutorial().IsShowingGuide();
  const bool isGuided = mayGuide && Tutorial().Trigger(GuideTriggerPosition::ButterFlyWorkShopStart);
  if (isGuided || !BoardActivity::IsDue(popup)) return false;
  return BoardActivity::OpenPopup(popup);
}

// --- For the debug panel ---

void ShootMouseModel::Clear() {
  MergeManager::Instance().ResetBoard(BoardId());
  BoardActivity::Clear();
}

void ShootMouseModel::AddDebugRows() {
  BoardActivity::AddDebugRows();
  const DebugRows::Category page{std::string(Info().debug.category)};
  const auto level = page.Input<int>("ButterflyItemLevel", "设置棋子等级");  // the item's level
  auto give = [=, this] {
    // The level is read when the command runs, not when the row is added.
    if (IsRunning()) EnqueueLevel(Edit(), *level);
    onChanged();
  };
  page.Command("GetButterflyItem", "获取该等级的活动棋子", {this, give});  // get an item of that level
}
