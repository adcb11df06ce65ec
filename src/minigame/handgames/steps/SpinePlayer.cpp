/*
 * Steps through a list of animations in two phases. While the finger leads, WindTo sets the place
 * in the current one and Update does nothing; once runsOn_ is set, Update moves time on and starts
 * each next name until the last has ended.
 */
#include "minigame/handgames/steps/SpinePlayer.h"

#include "framework/text/StringUtils.h"
#include "minigame/handgames/steps/LevelIds.h"

SpinePlayer::SpinePlayer(Ref<Skeleton> figure, const MiniGame::AsmrStepNewCfg& step, std::string_view animations)
    : figure_(std::move(figure)), step_(&step) {
  for (auto& name : StringUtils::Split(animations, '-')) names_.emplace_back(name);
  // Only the Advance calls here may move the figure, or its own clock would pull against the
  // finger.
  figure_->autoAdvance = false;
  StartAnim();
}

void SpinePlayer::WindTo(float progress) {
  if (runsOn_) return;
  runsOn_ = progress >= kRunOnFrom;
  // Advance takes a difference: with an end of 1, a progress of 0.5 and a time of 0.3 it moves by
  // 0.2.
  if (const auto* entry = figure_->Current()) figure_->Advance(entry->end * progress - static_cast<float>(entry->time));
}

void SpinePlayer::RunOn() {
  runsOn_ = true;
  // The speed belongs to the entry playing now. StartAnim sets none, so later names run at their
  // own pace.
  if (auto* entry = figure_->Current()) entry->speed = TimeScale(*step_);
}

void SpinePlayer::Update(float deltaTime) {
  if (!runsOn_ || finished_) return;
  // A figure with no entry counts as ended, which lets a missing animation be passed over.
  if (const auto* entry = figure_->Current(); !entry || entry->time >= entry->end) {
    finished_ = index_ + 1 == names_.size();
    if (finished_) return;
    ++index_;
    StartAnim();
  }
  figure_->Advance(deltaTime);
}

void SpinePlayer::JumpToTheEnd() {
  index_ = names_.size() - 1;
  StartAnim();
  figure_->Advance(figure_->Length(names_.back()));
}

float SpinePlayer::TimeScale(const MiniGame::AsmrStepNewCfg& step) {
  // The result is above zero even for an unfilled column, so callers may divide by it.
  return step.SpineAnimNameTimeScaleFactor > 0 ? step.SpineAnimNameTimeScaleFactor : 1;
}

void SpinePlayer::StartAnim() {
  auto& name = names_[index_];
  if (!figure_->Has(name)) {
    Log::Error("The step {0} lacks its animation {1}", step_->Id, name);
    figure_->SetEmpty();
    return;
  }
  figure_->Set(name, false);
  // The head start applies to each name of such a step, since they all start here.
  if (std::ranges::count(LevelIds::kStepsWithAHeadStart, step_->Id) > 0) figure_->Advance(LevelIds::kHeadStart);
}
