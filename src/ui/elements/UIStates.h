#pragma once
// The states of an element: it opens, is normal, and closes. They advance with the fixed step.
//   struct Locked : UIStateNormal { void TickUpdate() override; };   cell->ChangeState<Locked>();

#include <tuple>

#include "framework/fsm/StateMachine.h"

namespace Framework::UI {

class UIElement;

// Lives for the call that enters the state: a state copies what it wants to keep.
struct UIStateData : StateData {
  explicit UIStateData(UIElement* view = nullptr) : view(view) {}
  UIElement* view;
};
template <class... P> struct UIStateDataParams : UIStateData {
  explicit UIStateDataParams(UIElement* view, P... values) : UIStateData(view), params(std::move(values)...) {}
  std::tuple<P...> params;
};

class UIStateBase : public State<UIStateBase> {
 public:
  void Enter(const StateData* data) override;
  void FixedUpdate() override;
  std::string ToString() const;  // "class of the element:class of the state"

 protected:
  virtual void TickUpdate() {}  // at the first step, and then once a second
  UIElement* view = nullptr;    // which owns this state

 private:
  float tickDuration_ = 1;
};

// Lasts as long as the element's timeline or its opening clip.
class UIStateOpen : public UIStateBase {
 public:
  using Next = void (*)(UIElement&);  // enters the state that follows
  using Data = UIStateDataParams<Next>;
  void Enter(const StateData* data) override;
  void FixedUpdate() override;

 private:
  Next next_ = nullptr;
  float endTime_ = 0;
};

// In this state and its heirs alone the element's controls act.
class UIStateNormal : public UIStateBase {
 public:
  void Enter(const StateData* data) override;
};

// A normal state that does things at given moments, one a step at most.
class UIStateStep : public UIStateNormal {
 public:
  void FixedUpdate() override;

 protected:
  virtual std::span<const float> TimeSnaps() const = 0;  // rising seconds
  virtual void OnStep(int index) = 0;

 private:
  std::size_t next_ = 0;
};

class UIStateDisable : public UIStateBase {};

// Removes the element when its closing clip has played, or when the state is left before that.
class UIStateClose : public UIStateBase {
 public:
  void Enter(const StateData* data) override;
  void FixedUpdate() override;
  void Exit() override;

 private:
  float endTime_ = 0;
};

}  // namespace Framework::UI
