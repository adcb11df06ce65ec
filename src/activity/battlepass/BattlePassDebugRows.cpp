// The page that each edition of the season pass has in the debug panel.
#include "activity/battlepass/BattlePassModel.h"
#include "app/CoolingTimeManager.h"
#include "app/UserData.h"
#include "framework/DebugRows.h"
#include "ui/guide/Guide.h"

void BattlePassModel::Clear() {
  CoolingTimeManager::Instance().RemoveCooling(CoolingTimeManager::OtherDay, edition_.upgradeCooling);
  ActivityOf::Clear();
}

void BattlePassModel::AddDebugRows() {
  const DebugRows::Category page{std::string(edition_.debugPage)};
  const auto& mark = edition_.mark;
  const auto suffix = mark.empty() ? "" : "_" + mark;

  // Begins the pass anew; shows its tutorial again; ends it in ten seconds.
  auto reset = [this] {
    if (HasRecord()) Clear();
  };
  auto resetGuide = [] { Tutorial().CleanGuideList({450, 451, 452}); };
  page.Command("RestBattlePass" + mark, "重置战令", {this, reset}).closes = true;
  page.Command("RestBattlePass" + (mark.empty() ? "1" : mark) + "Guide", "重置战令引导", resetGuide).closes = true;
  page.Command("BattlePass" + mark + "SetEnd", "活动倒计时10秒", {this, [this] { EndSoon(); }}).closes = true;

  // Reports a deed of a type, an id and an amount; completes all tasks.
  const auto type = page.Input<TaskType>("TaskType" + suffix, "任务类型", TaskType::Serve);
  const auto id = page.Input<int>("MergeId" + suffix, "MergeID");
  const auto amount = page.Input<int>("TaskNum" + suffix, "任务数量");
  auto report = [=, this] { EventDispatcher::DispatchEvent(edition_.events.deed, {*type, *id, *amount}); };
  page.Command("CompleteTask" + suffix, "完成任务", {this, report});
  page.Command("CompleteAllBPTask" + suffix, "完成所有任务", {&tasks_, &BattlePassTaskModel::CompleteAll});

  // Adds points.
  const auto points = page.Input<int>("AddStore" + suffix, "增加分数");
  auto add = [=, this] {
    AddScore(*points);
    EventDispatcher::Instance().DispatchEventImmediately(edition_.events.score, {*points});
  };
  page.Command("AddBattlePassStore" + suffix, "增加分数", {this, add});

  // The second in which the tasks are renewed.
  const auto renewal = std::make_shared<int>();
  auto setRenewal = [=, this](int second) {
    *renewal = second;
    if (HasRecord()) Edit().battlePassTask.refreshTime = second;
  };
  page.Value<int>("TrefreshTime1" + suffix, "任务更新时间", [renewal] { return *renewal; }, {this, setRenewal});
}
