/*
 * Keeps one model for each edition and ties it to that edition's record, tables and windows.
 * InfoOf tells the base which entries, posters and popups there are, and the overrides decide when
 * they show and what they open. A run begins by copying the tables into the record, and claims are
 * then judged on that copy. Claims and boxes are noted in the record before they are paid, and
 * onChanged comes last.
 */
#include "activity/battlepass/BattlePassModel.h"

#include "activity/battlepass/BattlePassEntries.h"
#include "economy/rewards/CommonRewardManager.h"
#include "engine/scene/Template.h"
#include "framework/events/EventDispatcher.h"
#include "sdk/save/StorageManager.h"

namespace {

using Line = BattlePassModel::Line;

// The buyers' rewards of all editions are booked alike.
constexpr BattlePassEdition::Reasons kBuyersReasons{.wallet = ItemChangeReason::Bp2,
                                                    .items = MergeEventType::MergeChangeReasonBp2};

// A std::map never moves its elements, so the references that Of hands out stay good when another
// edition is added.
struct BattlePassModels : Singleton<BattlePassModels> {
  std::map<std::string_view, BattlePassModel> byGuid;
};

ActivityInfo InfoOf(const BattlePassEdition& edition) {
  auto& windows = edition.windows;
  // The popups all wait for these same windows, while what is owed after the end waits for the end
  // purchase alone.
  const std::vector<std::string_view> leadsTo{windows.score, windows.tiers, windows.upgrade};
  return {.guid = edition.guid,
          .unlock = edition.unlock,
          .tables = &BattlePassConfigManager::Of(edition),
          .mainWindow = windows.main,
          .entries = {{.key = edition.homeKey, .place = EntryPlace::HomeLeft, .path = edition.homeEntry},
                      {.key = edition.tileKey,
                       .place = EntryPlace::Strip,
                       .path = edition.tileEntry,
                       .type = &TypeOf<Game_BattlePass>()}},
          .posters = {{.path = windows.start, .joins = ActivityInfo::Poster::AtEveryClosing},
                      {.path = windows.end, .isEnd = true}},
          .popups = {{.step = edition.taskStep, .path = windows.taskList, .waitsFor = leadsTo},
                     {.step = edition.secondTaskStep, .path = windows.taskList, .waitsFor = leadsTo},
                     {.step = edition.startStep, .path = windows.start, .waitsFor = leadsTo}},
          .owed = {.step = edition.endStep, .waitsFor = {windows.endBuy}},
          .owns = {.products = {edition.product}}};
}

// Rewards 101 and 102 give "101,102", without their counts; no rewards give an empty text.
std::string IdsOf(const std::vector<ResData>& rewards) {
  std::string ids;
  for (auto& reward : rewards) ids += (ids.empty() ? "" : ",") + std::to_string(reward.id);
  return ids;
}

}  // namespace

BattlePassModel& BattlePassModel::Of(const BattlePassEdition& edition) {
  // The model is built in the map at the first call for its guid, and later calls find the same
  // one.
  return BattlePassModels::Instance().byGuid.try_emplace(edition.guid, edition).first->second;
}

BattlePassModel& BattlePassModel::OfWindow(std::string_view path) {
  // The slash keeps a folder from matching another that merely begins with its name: "Pass/" does
  // not fit "PassTwo/Main".
  for (auto& edition : BattlePassEditions())
    if (path.starts_with(edition.folder + "/")) return Of(edition);
  throw std::out_of_range("no season pass has the window " + std::string(path));
}

// The member pointer picks the edition's dictionary out of the shared home storage. The base is
// built before the fields, so it must be given the parameter and not edition_, which is not bound
// yet.
BattlePassModel::BattlePassModel(const BattlePassEdition& edition)
    : ActivityOf(StorageManager::Instance().GetStorage<StorageHome>().*edition.records, InfoOf(edition)),
      edition_(edition),
      tables_(BattlePassConfigManager::Of(edition)) {}

const BattlePassModel::Config& BattlePassModel::BattlePassActiveConfig() const {
  // It is static so that the returned reference outlives the call; callers need no null check.
  static const Config none;
  return tables_.BattlePassConfigList.empty() ? none : tables_.BattlePassConfigList[0];
}

// --- Playing ---

void BattlePassModel::Join() {
  Edit().isShowStart = true;
  onChanged();
}

void BattlePassModel::AddScore(int points) {
  // Points that come without a record are dropped.
  if (!HasRecord()) return;
  Edit().activityScore = CountedOn(Score(), points);
  onChanged();
}

void BattlePassModel::GetReward(int index, Line line) {
  // The index is the place in the list, from 0, and not the level's Id, which is what the
  // analytics get.
  if (index < 0 || index >= std::ssize(Saved().reward)) return;
  auto& level = *Saved().reward[static_cast<std::size_t>(index)];
  if (!BattlePassUtils::CanClaim(Saved(), level, line)) return;
  // The claim is marked before the payout, so that a second call set off by the reward popup finds
  // it already taken.
  BattlePassUtils::MarkClaimed(level, line);

  const auto rewards = BattlePassUtils::RewardsOf(level, line);
  auto& reasons = line == Line::Free ? edition_.reasons : kBuyersReasons;
  ItemChangeReasonArgs reason(reasons.wallet);
  reason.data1 = std::to_string(level.id);
  reason.data2 = IdsOf(rewards);
  CommonRewardManager::Instance().PopCommonReward(rewards, reason);
  auto& analytics = GameBIManager::Instance();
  analytics.SendMergeEvent(rewards, reasons.items);
  analytics.SendGameEvent(GameEventType::GameEventBpReward, line == Line::Free ? "1" : "2", reason.data1);
  onChanged();
}

