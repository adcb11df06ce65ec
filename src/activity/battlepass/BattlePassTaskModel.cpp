/*
 * Draws a season pass's tasks for each day, counts the player's deeds against them and turns
 * finished ones into points. A deed event reaches Hear, which calls Refresh first, so that a new
 * day's tasks are drawn before Count adds to them. Finished tasks gather by id in completeDatas,
 * which outlives a new drawing, until Collect pays them into the score. refreshTime, in seconds,
 * is the midnight at which the lists expire; getRewardTime equals it while no points are left over
 * from an earlier day. dueList_ holds which list to show next, until TakeDueList takes it.
 */
#include "activity/battlepass/BattlePassTaskModel.h"

#include "activity/battlepass/BattlePassModel.h"
#include "app/ServerDay.h"
#include "app/UserData.h"
#include "engine/core/Random.h"
#include "framework/helpers/CommonUtils.h"

namespace {

using Row = BattlePassTaskModel::Row;
using Rows = std::vector<const Row*>;

constexpr std::size_t kChallenges = 2;

TaskType TypeOfTask(const Row& row) { return static_cast<TaskType>(row.Type); }
std::int64_t NextMidnight() { return CommonUtils::GetTomorrowTimestamp(Clock::ServerMs()); }

// In the order of their first rows.
std::vector<TaskType> DailyTypes(const BattlePassConfigManager& tables) {
  std::vector<TaskType> types;
  for (auto& row : tables.BattlePassTaskList) {
    const bool isNew = std::ranges::count(types, TypeOfTask(row)) == 0;
    // A type whose rows are all harder than this never gets a turn in DrawDaily.
    if (isNew && row.Difficulty <= BattlePass::kHardestDailyOrders) types.push_back(TypeOfTask(row));
  }
  return types;
}

// What a deed of the task's own type adds to it; none when it is about another item or resource.
std::optional<int> StepOf(const Row& row, int id, int amount) {
  switch (TypeOfTask(row)) {
    case TaskType::Serve:
    case TaskType::MergerNum: return 1;
    case TaskType::MergerItem: return id == row.Mergeid ? std::optional(1) : std::nullopt;
    // Spending 30 of the named resource adds 30, whereas an order or a merge adds 1 whatever the
    // amount.
    case TaskType::Consume:
    case TaskType::GetRes: return id == row.Mergeid ? std::optional(amount) : std::nullopt;
  }
  return std::nullopt;
}

void Fill(StorageBattlePassTaskData& list, const std::vector<int>& ids) {
  list.taskInfos.Clear();
  for (int id : ids) list.taskInfos.AddNew()->id = id;
}

}  // namespace

const StorageBattlePassTask& BattlePassTaskModel::Saved() const { return pass_.Saved().battlePassTask; }

const Row* BattlePassTaskModel::RowOf(int id) const { return pass_.Tables().BattlePassTaskList.Find(id); }

Rows BattlePassTaskModel::Waiting() const {
  Rows waiting;
  // A task finished twice stands here twice, so that Collect pays it twice. An id that the tables
  // no longer list is passed over.
  for (auto& [id, times] : Saved().completeDatas)
    if (auto* row = RowOf(id); row && times > 0) waiting.insert(waiting.end(), static_cast<std::size_t>(times), row);
  std::ranges::stable_sort(waiting, {}, &Row::Difficulty);
  return waiting;
}

int BattlePassTaskModel::GetCompleteNum() const {
  // Counts tasks and not completions: a fixed task done three times is one here, but three rows in
  // Waiting.
  auto hasRow = [this](auto& waiting) { return RowOf(waiting.first) != nullptr; };
  return static_cast<int>(std::count_if(Saved().completeDatas.begin(), Saved().completeDatas.end(), hasRow));
}

std::string BattlePassTaskModel::GetActiveTime() const {
  const auto left = Saved().refreshTime * 1000 - Clock::ServerMs();
  return pass_.IsRunning() && left >= 0 ? CommonUtils::FormatLongToTimeStr(left) : "00:00";
}

void BattlePassTaskModel::InitTask() {
  auto& events = EventDispatcher::Instance();
  const EventDispatcher::Listener hear{this, &BattlePassTaskModel::Hear};
  // Removed first, so that a second InitTask doesn't leave two listeners and count each deed
  // twice.
  events.RemoveEventListener(pass_.Edition().events.deed, hear);
  events.AddEventListener(pass_.Edition().events.deed, hear);
  if (Saved().refreshTime != 0) return;
  dueList_.reset();
  Draw();
}

