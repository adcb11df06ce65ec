#pragma once
// A roller is a prize wheel. It turns before its result is known, and comes to rest exactly on it at any frame rate.
// RollerController is one such spin, RollerView the whole play around it.

#include "engine/ui/Graphic.h"
#include "library/elements/TransformHolder.h"
#include "library/elements/UpdateScheduler.h"
#include "ui/wheels/Course.h"

enum class RollerState { Idle, BounceUp, AddSpeed, Loop, ReduceSpeed, BounceBack, Stop };
using RollerStateDealClass = Leg;

struct RollerControllerConfig {  // seconds and degrees
  float addSpeedTime = 1.5f;
  float loopSpeed = 1000;
  float reduceSpeedTime = 4;
  float leastLoopSpeedTime = 0;
  float bonuceBackRotation = 15;  // how far it goes beyond the result, and then back
  float bounceBackTime = 0.3f;
};

// Rotations count clockwise.
class RollerController : public Object {
 public:
  RollerController(Ref<Node> roller, const RollerControllerConfig& config) : roller_(roller), config_(config) {}

  Signal StartRolling();           // complete when the wheel rests, or is gone
  void SetResult(float rotation);  // of no use once the end of the loop is settled
  void StopRolling();              // where it is
  // Told every frame: 1 at full speed, below 0 on the way back.
  void BindUpdateSpeedProgress(Callback<void(float)> action) { onSpeed_ = std::move(action); }

  // The entry of a state with that number, counted from 0, or none.
  RollerStateDealClass* GetState(RollerState state, int index = 0);
  bool ReplaceState(RollerState state, RollerStateDealClass dealClass, int index = 0);

 protected:
  virtual void BuildRollerStateList();  // at the first need
  void AddState(RollerState state, RollerStateDealClass dealClass);

 private:
  double ReduceSpeedRotation() const { return double{config_.loopSpeed} * config_.reduceSpeedTime / 3; }
  double LoopDuration(const Leg& loop);
  void Update(SimpleUpdater& updater);

  Ref<Node> roller_;
  RollerControllerConfig config_;
  Course course_;
  std::vector<RollerState> states_;  // of its legs
  std::optional<double> result_, loopDuration_;
  std::optional<SimpleUpdater> updater_;
  Callback<void(float)> onSpeed_;
  double rotation_ = 0, time_ = 0;  // in the last frame
  Signal stopped_;
};

struct RollerElementConfig {
  virtual ~RollerElementConfig() = default;
  int index = 0;  // of the element that shows it
};

// A sector of the wheel.
class RollerElement : public TransformHolder {
 public:
  using TransformHolder::TransformHolder;
  virtual void RefreshState(const RollerElementConfig&, const Args&) {}
};

// A feature's wheel names its sectors and overrides the steps at which it waits.
class RollerView : public TransformHolder {
 public:
  using TransformHolder::TransformHolder;
  using ElementConfigs = std::vector<std::shared_ptr<RollerElementConfig>>;

  void Init();
  virtual Task<> PerformRoller();
  virtual void RefreshRewardState(const Args& args);
  virtual void ResetRotation() { wheelContent->SetLocalRotation({}); }
  int GetElementCount() const { return static_cast<int>(rollerElementConfigList.size()); }

 protected:
  // --- What it is made of ---
  virtual ElementConfigs BuildRollerElementConfigList() { return {}; }
  virtual RollerControllerConfig BuildRollerConfig() { return {}; }
  virtual Ref<Node> GetWheelElementTransform(int index) = 0;
  virtual Ref<Node> GetWheelContentTransform() = 0;
  virtual std::unique_ptr<RollerElement> CreateRollerElement(Ref<Node> node);
  virtual std::unique_ptr<RollerController> CreateRollingController();
  virtual Ref<Graphic> GetRollerStartBtn() const { return transform->Get<Graphic>(); }  // what takes its touches

  // --- The play, in its order ---
  virtual void ResetRollerOnShow();
  virtual Task<> Open();
  virtual Task<> StartSpin() { return {}; }
  virtual Task<> OnClickStartBtn() { return {}; }
  virtual Task<> GetDataReceiveTask() { return {}; }  // while it turns
  virtual int GetStopIndex() { return 0; }
  virtual float GetStopRotation();
  virtual Task<> OnRollingFinish() { return {}; }
  virtual Task<> CollectReward() { return Close(); }
  virtual Task<> Close();

  ElementConfigs rollerElementConfigList;
  RollerControllerConfig rollerConfig;
  std::vector<std::unique_ptr<RollerElement>> rollerElementList;
  Ref<Node> wheelContent;
};
