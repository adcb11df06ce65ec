/*
 * Carries the watermelon event through a run and its aftermath. Finished orders put melons into a
 * queue in the run's record, from where they go onto the event's board; new items and merges there
 * pay rewards, and drops without room join a queue of their own. Each change of the board renews a
 * tally of the rewards lying on it. After the end that tally, the waiting drops and an unfetched
 * gift are added up for the end poster and paid, and the record is then cleared so that nothing is
 * paid twice. Saved() reads the current record and Edit() changes it.
 */
#include "activity/watermelon/SummerWatermelonModel.h"

#include "config/ABTestManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "engine/core/Random.h"
#include "framework/DebugRows.h"
#include "merge/MergeEvent.h"
#include "net/APIManager.h"
#include "orders/BaseOrderController.h"
#include "orders/OrderConfigManager.h"
#include "orders/OrderHooks.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UINameConst.h"
#include "ui/guide/Guide.h"

namespace {

constexpr std::string_view kInStrip = "Dc_GameWatermellonThree", kGiftEntry = "Dc_HomeWatermellonGiftThree";
constexpr std::string_view kStart = UINameConst::UIPopupSummerWatermelonThreeStart;
constexpr std::string_view kGift = UINameConst::UIPopupSummerWatermelonThreeGift;
constexpr std::string_view kEnd = UINameConst::UIPopupSummerWatermelonThreeEnd;
constexpr std::string_view kEmptyEnd = "Activity/SummerWatermelonNormalThree/UIPopupSummerWatermelonEmptyEnd";
constexpr auto kItemEvent = MergeEventType::MergeChangeReasonSummerTwoGet;

SummerWatermelonThreeConfigManager& Tables() { return SummerWatermelonThreeConfigManager::Instance(); }
MergeManager& Boards() { return MergeManager::Instance(); }
GameBIManager& Analytics() { return GameBIManager::Instance(); }
auto& Records() { return StorageManager::Instance().GetStorage<StorageHome>().summerWatermelon3; }

// Describes the event to BoardActivity. Some keys and paths are compared again further down:
// kGiftEntry in Entry and OnEntryTap, kGift in OpenPopup, and kStart and kEnd in the poster
// methods. They have to stay the same constants in both places. Of the two end posters, ShowEnd
// opens kEnd when something is left to pay and kEmptyEnd when nothing is.
ActivityInfo Row() {
  const std::vector<std::string_view> overTheBoard{UINameConst::UISummerWatermelonThreeReward,
                                                   UINameConst::UIPopupSummerWatermelonThreelustrated};
  return {.guid = "OPS_EVENT_TYPE_SUMMER_WATERMELON_3",
          .unlock = FuncUnlockType::SummerWatermelonThree,
          .tables = &Tables(),
          .mainWindow = UINameConst::UIPopupSummerWatermelonThreeMain,
          .entries = {{.key = "Dc_HomeWatermellonThree",
                       .place = EntryPlace::HomeLeft,
                       .path = "Activity/SummerWatermelonNormalThree/DynamicHome_SummerWatermelonNormal"},
                      {.key = kInStrip,
                       .place = EntryPlace::Strip,
                       .path = "Activity/SummerWatermelonNormalThree/DynamicGame_SummerWatermelonNormal"},
                      {.key = kGiftEntry,
                       .place = EntryPlace::HomeRight,
                       .path = "Activity/SummerWatermelonNormalThree/DynamicHome_SummerWatermelonGift"}},
          .posters = {{.path = kStart, .joins = ActivityInfo::Poster::AtEveryClosing},
                      {.path = UINameConst::UIPopupSummerWatermelonThreeGiftHelp},
                      {.path = kEnd, .isEnd = true},
                      {.path = kEmptyEnd, .isEnd = true}},
          .popups = {{.step = "SummerWatermelonModel.CanShowStartView", .path = kStart, .onlyAtHome = true},
                     {.step = "SummerWatermelonModel.CanShowPackagePopupEachDay",
                      .path = kGift,
                      .onceADay = "SummerWatermelonPackage3"}},
          .owed = {.step = "SummerWatermelonModel.CanShowUnCollectRewardsUI",
                   .reason = ItemChangeReason::SummerTwoGet,
                   .itemEvent = kItemEvent,
                   .waitsFor = overTheBoard},
          .owns = {.products = {ShopProductType::SummerWatermelonThree}},
          .guides = {3550, 3551, 3552},
          .debug = {.category = "合成宠物活动",
                    .reset = {.name = "ResetSummerWatermelonThree", .label = "重置宠物活动"},
                    .end = {.name = "SummerWatermelonThreeSetEnd", .label = "设置活动倒计时10s"}}};
}

// Items of energy, diamonds and coins count as what they are worth.
ResData WorthOf(const ResData& items) {
  // The config is used without a check for null, so items must have passed through Owed, which
  // drops ids without one. Items of type exp are kept as they are. For others the worth of a
  // single piece is multiplied: two gems worth 3 diamonds each become 6 diamonds.
  if (MergeConfigManager::Instance().GetItemConfig(items.id)->Type == MergeItemType::exp) return items;
  const auto each = FlyGameObjectManager::MergeToResource({items.id, 1});
  return {each.id, each.count * items.count};
}

// Keeps one entry for each id, in the order of first appearance. Adding 10 energy, 3 diamonds and
// 10 energy gives 20 energy and then 3 diamonds.
void AddUp(std::vector<ResData>& sum, const ResData& more) {
  const auto same = std::ranges::find(sum, more.id, &ResData::id);
  if (same == sum.end())
    sum.push_back(more);
  else
    same->count += more.count;
}

}  // namespace

