#pragma once
// The states of a level in which the player only watches: its opening, and the comparison of before and after.

#include "minigame/handgames/steps/AsmrLevel.h"

// Stands still for a second, zooms for one and holds for one. A level with a video begins at once.
class AsmrState_Intro : public FsmStateBase {
 public:
  explicit AsmrState_Intro(AsmrLevel& level) : level_(level) {}

 private:
  void OnEnter() override;
  void Update(float deltaTime) override;

  AsmrLevel& level_;
  Framing from_, to_;
};

// The camera steps back, and behind the curtain the scene becomes what it was before the first step.
class AsmrState_Finish : public FsmStateBase {
 public:
  explicit AsmrState_Finish(AsmrLevel& level) : level_(level) {}

 private:
  void OnEnter() override;
  void Update(float deltaTime) override;

  AsmrLevel& level_;
  Framing from_, to_;
  float uiAnimTime_ = 0;  // of the curtain's moves
  Ref<Node> copy_;
};

// The finished scene plays "finish" over the untouched one, and the level is over.
class AsmrState_Diff : public FsmStateBase {
 public:
  AsmrState_Diff(AsmrLevel& level, Ref<Node> copy) : level_(level), copy_(std::move(copy)) {}

 private:
  void OnEnter() override;
  void Update(float deltaTime) override;

  AsmrLevel& level_;
  Ref<Node> copy_;
  float animTime_ = 1;
};
