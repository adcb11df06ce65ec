/*
 * Leads a level through its steps. StartStep sets how many counting time lines must end,
 * EndTimeLine counts them down, and FinishedStep moves the index on and reaches StartStep again
 * through GoToNextStep, or finishes the level.
 */
#include "minigame/handgames/timeline/TimeLineLevel.h"

#include "config/tables/MiniGameConfigManager.h"
#include "minigame/handgames/ASMRSys.h"
#include "minigame/handgames/UIASMRLevel.h"

void TimeLineLevel::Init(const MiniGame::AsmrLevelCfg& row) {
  const auto* studio = Create(Format("{0}AsmrStudio", {ASMRSys::UiPrefabsPath}), GetNode());
  timeLine_ = Create(ASMRSys::TemplatePath(row), &*studio->Find("Main Camera/Root"))->Add<TimeLine>();
  for (auto& step : MiniGameConfigManager::Instance().AsmrStepCfgList)
    if (step.LevelId == row.Id) steps_.push_back(&step);
  if (auto* screen = ASMRSys::Instance().ShowUI()) screen->ShowSteps(static_cast<int>(steps_.size()));
  if (steps_.empty())
    SetFinish();
  else
    StartStep();
}

void TimeLineLevel::SetFinish() {
  ASMRSys::Instance().FinishedLevel();
  ASMRSys::Instance().ProcessLevelFinish();
}

void TimeLineLevel::ExecuteTimeLine(int timeLineId, Callback<void()> onEnd) {
  const auto* row = MiniGameConfigManager::Instance().AsmrCustomerTimeLineCfgList.Find(timeLineId);
  taskRunning_ = true;
  if (row) {
    timeLine_->Play(*row, {this, [this, row, onEnd] { EndTimeLine(row->IsEndTriggerStepCount, onEnd); }});
    return;
  }
  Log::Error("There is no time line {0}", timeLineId);
  // The earlier time line is dropped here as Play would have done, and the uncounted end below
  // gives the taps back.
  timeLine_->Drop();
  EndTimeLine(false, onEnd);
}

void TimeLineLevel::StartStep() {
  auto& step = *steps_.at(static_cast<std::size_t>(stepIndex_));
  endsToCome_ = step.FinishedCount;
  if (step.StartTrigger > 0) ExecuteTimeLine(step.StartTrigger);
  // The opening time line of a step doesn't keep taps away, so the flag that ExecuteTimeLine has
  // just set is cleared.
  taskRunning_ = false;
}

void TimeLineLevel::EndTimeLine(bool counts, const Callback<void()>& onEnd) {
  taskRunning_ = false;
  onEnd();
  // Between two steps there is no count, so a repeated end can't finish a step twice.
  if (!counts || !endsToCome_) return;
  --*endsToCome_;
  if (*endsToCome_ <= 0) FinishedStep();
}

void TimeLineLevel::FinishedStep() {
  // Taken before the index moves on, since the FinishedTrigger read below belongs to the step just
  // done.
  auto& step = *steps_.at(static_cast<std::size_t>(stepIndex_));
  endsToCome_.reset();
  ++stepIndex_;
  ASMRSys::Instance().RaiseMaxComplete(Complete());
  if (stepIndex_ == std::ssize(steps_))
    SetFinish();
  else if (step.FinishedTrigger > 0)
    ExecuteTimeLine(step.FinishedTrigger, {this, &TimeLineLevel::GoToNextStep});
  else
    GoToNextStep();
}

void TimeLineLevel::GoToNextStep() {
  if (auto* screen = UIASMRLevel::Opened())
    screen->GoToNextStep(stepIndex_, Complete(), {this, &TimeLineLevel::StartStep});
  else
    StartStep();
}