SummerWatermelonModel::SummerWatermelonModel()
    : BoardActivity(Records(), MergeBoardEnum::SummerWatermelonThreeMin, Row()) {
  // The start grid is given as a function, so the cells are read from the tables when a board is
  // set up and not while this constructor runs.
  MergeManager::SetStartGrid(BoardId(), [] {
    auto& cells = Tables().BigBoardGridThreeList;
    return std::vector<Merge::BoardGrid>(cells.begin(), cells.end());
  });
  // The event tells of changes on other boards as well, so CountRewardsOnBoard compares the board
  // id itself.
  EventDispatcher::Instance().AddEvent<EventMergeBoardRefresh>({this, &SummerWatermelonModel::CountRewardsOnBoard});
}

int SummerWatermelonModel::GetLineId(MelonLine line) {
  return line == MelonLine::Main ? Tables().Settings().LineId : Tables().Settings().LineIdChild;
}

const MergeConfigManager::Items& SummerWatermelonModel::ItemsOf(MelonLine line) {
  return MergeConfigManager::Instance().GetMergeInLineItems(GetLineId(line));
}

bool SummerWatermelonModel::IsOfSecondLine(int item) {
  return std::ranges::count(ItemsOf(MelonLine::Second), item, &MergeItem::Id) > 0;
}

// Drops from merges stand before melons from orders. DropNext relies on this same order, as it has
// to remove the item that is first here.
std::vector<int> SummerWatermelonModel::Waiting() const {
  auto waiting = Saved().unSetRewards();
  waiting.insert(waiting.end(), Saved().unSetItems.begin(), Saved().unSetItems.end());
  return waiting;
}

void SummerWatermelonModel::DropNext() {
  auto& record = Edit();
  // Something must be waiting when this is called, for the first element is removed without a
  // check.
  auto& queue = record.unSetRewards.empty() ? record.unSetItems : record.unSetRewards;
  queue.RemoveAt(0);
}

void SummerWatermelonModel::OnPeriodBegun(Record& record) {
  // Board and book are shared by successive runs, while the record is new, so they have to be
  // emptied by hand.
  ResetIllustrated();
  record.isABTest = ABTestManager::Instance().IsABTestSummerWatermelon3Gift();
  // GetCurrentPackage looks for the package row with this group.
  record.group = 1;
  for (int level : Tables().Settings().InitItems) EnqueueLevel(record, level);
  // The ids with a first-time row are noted in the record as the event's own items. Owed leaves
  // them out, so melons and treats on the board aren't paid at the end. The check keeps an id from
  // being entered twice.
  for (auto& row : Tables().SummerWatermelonThreeFirstTimeRewardConfigList)
    if (!record.mergeItems.Contains(row.Id)) record.mergeItems.Add(row.Id);
}

