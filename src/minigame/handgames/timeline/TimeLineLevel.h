#pragma once
// TimeLineLevel is a level of taps. Each tap starts a time line, and a step is done when enough of them have ended.

#include "minigame/handgames/HandLevel.h"
#include "minigame/handgames/timeline/TimeLine.h"

class TimeLineLevel : public HandLevel {
 public:
  void Init(const MiniGame::AsmrLevelCfg& row) override;
  void SetFinish() override;

  void ExecuteTimeLine(int timeLineId, Callback<void()> onEnd = {});
  bool TaskRuning() const { return taskRunning_; }  // taps rest meanwhile

 private:
  void StartStep();
  void EndTimeLine(bool counts, const Callback<void()>& onEnd);
  void FinishedStep();
  void GoToNextStep();
  int Complete() const { return stepIndex_ * 100 / static_cast<int>(steps_.size()); }  // percent

  Ref<TimeLine> timeLine_;
  std::vector<const MiniGame::AsmrStepCfg*> steps_;
  int stepIndex_ = 0;
  std::optional<int> endsToCome_;  // of time lines, until the step is done; none between two steps
  bool taskRunning_ = false;
};