void BattlePassTaskModel::Refresh() {
  ForgetFarDay();
  if (!IsNewDay()) return;
  // Must be read before Draw moves refreshTime. Tasks finished on Monday leave both times equal,
  // so Tuesday brings NewTask; Draw then moves only refreshTime because points wait, and on
  // Wednesday the two differ, which brings Complete.
  const bool hasWaitedADay = Saved().getRewardTime != Saved().refreshTime;
  if (pass_.IsJoined()) dueList_ = hasWaitedADay ? BpTaskOpenType::Complete : BpTaskOpenType::NewTask;
  Draw();
  EventDispatcher::DispatchEvent(pass_.Edition().events.newTasks);
}

// A list that lies open when the run ends still pays.
int BattlePassTaskModel::Collect() {
  int points = 0;
  for (auto* row : Waiting()) points = CountedOn(points, row->Reward);
  // Nothing is cleared when there is nothing to pay.
  if (points < 1) return 0;

  auto& tasks = Edit();
  tasks.getRewardTime = tasks.refreshTime;
  tasks.completeDatas.Clear();
  for (auto& task : tasks.fixationTask.taskInfos) {
    // totalNum stays, so progress beyond the last completion still counts towards the next one.
    task->isComplete = false;
    task->completeNum = 0;
  }
  for (auto* list : {&tasks.dailyTask, &tasks.challengeTask})
    for (auto& task : list->taskInfos) task->isShow = task->isComplete;
  const int gain = BattlePassUtils::WithBonus(pass_.Saved(), points);
  pass_.AddScore(gain);
  return gain;
}

bool BattlePassTaskModel::IsListDue() const {
  // IsNewDay is asked too, because dueList_ is set only by Refresh, which may not have run since
  // midnight. TakeDueList makes up for that.
  return pass_.IsRunning() && pass_.IsJoined() && (dueList_ || IsNewDay());
}

BpTaskOpenType BattlePassTaskModel::TakeDueList() {
  Refresh();
  const auto due = std::exchange(dueList_, std::nullopt);
  // The points may have been collected since the list fell due; then the new tasks are shown
  // instead.
  return due == BpTaskOpenType::Complete && !Waiting().empty() ? BpTaskOpenType::Complete : BpTaskOpenType::NewTask;
}

void BattlePassTaskModel::CompleteAll() {
  constexpr int kBeyondEveryGoal = 1000;
  if (!pass_.HasRecord()) return;
  auto& tasks = Edit();
  for (auto* list : {&tasks.challengeTask, &tasks.fixationTask, &tasks.dailyTask})
    for (auto& task : list->taskInfos) {
      tasks.completeDatas.AddTo(task->id, 1);
      task->isComplete = true;
      task->totalNum = kBeyondEveryGoal;
    }
  pass_.onChanged();
}

// --- Drawing ---

StorageBattlePassTask& BattlePassTaskModel::Edit() { return pass_.RecordOf(pass_.ActivityId())->battlePassTask; }

// The clock was ahead. The tasks stay as they are, but change tonight and not after that far day.
void BattlePassTaskModel::ForgetFarDay() {
  // refreshTime is the midnight after the drawing, so the day before it is the day of the drawing.
  const int drawnOn = CommonUtils::GetTotalDays(Saved().refreshTime * 1000) - 1;
  if (!pass_.IsRunning() || !ServerDay::IsImpossible(drawnOn)) return;
  auto& tasks = Edit();
  // Read before refreshTime moves. The two times must stay equal afterwards, or Refresh would take
  // collected points for waiting ones.
  const bool isCollected = tasks.getRewardTime == tasks.refreshTime;
  tasks.refreshTime = NextMidnight();
  if (isCollected) tasks.getRewardTime = tasks.refreshTime;
}

// A clock that goes back brings no tasks: each day has them once.
bool BattlePassTaskModel::IsNewDay() const { return pass_.IsRunning() && NextMidnight() > Saved().refreshTime; }

void BattlePassTaskModel::Draw() {
  auto& tasks = Edit();
  tasks.refreshTime = NextMidnight();
  // With nothing waiting, the new list starts as collected. Otherwise the old time stays, and
  // tells Refresh that points have waited.
  if (tasks.completeDatas.empty()) tasks.getRewardTime = tasks.refreshTime;
  Fill(tasks.dailyTask, DrawDaily());
  Fill(tasks.challengeTask, DrawChallenges());
  const auto fixed = pass_.Tables().GetTasksByDifficulty(BattlePass::kFixed);
  Fill(tasks.fixationTask, fixed.empty() ? std::vector<int>() : std::vector{fixed.front()->Id});
}

