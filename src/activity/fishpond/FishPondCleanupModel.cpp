#include "activity/fishpond/FishPondCleanupModel.h"

#include "activity/fishpond/UIStoreFishPondCleanBundleItem.h"
#include "activity/kit/UIActivityMessageController.h"
#include "app/UserData.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/DebugRows.h"
#include "merge/MergeMainController.h"
#include "sdk/ConfigurationController.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "store/payments/StoreModel.h"
#include "ui/UIManager.h"

namespace {

using Line = FishPondCleanupModel::Line;
constexpr int kSide = FishPondCleanupModel::kSide, kCells = FishPondCleanupModel::kCells;
constexpr int kCleared = 1;  // the state of a cell

// The analytics know the first three kinds by these numbers.
enum class LineKind { Column = 1, Row, MainDiagonal, OtherDiagonal, WholeBoard };

struct KindOfLine {
  LineKind kind;
  Line cells;
};

Line Stride(int first, int step, int count = kSide) {
  Line cells;
  for (int i = 0; i < count; ++i) cells.push_back(first + i * step);
  return cells;
}

// In the order in which they pay.
std::vector<KindOfLine> LinesThrough(int index) {
  const int column = index % kSide;
  std::vector<KindOfLine> lines{{LineKind::Column, Stride(column, kSide)},
                                {LineKind::Row, Stride(index - column, 1)},
                                {LineKind::MainDiagonal, Stride(0, kSide + 1)},
                                {LineKind::OtherDiagonal, Stride(kSide - 1, kSide - 1)},
                                {LineKind::WholeBoard, Stride(0, 1, kCells)}};
  std::erase_if(lines, [=](auto& line) { return std::ranges::count(line.cells, index) == 0; });
  return lines;
}

std::vector<ResData> RewardsFor(LineKind kind, const FishPondCleanup::Config& row) {
  switch (kind) {
    case LineKind::Column:
    case LineKind::Row: return RewardsOf(row.RowReward, row.RowRewardCount);
    case LineKind::WholeBoard: return RewardsOf(row.FullReward, row.FullRewardCount);
    default: return RewardsOf(row.DiagonalsReward, row.DiagonalsRewardCount);
  }
}

FishPondCleanupConfigManager& Tables() { return FishPondCleanupConfigManager::Instance(); }

const FishPondCleanup::Board* CellRow(int level, int index) {
  return Tables().FishPondCleanupBoardList.First([=](auto& row) { return row.Level == level && row.Index == index; });
}

bool LiesOnMainBoard(int item) {
  return MergeManager::Instance().GetMergeItemCounts(MergeBoardEnum::Main).contains(item);
}

void RefreshMarks() {
  if (auto* screen = MergeMainController::Instance()) screen->Board().RefreshAllGridState();
}

void Report(GameEventType type, int number, const std::string& more = {}) {
  GameBIManager::Instance().SendGameEvent(type, std::to_string(number), more);
}

void ReportItem(MergeEventType type, int item) {
  if (auto* row = MergeConfigManager::Instance().GetItemConfig(item))
    GameBIManager::Instance().SendMergeEvent(
        {.type = type, .itemAId = item, .itemALevel = row->Level, .isChange = true});
}

void Pay(const std::vector<ResData>& rewards) {
  for (auto& reward : rewards) {
    UserData::Instance().AddRes(reward, ItemChangeReason::GarageCleanGet, /*isEvent=*/false);
    if (UserData::IsResource(reward.id)) continue;
    const int pieces = UserData::Payable(reward).count;
    for (int i = 0; i < pieces; ++i) ReportItem(MergeEventType::MergeChangeReasonFishbondCleanupGet, reward.id);
  }
}

ActivityInfo Row() {
  using namespace UINameConst;
  return {.guid = "OPS_EVENT_TYPE_FISHPOND_CLEANUP",
          .unlock = FuncUnlockType::FishPondCleanup,
          .tables = &Tables(),
          .mainWindow = UIFishPondCleanupMain,
          .entries = {{.key = "Dc_HomeFishPondCleanup",
                       .place = EntryPlace::HomeLeft,
                       .path = "Activity/FishPondCleanup/DynamicHome_FishPondCleanup"},
                      {.key = "Dc_GameFishPondCleanup",
                       .place = EntryPlace::Strip,
                       .path = "Activity/FishPondCleanup/DynamicGame_FishPondCleanup"}},
          .posters = {{.path = UIPopupFishPondCleanupStart, .joins = ActivityInfo::Poster::AtEveryClosing},
                      {.path = UIPopupFishPondCleanupHelp}},
          .popups = {{.step = "UIPopupFishPondCleanupStartController.CanShowUI",
                      .path = UIPopupFishPondCleanupStart,
                      .audience = ActivityInfo::Popup::NotJoined,
                      .onceADay = "FishPondCleanupStart"}},
          .owns = {.products = {ShopProductType::FishPondCleanBundle}},
          .debug = {.category = "鱼塘",  // fish pond
                    .reset = {.name = "RestFishPondClean", .label = "重置仓库整理", .closes = false},
                    .end = {.name = "FishPondCleanSetEnd", .label = "倒计时10秒"}}};
}

}  // namespace

