#pragma once
// The states of one step: those that wait for the player's hand, and those that then play its result.

#include "engine/media/Audio.h"
#include "minigame/handgames/steps/AsmrLevel.h"

// What a step hides while its result plays: the column holds the seconds, and then the paths.
struct DelayedHide {
  explicit DelayedHide(const MiniGame::AsmrStepNewCfg& step);
  float seconds = 0;
  std::span<const std::string> paths;
};

// Sets the scene for a step: its targets, tool, figures and framing.
class AsmrState_Base : public FsmStateBase {
 public:
  AsmrState_Base(AsmrLevel& level, AsmrStep& step) : level_(level), step_(step), row_(step.Config) {}

 protected:
  struct Target {
    Ref<PolygonCollider> outline;
    AsmrStep* step;
  };

  void OnEnter() override;
  void Update(float deltaTime) override;
  void OnExit() override;

  void ShowTargets(bool show) const;
  void ShowMarker(const Target& target, bool show) const;
  Vec2 PlaceOf(const Target& target) const;  // in the level
  bool PlayersFinished() const { return std::ranges::all_of(players_, &SpinePlayer::Finish); }
  void PlayResult(AsmrStep& step);

  AsmrLevel& level_;
  AsmrStep& step_;
  const MiniGame::AsmrStepNewCfg& row_;
  std::vector<Target> targets_;  // in a group of free order, those of all its open steps
  Tool* tool_ = nullptr;
  std::vector<SpinePlayer> players_;

 private:
  void InitTarget(AsmrStep& step);

  Framing from_, to_;
};

// A tap on the first target.
class AsmrState_Click : public AsmrState_Base {
 public:
  using AsmrState_Base::AsmrState_Base;

 protected:
  void OnEnter() override;
  void Update(float deltaTime) override;
  virtual void HandleClick(AsmrStep& step) { PlayResult(step); }
};

// The tap lets the level's video go on, as far as the step's VideoFrame.
class AsmrState_VideoPlayer : public AsmrState_Click {
 public:
  using AsmrState_Click::AsmrState_Click;

 private:
  void Update(float deltaTime) override;
  void HandleClick(AsmrStep& step) override;
  void OnExit() override;
  Ref<AudioSource> Sound() const;

  bool started_ = false;
};

// The tool follows the finger, and is let go over a target.
class AsmrState_Drag : public AsmrState_Base {
 public:
  using AsmrState_Base::AsmrState_Base;

 private:
  void OnEnter() override;
  void Update(float deltaTime) override;
  const Target* ReachedTarget() const;
  void PlayDragTip();

  bool held_ = false;
};

// Rubbing, spreading and holding: work that winds the step's figures on. The three differ in their measure and hint.
class AsmrState_Process : public AsmrState_Base {
 public:
  using AsmrState_Base::AsmrState_Base;

 private:
  void OnEnter() override;
  void Update(float deltaTime) override;
  void OnExit() override;
  float Measure(float deltaTime);  // of this frame, in widths of the screen or in seconds
  float SpreadChange();            // in pixels
  void ShowTip(bool show);
  void CheckAudio();

  float work_ = 0, progress_ = 0;
  float spread_ = 0;  // between the two fingers, when they last came down or moved together
  std::optional<int> firstSound_;
  bool secondSoundStarted_ = false;
};

// What follows a tap or a drag, with its sound and what it hides meanwhile.
class AsmrState_Result : public AsmrState_Base {
 public:
  using AsmrState_Base::AsmrState_Base;

 protected:
  void OnEnter() override;
  void Update(float deltaTime) override;
  virtual bool IsOver() const = 0;

  float timeScale_ = 1;

 private:
  bool sounded_ = false, wiped_ = false;
};

// The step's figures play to their ends, and the fingers lift.
class AsmrState_PlaySpine : public AsmrState_Result {
 public:
  using AsmrState_Result::AsmrState_Result;

 private:
  void OnEnter() override;
  void OnExit() override;
  bool IsOver() const override { return PlayersFinished() && level_.fingers.TouchEnd(); }
};

// The step's animator plays its clip.
class AsmrState_PlayAnimator : public AsmrState_Result {
 public:
  using AsmrState_Result::AsmrState_Result;

 private:
  void OnEnter() override;
  bool IsOver() const override { return ElapsedTime() >= animTime_; }

  float animTime_ = 0;
};