// --- Orders ---

ResData SummerWatermelonModel::GetOrderRewardCardId(const StorageOrderItem& order) {
  // The bounds in OrderPriceMax are exceeded, not reached: the number of bounds below the
  // difficulty, less one, is the index of the reward. With bounds 8, 16 and 40 a difficulty of 40
  // exceeds two of them and takes index 1, while a difficulty of 8 exceeds none and brings
  // nothing.
  const int difficulty = CommonUtils::GetTaskGetDifficulty(&order);
  for (auto& row : Tables().OrderRewardThreeList) {
    const auto exceeded = std::ranges::count_if(row.OrderPriceMax, [=](int bound) { return difficulty > bound; });
    if (row.SlotId != order.slot || exceeded == 0) continue;
    const auto band = static_cast<std::size_t>(exceeded - 1);
    // The two reward lists may be shorter than the bounds. A row without an entry for this band is
    // passed over, and a later row of the same slot may still fit.
    if (band >= std::min(row.RewardCardId.size(), row.RewardCardNumber.size())) continue;
    const bool isItem = MergeConfigManager::Instance().GetItemConfig(row.RewardCardId[band]);
    if (isItem && row.RewardCardNumber[band] > 0) return {row.RewardCardId[band], row.RewardCardNumber[band]};
    // A row that has the band but names an unknown item or no positive count ends the search, so
    // the order brings nothing.
    break;
  }
  return {0, 0};
}

void SummerWatermelonModel::FillCard(const StorageOrderItem& order, OrderCardInfo& card) const {
  if (const auto melons = GetOrderRewardCardId(order); melons.count > 0) card.marks.push_back(melons);
}

void SummerWatermelonModel::OnOrderDone(const StorageOrderItem& order, OrderStep step, const Vec3& from) {
  constexpr int kMostIcons = 8;
  constexpr float kScatter = 0.2f;
  // This method is called for several steps of an order, and without this check the melons would
  // be queued at each of them.
  if (step != OrderStep::BeforeRewards) return;
  const auto melons = GetOrderRewardCardId(order);
  // The melons are in the record before the first picture starts, so a player who leaves during
  // the flight loses none.
  Enqueue(Edit(), melons);
  Analytics().SendGameEvent(GameEventType::GameEventSummerTwoGetmelon, std::to_string(melons.id));

  auto* strip = BaseOrderController::Instance();
  // The pictures start at the melon mark on the order strip if that is there, and otherwise at the
  // place the caller gave.
  const auto mark = strip && strip->CurrentArea() ? strip->CurrentArea()->PlaceOf(melons.id) : from;
  const int icons = std::min(melons.count, kMostIcons);
  for (int i = 0; i < icons; ++i) {
    const bool isLast = i == icons - 1;
    const Vec3 scatter{Random::Range(-kScatter, kScatter), Random::Range(-kScatter, kScatter)};
    // At most eight pictures fly, and the last one stands for all that remain. With 12 melons
    // seven pictures count 1 each and the eighth counts 12 - 7 = 5. The times grow from 0.8 to 1.5
    // seconds, so the one with the rest is also the last to land.
    Tasks::Start(this, FlyIn({.entry = kInStrip,
                              .item = melons.id,
                              .count = isLast ? melons.count - i : 1,
                              .from = mark + scatter,
                              .seconds = 0.8 + 0.1 * i}));
  }
}

// --- The board ---

SummerWatermelonModel::Find SummerWatermelonModel::OnNewItem(int item) {
  if (!HasRecord()) return {};
  // Treats have no highest level to beat. They pay by their own row the first time and are never
  // reported as a new level.
  if (IsOfSecondLine(item)) return {.rewards = PayFirstTimeReward(item)};
  auto* row = MergeConfigManager::Instance().GetItemConfig(item);
  // The row is read after IsOfLine has agreed, since an unknown item has no row to read. A melon
  // no larger than the largest so far stops here, so with a maxUnlockLevel of 4 another melon of
  // level 4 brings nothing.
  if (!IsOfLine(item) || row->Level <= Saved().maxUnlockLevel) return {};
  Edit().maxUnlockLevel = row->Level;
  if (row->Next_level < 0) Analytics().SendGameEvent(GameEventType::GameEventSummerTwoPrize);
  return {.isNewLevel = true, .rewards = PayFirstTimeReward(item)};
}