FishPondCleanupModel::FishPondCleanupModel()
    : ActivityOf(StorageManager::Instance().GetStorage<StorageHome>().fishPondCleanup, Row()) {
  onChanged += &RefreshMarks;
}

// --- Boards ---

const FishPondCleanupModel::Board& FishPondCleanupModel::GetBoard(int level) const {
  static const Board blank;
  return level >= 0 && level < BoardCount() ? *Saved().boards[static_cast<std::size_t>(level)] : blank;
}

const FishPondCleanup::Config& FishPondCleanupModel::GetFishPondCleanupConfigByLevel() const {
  static const FishPondCleanup::Config blank;
  auto* found = Tables().FishPondCleanupConfigList.First([this](auto& row) { return row.Level == GetCleanupLevel(); });
  return found ? *found : blank;
}

int FishPondCleanupModel::UnlockPrice() const {
  auto& price = GetFishPondCleanupConfigByLevel().UnlockConsume;
  return price.size() > 1 ? price[1] : 0;
}

bool FishPondCleanupModel::IsActivityFinish(const StorageFishPondCleanup& record) {
  return record.level > 0 && record.level >= static_cast<int>(record.boards.size());
}

// --- Cells ---

int FishPondCleanupModel::ItemOf(const Board& board, int index) {
  const auto place = static_cast<std::size_t>(index);
  return place < board.items.size() ? board.items[place]->id() : 0;
}

bool FishPondCleanupModel::IsCleared(const Board& board, int index) {
  const auto place = static_cast<std::size_t>(index);
  return place < board.items.size() && board.items[place]->state == kCleared;
}

int FishPondCleanupModel::ClearedCount(const Board& board) {
  return static_cast<int>(std::ranges::count_if(board.items, [](auto& cell) { return cell->state == kCleared; }));
}

int FishPondCleanupModel::GetFishTokenCount(int index) const {
  auto* row = CellRow(GetCleanupLevel(), index);
  return row ? row->Fishpondtoken : 0;
}

bool FishPondCleanupModel::IsHave(int itemId) const { return IsPretendingItems() || LiesOnMainBoard(itemId); }

bool FishPondCleanupModel::IsPlayable(int index) const {
  auto& board = GetBoard();
  return IsRunning() && board.isReveal && board.isStart && ItemOf(board, index) != 0 && !IsCleared(board, index);
}

std::vector<Line> FishPondCleanupModel::GetLine(int index) const {
  std::vector<Line> lines;
  for (auto& line : LinesThrough(index)) {
    if (!Completes(index, line.cells)) continue;
    if (line.kind == LineKind::WholeBoard) lines.clear();
    lines.push_back(line.cells);
  }
  return lines;
}

