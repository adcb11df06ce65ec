#pragma once
// SpinePlayer moves one figure of a step. At first the finger's progress winds its animation on; near the end, or when
// told, it runs on by itself, through all the names that the step gives it: "brush-gleam".

#include "config/tables/MiniGameTables.h"
#include "engine/animation/Skeleton.h"

class SpinePlayer {
 public:
  static constexpr float kRunOnFrom = 0.9f;  // of the progress

  SpinePlayer(Ref<Skeleton> figure, const MiniGame::AsmrStepNewCfg& step, std::string_view animations);

  void WindTo(float progress);
  void RunOn();  // at the step's speed
  void Update(float deltaTime);
  void JumpToTheEnd();
  bool Finish() const { return finished_; }

  static float TimeScale(const MiniGame::AsmrStepNewCfg& step);

 private:
  void StartAnim();

  Ref<Skeleton> figure_;
  const MiniGame::AsmrStepNewCfg* step_;
  std::vector<std::string> names_;
  std::size_t index_ = 0;
  bool runsOn_ = false, finished_ = false;
};