void BattlePassModel::CollectLoopReward() {
  if (BattlePassUtils::BoxesReady(Saved()) == 0) return;
  // The rewards are read while the counter still stands at the boxes taken before. The analytics
  // get the raised counter, so from a count of 0 the first box is sent as 1.
  const auto rewards = BattlePassUtils::GetCurLoopRewards(Saved());
  ++Edit().loopRewardCollectTimes;

  ItemChangeReasonArgs reason(edition_.reasons.wallet);
  reason.data1 = "BP循环奖励";  // box of the pass
  CommonRewardManager::Instance().PopCommonReward(rewards, reason);
  auto& analytics = GameBIManager::Instance();
  analytics.SendMergeEvent(rewards, edition_.reasons.items);
  analytics.SendGameEvent(GameEventType::GameEventBpRewardFinalBox, std::to_string(Saved().loopRewardCollectTimes));
  EventDispatcher::DispatchEvent(edition_.events.box);
  onChanged();
}

// --- The run ---

bool BattlePassModel::IsReady() const { return !tables_.BattlePassConfigList.empty() && !Saved().reward.empty(); }

void BattlePassModel::OnRunBegun() {
  // The copy must come first, since IsReady looks for the levels in the record. A lack is only
  // logged, and the tasks are set up all the same.
  BattlePassUtils::CopyTables(Edit(), tables_);
  if (!IsReady()) Log::Error("{0} lacks its settings or its levels", Guid());
  tasks_.InitTask();
}

// New times may have come with tables that are whole at last.
void BattlePassModel::OnTimesChanged(StorageBattlePass& pass) { BattlePassUtils::CopyTables(pass, tables_); }

// --- Ways in ---

EntryState BattlePassModel::Entry(const ActivityInfo::Entry& entry) const {
  // The tile waits until the player has joined, while the entry at home shows before that too. The
  // number adds finished tasks to claimable rewards: 2 and 3 give 5.
  return {.isShown = entry.place != EntryPlace::Strip || IsJoined(),
          .number = tasks_.GetCompleteNum() + BattlePassUtils::CanGetRewardCount(Saved())};
}

void BattlePassModel::OnEntryTap(const ActivityInfo::Entry& entry) {
  const int source = entry.place == EntryPlace::Strip ? BattlePassSource::kBoard : BattlePassSource::kUsual;
  if (IsJoined())
    Open(edition_.windows.main, {source});
  else
    OpenStart();
}

void BattlePassModel::AddShopCells(Node& parent) {
  // The template is loaded only while the pass is on sale, and if it can't be had the shop simply
  // gets no cell.
  const auto cell = IsOnSale() ? LoadAsset<NodeTemplate>(edition_.shopCell) : nullptr;
  if (cell) cell->Create(&parent)->Add<UIStoreItemBattlePass>()->LeadTo(*this);
}

bool BattlePassModel::IsDue(const Popup& popup) const {
  // Both steps of the task list share one path and so get the same answer.
  return popup.path == edition_.windows.taskList ? tasks_.IsListDue() : ActivityOf::IsDue(popup);
}

bool BattlePassModel::OpenPopup(const Popup& popup) {
  if (popup.path == edition_.windows.start) return OpenStart();
  // InfoOf names only two popup paths, so this one is the task list, which takes the kind of list
  // as its first argument.
  return Open(popup.path, {tasks_.TakeDueList()}) != nullptr;
}

bool BattlePassModel::OpenStart() {
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventBpStart);
  return Open(edition_.windows.start) != nullptr;
}

// The end poster shows the free rewards of the highest levels that were reached.
std::optional<std::vector<ResData>> BattlePassModel::PrizesOf(const Poster& poster) const {
  // The run is the one in endShown_, which need not be the current one. A start poster, or a run
  // whose record is gone, has no prizes to tell of.
  auto* pass = poster.isEnd ? RecordOf(endShown_) : nullptr;
  if (!pass) return std::nullopt;
  std::vector<ResData> prizes;
  // Levels count from 1 and the list from 0, so level 3 reads places 2, 1 and 0. At level 0 the
  // list of prizes is empty but still present.
  for (auto index = static_cast<std::size_t>(BattlePassUtils::LevelOf(*pass)); index > 0; --index)
    for (auto& reward : BattlePassUtils::RewardsOf(*pass->reward[index - 1], Line::Free)) prizes.push_back(reward);
  return prizes;
}

void BattlePassModel::AfterPoster(const Poster& poster, bool byButton) {
  // The end poster counts as left however it was closed. The start poster is passed on to the base
  // only when its button closed it.
  if (poster.isEnd)
    LeaveEnd();
  else if (byButton)
    ActivityOf::AfterPoster(poster, byButton);
}