std::vector<ResData> FishPondCleanupModel::GetTurnInReward(int index) const {
  const int number = GetCleanupLevel() + 1;
  Report(GameEventType::GameEventFishbondCleanSubmit, number, std::to_string(ItemOf(GetBoard(), index)));
  std::vector<ResData> rewards;
  if (auto* row = CellRow(GetCleanupLevel(), index)) rewards = RewardsOf(row->UnlockReward, row->UnlockRewardCount);
  for (auto& line : LinesThrough(index)) {
    if (!Completes(index, line.cells)) continue;
    const auto more = RewardsFor(line.kind, GetFishPondCleanupConfigByLevel());
    rewards.insert(rewards.end(), more.begin(), more.end());
    if (line.kind <= LineKind::MainDiagonal)
      Report(GameEventType::GameEventFishbondCleanBinggo, number, std::to_string(static_cast<int>(line.kind)));
  }
  return rewards;
}

// --- Playing ---

void FishPondCleanupModel::Join() {
  Edit().isShowStart = true;
  onChanged();
}

void FishPondCleanupModel::RevealBoard() {
  if (!IsRunning() || GetBoard().isReveal) return;
  EditBoard().isReveal = true;
  Report(GameEventType::GameEventFishbondCleanTapReceal, GetCleanupLevel());
  onChanged();
}

bool FishPondCleanupModel::UnlockLevel() {
  if (!IsRunning() || GetBoard().isStart) return true;
  auto& wallet = UserData::Instance();
  if (!wallet.CanAfford(ResourceId::Diamond, UnlockPrice())) return false;
  EditBoard().isStart = true;
  wallet.ConsumeRes(ResourceId::Diamond, UnlockPrice(), ItemChangeReason::FishbondCleanConsume);
  onChanged();
  return true;
}

void FishPondCleanupModel::TurnIn(int index, bool isUseToken) {
  if (!IsPlayable(index)) return;
  const bool isPaid = TakePayment(index, isUseToken);
  if (!isPaid) return;

  const auto rewards = GetTurnInReward(index);
  const auto lines = GetLine(index);
  auto& board = EditBoard();
  board.items[static_cast<std::size_t>(index)]->state = kCleared;
  const bool isLevelFinished = ClearedCount(board) == static_cast<int>(board.items.size());
  if (isLevelFinished) FinishLevel();
  Pay(rewards);

  auto& events = EventDispatcher::Instance();
  events.DispatchEventImmediately(EventEnum::FishPond_CLEANUP_TURNIN, {MergeBoardEnum::Main, index, rewards, lines});
  if (isLevelFinished) events.DispatchEventImmediately(EventEnum::FishPond_CLEANUP_LevelFinish, {MergeBoardEnum::Main});
  if (IsActivityFinish(Saved())) events.DispatchEvent(EventEnum::FishPond_CLEANUP_Finish);
  onChanged();
}

void FishPondCleanupModel::ShowEndPopup(StorageFishPondCleanup& record) {
  record.isActivityEnd = true;
  int cleared = 0;
  for (auto& board : record.boards) cleared += ClearedCount(*board);
  Report(GameEventType::GameEventFishbondCleanEndData, cleared);
  const auto text = IsActivityFinish(record) ? "ui_cleanup_desc14" : "ui_cleanup_desc9";
  UIActivityMessageController::Show(UINameConst::UIPopupFishPondCleanupEnd, {.text = text});
}

void FishPondCleanupModel::AddDebugRows() {
  ActivityOf::AddDebugRows();
  const DebugRows::Category page{std::string(Info().debug.category)};
  isHaveAll_ = page.Input<bool>("IsHaveAll", "忽略物品");  // ignore the items
  auto get = [] { return UserData::Instance().GetRes(ResourceId::Fishpond_token); };
  auto set = [](int count) { UserData::Instance().SetRes(ResourceId::Fishpond_token, count, {}); };
  page.Value<int>("Fishpond_token", "修改鱼塘锩", get, set).priority = -10;  // the tokens
}

bool FishPondCleanupModel::Completes(int index, const Line& line) const {
  return std::ranges::all_of(line, [&](int cell) { return cell == index || IsCleared(GetBoard(), cell); });
}

bool FishPondCleanupModel::IsPretendingItems() const {
  return *isHaveAll_ && ConfigurationController::Instance().version == VersionStatus::DEBUG;
}

