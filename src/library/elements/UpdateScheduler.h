#pragma once
// UpdateScheduler gives frames, fixed steps and two slower beats to objects that have no node. They are served in the
// order of hooking, one that is hooked during a pass still in that pass, until they unhook or are destroyed.

#include "framework/Singleton.h"

struct IUpdateable : virtual Object {
  virtual void Update() = 0;
};
struct ILateUpdateable : virtual Object {
  virtual void LateUpdate() = 0;
};
struct IFixedUpdateable : virtual Object {
  virtual void FixedUpdate() = 0;
};

class UpdateScheduler : public Manager<UpdateScheduler> {
 public:
  void HookUpdate(IUpdateable* object);
  void HookSecondUpdate(IUpdateable* object);  // a beat that comes late is not caught up
  void HookHalfSecondUpdate(IUpdateable* object);
  void HookLateUpdate(ILateUpdateable* object);
  void HookFixedUpdate(IFixedUpdateable* object);
  void UnhookUpdate(IUpdateable* object);  // from the beats too
  void UnhookLateUpdate(ILateUpdateable* object);
  void UnhookFixedUpdate(IFixedUpdateable* object);
  void DetachFromListener();  // unhooks all

 private:
  template <class T> using List = std::vector<Ref<T>>;
  struct Beat {
    double seconds, due = 0;
    List<IUpdateable> list;
  };
  void Update() override;
  void LateUpdate() override;
  void FixedUpdate() override;

  List<IUpdateable> frames_;
  List<ILateUpdateable> late_;
  List<IFixedUpdateable> fixed_;
  Beat second_{1}, halfSecond_{0.5};
};

// SimpleUpdater counts the game time since it was made, and calls its actions every frame until it stops or goes.
class SimpleUpdater : public IUpdateable, public ILateUpdateable {
 public:
  using Action = Callback<void(SimpleUpdater&)>;
  SimpleUpdater();

  double GetAccumulateTime() const { return seconds_; }
  void BindingUpdateAction(Action action) { update_ = std::move(action); }
  void BindingLateUpdateAction(Action action) { lateUpdate_ = std::move(action); }
  void BindingNewLateUpdateAction(Action action, Ref<Node> node);  // in the frames in which that node is shown
  virtual void StopUpdater();                                      // for good

  void Update() override;
  void LateUpdate() override { lateUpdate_(*this); }

 private:
  double seconds_ = 0;
  Action update_, lateUpdate_;
  std::vector<Ref<Component>> relays_;
};