std::vector<ResData> SummerWatermelonModel::PayFirstTimeReward(int item) {
  auto* row = Tables().SummerWatermelonThreeFirstTimeRewardConfigList.Find(item);
  // An item without a row isn't marked as claimed. The marks lie in the record, so each run pays
  // anew.
  if (!row || Saved().claimedFirstRwards.Contains(item)) return {};
  // The mark comes before the payment, so the item can't be paid again if it turns up once more.
  Edit().claimedFirstRwards.Set(item, true);
  const auto rewards = RewardsOf(*row);
  for (auto& reward : rewards) {
    UserData::Instance().AddRes(reward, Info().owed.reason, /*isEvent=*/false);
    Analytics().SendGameEvent(GameEventType::GameEventSummerTwoGetitem, std::to_string(reward.id),
                              std::to_string(reward.count));
    // Plain resources are done with here. For merge items one event is sent per piece, by the
    // count that Payable gives and not the one in the table.
    if (UserData::IsResource(reward.id)) continue;
    const int pieces = UserData::Payable(reward).count;
    for (int i = 0; i < pieces; ++i) Analytics().SendMergeEvent({.type = kItemEvent, .itemAId = reward.id});
  }
  return rewards;
}

// Here cell is where the merge took place, and made is the item that came of it. Pieces are placed
// one at a time, looking for a free cell from there.
void SummerWatermelonModel::DropMergeRewards(int cell, int made) {
  auto& items = MergeConfigManager::Instance();
  if (!IsRunning() || !(IsOfLine(made) || IsOfSecondLine(made))) return;
  Analytics().SendGameEvent(GameEventType::GameEventSummerTwoMergemelon, std::to_string(items.GetItemLevel(made)));
  auto* row = Tables().SummerWatermelonThreeMergeRewardConfigList.Find(made);
  for (auto& reward : row ? RewardsOf(*row) : std::vector<ResData>()) {
    // A reward that has no merge item config can't lie on a board, so it is passed over.
    if (!items.GetItemConfig(reward.id)) continue;
    const int pieces = UserData::Payable(reward).count;
    for (int i = 0; i < pieces; ++i) {
      // The search is repeated for each piece, because the piece before it may have taken the last
      // free cell. A negative result means the board is full, and the piece then waits in
      // unSetRewards, where Owed still finds it after the end.
      if (const int free = Boards().FindEmptyGrid(cell, BoardId()); free >= 0)
        Boards().SetNewBoardItem(free, reward.id, MergeItemStatus::open, RefreshItemSource::product, BoardId(), cell);
      else
        Edit().unSetRewards.Add(reward.id);
      Analytics().SendGameEvent(GameEventType::GameEventSummerTwoGetitem, std::to_string(reward.id), "1");
      Analytics().SendMergeEvent({.type = kItemEvent, .itemAId = reward.id});
    }
  }
  onChanged();
}

// The record keeps count of all that lies open on the board and is no melon, since the next run may have replaced the
// board before the player comes for it. Counting anew at each change is right whatever made that change.
void SummerWatermelonModel::CountRewardsOnBoard(const CellChange* change) {
  if (!change || change->boardId != BoardId() || !HasRecord()) return;
  auto& counts = Edit().unCollectRewards;
  // Without clearing, each refresh would add the whole board to the last tally again.
  counts.Clear();
  // Empty cells have no positive id, and items that aren't open yet don't count. Treats are
  // counted here but are left out later by Owed, through mergeItems.
  for (auto& item : Boards().GetStorageBoard(BoardId())->items)
    if (item->id > 0 && MergeManager::IsOpen(*item) && !IsOfLine(item->id)) counts.AddTo(item->id, 1);
}

// --- Entries, popups and posters ---

EntryState SummerWatermelonModel::Entry(const ActivityInfo::Entry& entry) const {
  // The red point stands for a parcel that is paid while its gift still waits to be taken.
  if (entry.key == kGiftEntry)
    return {.isShown = OffersPackage(), .hasRedPoint = GetGiftStatus() == GiftStatus::HaveBuy};
  return BoardActivity::Entry(entry);
}

