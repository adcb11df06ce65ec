/*
 * Plays one row of actions on a level and decides when the row is over. Play starts a delayed task
 * for each action it finds, and an action whose FinishedTrigger is 1 gets a callback into
 * CheckEnd. There reportsToCome_ is counted down, and once it is used up the closing actions run,
 * the waiting tasks stop and onEnd_ is called. Play and Drop both raise run_, so a report from an
 * earlier time line is ignored.
 */
#include "minigame/handgames/timeline/TimeLine.h"

#include "app/audio/AudioManager.h"
#include "config/tables/MiniGameConfigManager.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/Tween.h"

namespace {

using MiniGame::AsmrActionCfg;
using MiniGame::AsmrActionType;

const AsmrActionCfg* FindAction(int id) { return MiniGameConfigManager::Instance().AsmrActionCfgList.Find(id); }

// One action being done. What it names and the level lacks is left out, and never holds its report back.
class Action {
 public:
  // An Action lives only for one call of Execute and holds the row and the level by reference.
  // What has to outlast it, such as the end of a clip or a move, takes a copy of report_.
  Action(const AsmrActionCfg& row, const Node& level, Callback<void()> report)
      : row_(row), level_(level), report_(std::move(report)) {}

  void Execute() const {
    switch (row_.Type) {
      case AsmrActionType::ShowObjects: return ShowHide();
      case AsmrActionType::PlaySkeleton: return PlayAnimations();
      case AsmrActionType::SetSkin: return SetSkins();
      case AsmrActionType::Move: return Move();
      case AsmrActionType::PlaySound: return PlaySound();
      case AsmrActionType::PauseSkeleton: return SetSpeeds(0);
      case AsmrActionType::ResumeSkeleton: return SetSpeeds(1);
      case AsmrActionType::PlaySkeletonByTime: return PlayPartOfAnimation();
      case AsmrActionType::StopSound:  // sounds play once, and to their end
      case AsmrActionType::StopAction: return report_();
    }
  }

 private:
  Ref<Node> Thing(const std::string& name) const { return level_.Find("Root/" + name); }
  Ref<Skeleton> Figure(const std::string& name) const {
    const auto thing = Thing(name);
    return thing ? thing->Get<Skeleton>() : nullptr;
  }

  void ShowHide() const {
    for (auto& name : row_.Parameters1)
      if (const auto thing = Thing(name)) thing->SetActive(row_.Parameters.at(0) == 1);
    report_();
  }

  void PlayAnimations() const {
    enum Manner { HoldLastFrame = -2, HoldFirstFrame = -1, Loop = 1 };  // any other number plays it once
    // The shortest of the three lists sets the count, so surplus entries are ignored and the
    // indexing below stays in range.
    const auto count = std::min({row_.Parameters.size(), row_.Parameters1.size(), row_.Parameters2.size()});
    for (std::size_t i = 0; i < count; ++i) {
      const int manner = row_.Parameters[i];
      const bool holds = manner == HoldLastFrame || manner == HoldFirstFrame;
      const auto figure = Figure(row_.Parameters1[i]);
      if (!figure) {
        // A missing figure reports at once, in place of the clip end that will never come. A held
        // frame sends no report, with or without its figure.
        if (!holds) report_();
        continue;
      }
      // Takes away the report of an earlier clip, which would otherwise be sent again when the new
      // one ends.
      figure->onLoopEnd.Clear();
      auto& entry = figure->Set(row_.Parameters2[i], manner == Loop);
      // The jump to the end has to come before the speed becomes 0, which then keeps the pose
      // there.
      if (manner == HoldLastFrame) figure->Advance(entry.end);
      if (holds)
        entry.speed = 0;
      else
        figure->onLoopEnd += [report = report_](Skeleton::Entry&) { report(); };
    }
  }

  void SetSkins() const {
    for (auto& name : row_.Parameters1) {
      const auto figure = Figure(name);
      if (!figure) continue;
      figure->ResetPose();
      figure->SetSkin(name, row_.Parameters2);
    }
    report_();
  }

  void Move() const {
    const auto thing = Thing(row_.Parameters1.at(0));
    // Text that is no number reads as 0, while a missing entry throws and is caught in Execute
    // below.
    auto number = [this](std::size_t index) { return std::strtof(row_.Parameters2.at(index).c_str(), nullptr); };
    const Vec3 place{number(0), number(1), number(2)};
    const int milliseconds = row_.Parameters.at(0);
    if (thing && milliseconds > 0) {
      MoveTo(thing.get(), place, milliseconds / 1000.0).OnComplete(report_);
      return;
    }
    if (thing) thing->SetLocalPosition(place);
    report_();
  }

