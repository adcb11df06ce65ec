#pragma once
// BattlePassTaskModel keeps the tasks of a pass's current run: the daily ones, two challenges that follow them, and one
// fixed task that can be done again and again. All are drawn anew for each UTC day. A task that is done waits, also
// over the days, until the player collects its points.

#include "activity/battlepass/BattlePassConfigManager.h"
#include "sdk/storage/StorageBattlePass.h"

class BattlePassModel;
struct BaseEvent;
enum class TaskType;

// Which list the player is shown: the day's new tasks, or those that are done and wait.
enum class BpTaskOpenType { NewTask, Complete };

class BattlePassTaskModel : public Object {
 public:
  using Row = BattlePass::BattlePassTask;
  using Info = StorageBattlePassTaskInfo;

  explicit BattlePassTaskModel(BattlePassModel& pass) : pass_(pass) {}

  const StorageBattlePassTask& Saved() const;
  const Row* RowOf(int id) const;           // none when the tables have lost it
  std::vector<const Row*> Waiting() const;  // each as often as it was done, the easiest first
  int GetCompleteNum() const;               // of different tasks among those
  std::string GetActiveTime() const;        // until the next ones

  void InitTask();  // listens to the game, and draws the first tasks of a run
  void Refresh();   // draws new ones if the day has changed
  int Collect();    // adds the points of all that wait to the score, and tells how many they were with the bonus

  // --- The list that tells of a new day ---
  bool IsListDue() const;
  BpTaskOpenType TakeDueList();  // Complete when tasks have waited for more than a day

  void CompleteAll();  // for the debug panel

 private:
  StorageBattlePassTask& Edit();
  void ForgetFarDay();
  bool IsNewDay() const;
  void Draw();
  std::vector<int> DrawDaily() const;
  std::vector<int> DrawChallenges() const;

  struct Deed {
    TaskType type;
    int id = 0, amount = 0;
  };
  void Hear(const BaseEvent& event);
  void Count(Info& task, const Deed& deed, bool tellsProgress);

  BattlePassModel& pass_;
  std::optional<BpTaskOpenType> dueList_;
};