void SummerWatermelonModel::OnEntryTap(const ActivityInfo::Entry& entry) {
  if (entry.key == kGiftEntry)
    OpenGiftPopup();
  else
    Open(Info().mainWindow);
}

bool SummerWatermelonModel::OpenPopup(const Popup& popup) {
  if (popup.path != kGift) return BoardActivity::OpenPopup(popup);
  // A bought parcel is still shown, since its gift has to be fetched in the same window. It is
  // left out once the gift is taken.
  if (GetGiftStatus() == GiftStatus::Finish) return false;
  const bool hasOpened = OpenGiftPopup();
  if (hasOpened) Analytics().SendGameEvent(GameEventType::GameEventMergeactTwoPackagePop);
  return hasOpened;
}

void SummerWatermelonModel::OnPosterSeen(const Poster& poster) {
  // This makes IsJoined true. It also decides in IsSettled whether the run owes the player a
  // goodbye.
  if (poster.path == kStart) Edit().isStart = true;
}

std::optional<std::vector<ResData>> SummerWatermelonModel::PrizesOf(const Poster& poster) const {
  if (poster.path == kEnd) return Leftovers();
  return std::nullopt;
}

// Whichever way the player leaves the end poster, its leftovers are paid.
void SummerWatermelonModel::AfterPoster(const Poster& poster, bool byButton) {
  if (poster.path != kEnd) return BoardActivity::AfterPoster(poster, byButton);
  // The sum has to be taken before OnOwedPaid, which empties the records it is made from. If the
  // poster closes a second time the sum is empty and nothing more is paid.
  const auto leftovers = Leftovers();
  if (leftovers.empty()) return;
  for (auto* record : Ended()) OnOwedPaid(*record);
  CommonRewardManager::Instance().PopCommonReward(leftovers, Info().owed.reason);
  Analytics().SendMergeEvent(leftovers, kItemEvent);
  // The records can go only now, because IsSettled becomes true through what OnOwedPaid has
  // cleared and marked.
  ReleaseSettledRecords();
}

// --- The end ---

void SummerWatermelonModel::OnPhase(Phase before, Phase now) {
  if (before == Phase::Running && now == Phase::Over) QueueEnd();
}

// A run that has left nothing says goodbye once, unless the next has begun.
bool SummerWatermelonModel::ShowEnd() {
  // Without a network this leaves before isShowEnd is set, so the goodbye isn't used up and can
  // come later.
  if (APIManager::Instance().GetNetworkStatus() == Reachability::None) return false;
  if (!Leftovers().empty()) return Open(kEnd) != nullptr;
  bool isUntold = false;
  for (auto* record : Ended()) {
    // IsSettled reads isShowEnd, so it must be asked before the next line sets that. As nothing is
    // left to pay at this point, an unsettled record is one whose start poster was seen and whose
    // end was not. The flag is set even if a new run then keeps the poster from opening.
    isUntold |= !IsSettled(*record);
    record->isShowEnd = true;
  }
  if (!isUntold || IsRunning()) return false;
  return Open(kEmptyEnd) != nullptr;
}

std::vector<ResData> SummerWatermelonModel::Leftovers() const {
  std::vector<ResData> sum;
  // Several ended runs can lie in the storage, and one poster pays for them all. Items from the
  // board are turned into what they are worth, while gifts are added as LooseGift returns them.
  for (auto* record : Ended()) {
    for (auto& reward : Owed(*record)) AddUp(sum, WorthOf(reward));
    for (auto& reward : LooseGift(*record)) AddUp(sum, reward);
  }
  return sum;
}

std::vector<ResData> SummerWatermelonModel::Owed(const Record& record) const {
  // The tally of the board and the drops that found no room are joined, the latter as one piece
  // each. An id may therefore appear twice, which AddUp evens out. Melons still waiting in
  // unSetItems aren't read, so they lapse.
  auto items = RewardBook::Read(record.unCollectRewards);
  for (int id : record.unSetRewards) items.push_back({id, 1});
  // The event's own items and those marked as not to be recycled aren't paid. Ids without a config
  // are dropped as well, since WorthOf needs one.
  std::erase_if(items, [&](const ResData& item) {
    return record.mergeItems.Contains(item.id) || record.noRecycleItems.Contains(item.id) ||
           !MergeConfigManager::Instance().GetItemConfig(item.id);
  });
  return items;
}