  void PlaySound() const { AudioManager::Instance().PlaySound(row_.Parameters1.at(0)); }

  void SetSpeeds(float speed) const {
    for (auto& name : row_.Parameters1)
      if (const auto figure = Figure(name)) figure->speed = speed;
    report_();
  }

  void PlayPartOfAnimation() const {
    const auto figure = Figure(row_.Parameters1.at(0));
    if (!figure) return;
    auto seconds = [this](std::size_t index) { return static_cast<float>(row_.Parameters.at(index)) / 1000; };
    figure->onLoopEnd.Clear();
    auto& entry = figure->Set(row_.Parameters2.at(0), false);
    // Parameters are milliseconds: 200 and 700 play the clip from 0.2 to 0.7 seconds. An end of 0
    // keeps the clip's own end, but the entry must be there.
    entry.start = seconds(0);
    if (seconds(1) > 0) entry.end = seconds(1);
    figure->Advance(0);
  }

  const AsmrActionCfg& row_;
  const Node& level_;
  Callback<void()> report_;
};

// An action with too few parameters is logged and counts as finished.
void Execute(const AsmrActionCfg& row, const Node& level, const Callback<void()>& report) {
  // The methods that read with at() do so before they report, so a row that is too short hasn't
  // reported yet when it lands in the catch.
  try {
    Action(row, level, report).Execute();
  } catch (const std::out_of_range&) {
    Log::Error("The action {0} lacks a parameter", row.Id);
    report();
  }
}

}  // namespace

void TimeLine::Play(const Row& row, Callback<void()> onEnd) {
  Drop();
  row_ = &row;
  onEnd_ = std::move(onEnd);
  reportsToCome_ = 0;
  bool anyReports = false;
  auto& awaited = row.NeedWatingActionFinished;
  for (std::size_t i = 0; i < std::min(row.ExcuteStartTime.size(), row.ExcuteActionId.size()); ++i) {
    const auto* action = FindAction(row.ExcuteActionId[i]);
    if (!action) continue;
    Run(ExecuteLater(action, row.ExcuteStartTime[i]));
    anyReports |= action->FinishedTrigger == 1;
    // Counts how many reports to await, not whose. With [0, 1, 1] and three reporting actions at
    // 0, 500 and 1000 ms the count is 2, and the reports at 0 and 500 ms use it up. With nothing
    // awaited the first report ends the time line.
    if (i < awaited.size() && awaited[i] == 1) ++reportsToCome_;
  }
  if (!anyReports) Run(EndAfterTheLastAction());
}

void TimeLine::Drop() {
  ++run_;
  StopTasks();
}

Task<> TimeLine::ExecuteLater(const AsmrActionCfg* action, int milliseconds) {
  co_await Seconds(milliseconds / 1000.0);
  Callback<void()> report;
  if (action->FinishedTrigger == 1) report = {this, [this, run = run_] { CheckEnd(run); }};
  Execute(*action, *GetNode(), report);
}

// Or a time line without a report would keep the taps away for good.
Task<> TimeLine::EndAfterTheLastAction() {
  auto& starts = row_->ExcuteStartTime;
  co_await Seconds(starts.empty() ? 0 : std::ranges::max(starts) / 1000.0);
  // CheckEnd stops waiting tasks, so the extra frame leaves room for actions due at this same
  // moment.
  co_await NextFrame();
  reportsToCome_ = 0;
  CheckEnd(run_);
}

void TimeLine::CheckEnd(int run) {
  if (run != run_) return;
  --reportsToCome_;
  // The count goes on below 0, so each later report of a looping clip passes here too and repeats
  // the closing actions and onEnd_.
  if (reportsToCome_ > 0) return;
  // These get an empty report, so none of them leads back into CheckEnd.
  for (const int id : row_->FinishedExcuteActionId)
    if (const auto* action = FindAction(id)) Execute(*action, *GetNode(), {});
  StopTasks();
  // The copy is what runs, because a Play inside it assigns onEnd_ anew.
  const auto onEnd = onEnd_;  // which may begin the next time line
  onEnd();
}