bool FishPondCleanupModel::TakePayment(int index, bool isUseToken) {
  if (isUseToken) {
    const ResData price{ResourceId::Fishpond_token, GetFishTokenCount(index)};
    if (!UserData::Instance().CanAfford(price)) return false;
    UserData::Instance().ConsumeRes(price, ItemChangeReason::Debug);
    return true;
  }
  const int item = ItemOf(GetBoard(), index);
  MergeManager::Counts one;
  one[item] = 1;
  const bool isTaken = MergeManager::Instance().ConsumeRequirement(one, MergeBoardEnum::Main);
  if (isTaken) ReportItem(MergeEventType::MergeChangeReasonFishbondCleanupConsume, item);
  return isTaken || IsPretendingItems();
}

void FishPondCleanupModel::FinishLevel() {
  auto& record = Edit();
  ++record.level;
  if (IsActivityFinish(record)) record.isActivityEnd = true;
  Report(GameEventType::GameEventFishbondCleanReward, record.level);
}

bool FishPondCleanupModel::IsCanGet() const {
  auto isAtHand = [](auto& cell) { return cell->state != kCleared && LiesOnMainBoard(cell->id); };
  return IsJoined() && std::ranges::any_of(GetBoard().items, isAtHand);
}

// --- Hooks ---

// New tables come only together with new times. The boards are made once, as far as the tables are complete.
void FishPondCleanupModel::OnTimesChanged(StorageFishPondCleanup& record) {
  if (!record.boards.empty()) return;
  for (auto& row : Tables().FishPondCleanupConfigList) {
    const int level = static_cast<int>(record.boards.size());
    const auto board = std::make_shared<Board>();
    board->isStart = row.UnlockConsume.size() <= 1;
    for (int index = 0; index < kCells; ++index) {
      auto* cell = CellRow(level, index);
      if (!cell) return Log::Warning("Board {0} of the pond lacks cell {1}", level, index);
      board->items.AddNew()->id = cell->ItemId;
    }
    record.boards.Add(board);
  }
}

// The end of a run has no window: it is only noted.
void FishPondCleanupModel::OnSecond() {
  for (auto* record : Ended())
    if (record->isShowStart) record->isActivityEnd = true;
}

bool FishPondCleanupModel::WantsItem(int item) const {
  auto asks = [item](auto& cell) { return cell->state != kCleared && cell->id == item; };
  return GetBoard().isReveal && std::ranges::any_of(GetBoard().items, asks);
}

EntryState FishPondCleanupModel::Entry(const ActivityInfo::Entry& entry) const {
  return {.isShown = entry.place != EntryPlace::Strip || IsJoined(),
          .hasRedPoint = IsCanGet(),
          .bar = Progress{.have = ClearedCount(GetBoard()), .need = kCells, .stage = GetCleanupLevel()}};
}

std::optional<std::vector<ResData>> FishPondCleanupModel::PrizesOf(const Poster& poster) const {
  auto& rows = Tables().FishPondCleanupConfigList;
  if (poster.joins == Poster::Never || rows.empty()) return std::nullopt;
  return RewardsFor(LineKind::WholeBoard, rows[rows.size() - 1]);
}

void FishPondCleanupModel::OnPosterSeen(const Poster& poster) {
  auto* window = UIManager::Instance().GetOpenedWindowByPath(poster.path);
  if (poster.joins == Poster::Never || window == reportedPoster_.get()) return;
  reportedPoster_ = window;
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventFishbondCleanParticipate);
}

std::optional<PackGoods> FishPondCleanupModel::PackOf(int shopId, const Origin&) const {
  return PackGoods{.goods = StoreModel::GoodsOfBundle(shopId)};
}

Delivery FishPondCleanupModel::PurchaseSuccess(const Purchase& purchase) {
  if (auto* record = RecordOf(purchase.origin.activityId)) ++record->packBuyCount;
  StoreModel::HandOverBundle(purchase.origin.pack.goods);
  EventDispatcher::DispatchEvent(EventEnum::FishPond_CLEANUP_PURCHASE_REFRESH);
  onChanged();
  return Delivery::Done;
}

void FishPondCleanupModel::AddShopCells(Node& parent) {
  if (IsRunning() && StoreHooks::Instance().TakesMoney()) UIStoreFishPondCleanBundleItem::AddAll(parent, *this);
}