// One for each type and difficulty. All that ask to spend something name the same resource.
std::vector<int> BattlePassTaskModel::DrawDaily() const {
  std::vector<int> drawn;
  std::optional<int> spent;
  for (auto type : DailyTypes(pass_.Tables())) {
    const int hardest = type == TaskType::Serve ? BattlePass::kHardestDailyOrders : BattlePass::kHardestDaily;
    for (int difficulty = 1; difficulty <= hardest; ++difficulty) {
      auto rows = pass_.Tables().GetTasksByDifficulty(difficulty);
      std::erase_if(rows, [&](auto* row) { return TypeOfTask(*row) != type; });
      // The first spending task drawn fixes the resource. A later difficulty that has no row for
      // it is left out.
      if (type == TaskType::Consume && spent) std::erase_if(rows, [&](auto* row) { return row->Mergeid != *spent; });
      if (rows.empty()) continue;
      auto* row = Random::Pick(rows);
      if (type == TaskType::Consume) spent = row->Mergeid;
      drawn.push_back(row->Id);
    }
  }
  return drawn;
}

std::vector<int> BattlePassTaskModel::DrawChallenges() const {
  auto rows = pass_.Tables().GetTasksByDifficulty(BattlePass::kChallenge);
  if (rows.size() < kChallenges) Log::Warning("{0} has too few challenges", pass_.Guid());
  std::vector<int> drawn;
  while (drawn.size() < kChallenges && !rows.empty()) {
    auto* row = Random::Pick(rows);
    drawn.push_back(row->Id);
    // Keeps a challenge from being drawn twice; with a single row in the tables the list has just
    // one.
    std::erase(rows, row);
  }
  return drawn;
}

// --- Counting ---

// The fixed task and all open daily ones count side by side. The challenges follow when those are done, one at a time.
void BattlePassTaskModel::Hear(const BaseEvent& event) {
  if (!pass_.IsRunning()) return;
  // Comes before the lists are read, since Draw replaces their tasks. A deed after midnight so
  // counts for the new day.
  Refresh();
  const Deed deed{
      .type = event.datas.Get<TaskType>(0), .id = event.datas.Get<int>(1), .amount = event.datas.Get<int>(2)};
  auto& daily = Saved().dailyTask.taskInfos();
  auto& challenges = Saved().challengeTask.taskInfos();
  // A task without a row can't be finished, so it must not hold back the challenges.
  auto isOpen = [this](auto& task) { return !task->isComplete && RowOf(task->id); };

  for (auto& task : Saved().fixationTask.taskInfos) Count(*task, deed, /*tellsProgress=*/true);
  const auto firstOpen = std::ranges::find_if(daily, isOpen);
  for (auto task = firstOpen; task != daily.end(); ++task) {
    if (!isOpen(*task)) continue;
    Count(**task, deed, /*tellsProgress=*/task == firstOpen);
    if (*task == daily.back() && (*task)->isComplete && !challenges.empty())
      GameBIManager::Instance().SendGameEvent(GameEventType::GameEventBpHardtaskPop, std::to_string(challenges[0]->id));
  }
  const auto challenge = std::ranges::find_if(challenges, isOpen);
  // firstOpen was found before the counting, so the deed that finishes the last daily task doesn't
  // count for a challenge as well.
  if (firstOpen == daily.end() && challenge != challenges.end()) Count(**challenge, deed, /*tellsProgress=*/true);
}

// One deed completes the fixed task once at most; what is left over counts for the next time.
void BattlePassTaskModel::Count(Info& task, const Deed& deed, bool tellsProgress) {
  auto* row = RowOf(task.id);
  if (!row || TypeOfTask(*row) != deed.type) return;
  const auto step = StepOf(*row, deed.id, deed.amount);
  if (!step) return;
  task.totalNum = CountedOn(task.totalNum, *step);
  task.isComplete = task.totalNum >= row->Number;
  if (tellsProgress)
    EventDispatcher::DispatchEvent(pass_.Edition().events.progress, {row, task.totalNum, row->Number, deed.amount});
  if (!task.isComplete) return;

  // With a goal of 10, a deed of 25 completes the task once and leaves 15. The next deed of 1
  // makes 16, completes it again and leaves 6. The progress event above has already told the full
  // total.
  if (row->Difficulty == BattlePass::kFixed) task.totalNum -= row->Number;
  ++task.completeNum;
  Edit().completeDatas.AddTo(task.id, 1);
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventBpTaskFinish, std::to_string(task.id),
                                          std::to_string(task.totalNum));
  pass_.onChanged();
}