// What is paid leaves the board too, for the run may be prolonged.
void SummerWatermelonModel::OnOwedPaid(Record& record) {
  // The list is taken first, because the clearing below would leave it empty and the paid items
  // would stay on the board.
  const auto paid = Owed(record);
  // For a record whose board has passed to a later run the loop doesn't start, so items of the new
  // run stay where they are.
  for (int cell = 0; HasBoard(record) && cell < Boards().GetBoardCount(BoardId()); ++cell) {
    const auto item = Boards().GetBoardItem(cell, BoardId());
    const bool isPaid = MergeManager::IsOpen(*item) && std::ranges::count(paid, item->id(), &ResData::id) > 0;
    if (isPaid) Boards().RemoveBoardItem(cell, BoardId());
  }
  record.unCollectRewards.Clear();
  record.unSetRewards.Clear();
  gifts_.Keep(IdOf(record), {});
  // The gift has been paid with the leftovers. If the run is prolonged, Finish keeps TakeFreeGift
  // from paying it again.
  if (record.giftStatus == static_cast<int>(GiftStatus::HaveBuy))
    record.giftStatus = static_cast<int>(GiftStatus::Finish);
  record.isShowEnd = true;
}

// The board is that of the run which began last.
bool SummerWatermelonModel::HasBoard(const Record& record) const {
  const Record* last = nullptr;
  // The last entry in the order of the stored records counts as the latest run. With no records
  // the result is false.
  for (auto& entry : Records()) last = entry.second.get();
  return last == &record;
}

bool SummerWatermelonModel::IsSettled(const Record& record) const {
  // A run whose start poster was never seen needs no goodbye, so it is settled as soon as nothing
  // is owed.
  return Owed(record).empty() && LooseGift(record).empty() && (record.isShowEnd || !record.isStart);
}

// --- For the debug panel ---

void SummerWatermelonModel::Clear() {
  // The book, the board and the kept gifts lie outside the records, so they are cleared here in
  // addition to what the base class does.
  ResetIllustrated();
  gifts_.Clear();
  BoardActivity::Clear();
}

void SummerWatermelonModel::AddDebugRows() {
  BoardActivity::AddDebugRows();
  const DebugRows::Category page{std::string(Info().debug.category)};
  // The level is shared, since the callbacks below use it long after this method has returned.
  const auto level = std::make_shared<int>(1);
  page.Value<int>(
      "SetSummerWatermelonThreeItemLevel", "设置棋子等级", [level] { return *level; },  // the melon's level
      [level](int wanted) { *level = std::max(1, wanted); });
  const auto count = page.Input<int>("SummerWatermelonThreeItemCount", "数量", 1);

  // Each deed needs a running event, as it changes the current record or the book. The page is
  // captured by reference only for the calls in this method, while the stored command holds its
  // own copy of the deed.
  auto whileRunning = [&](std::string_view name, std::string_view label, Callback<void()> deed) {
    auto run = [=, this] {
      if (IsRunning()) deed();
      onChanged();
    };
    page.Command(name, label, {this, run});
  };
  whileRunning("GetSummerWatermelonThreeItem", "获取该等级的活动棋子",  // get melons of that level
               [=, this] { EnqueueLevel(Edit(), *level, *count); });
  whileRunning("GetAllSummerWatermelonThreeItems", "获取所有活动棋子", [this] {  // get one of each
    for (auto* item : ItemsOf(MelonLine::Main)) Edit().unSetItems.Add(item->Id);
  });
  // This marks the items as had but claims none of them, so their rewards can still be tried out
  // one by one.
  whileRunning("AddIllustrated", "解锁图鉴", [] {  // fill the book
    for (auto line : kLines)
      for (auto* item : ItemsOf(line)) Boards().AddUnlockMergeItem(item->Id);
  });
  page.Command("ResetSummerWatermelonThreeGuide", "重置引导",  // the tutorial comes again
               {this, [this] { Tutorial().CleanGuideList(Info().guides); }});
}
