/*
 * The machine owns its states: AddState creates and enters one at once, while FinishState only
 * notes it for removal. FixedUpdate steps the states first, then exits and destroys the noted
 * ones. It is the only step that the machine passes on to them.
 */
#pragma once
// MultiStateMachine runs any number of states side by side. A state that has finished leaves at the end of the next
// step.

#include <algorithm>

#include "framework/fsm/StateMachine.h"

template <class TState> class MultiStateMachine {
 public:
  template <class T> T* AddState(const StateData* data = nullptr) {
    auto* added = new T;
    activeStates_.emplace_back(added);
    // This comes before Enter, so that a state can add others or finish itself while it enters.
    added->SetStateMachine(this);
    engine::Log::Note("{0} Enter", engine::TypeName<T>());
    added->Enter(data);
    return added;
  }
  void RemoveState(TState* state) { removeStates_.push_back(state); }
  template <class T> bool Contans() const {  // derived types don't count
    return std::ranges::any_of(activeStates_, [](auto& state) { return typeid(*state) == typeid(T); });
  }
  bool Empty() const { return activeStates_.empty(); }

  void FixedUpdate(float seconds) {
    // A state may add others during its step, which can move the vector's storage; hence the index
    // instead of iterators. The count is taken beforehand, so newcomers get their first step next
    // time.
    for (std::size_t i = 0, count = activeStates_.size(); i < count; ++i) activeStates_[i]->FixedUpdate(seconds);
    // The list is emptied before the loop, so a removal asked for by an Exit waits for the next
    // step.
    for (auto* state : std::exchange(removeStates_, {})) {
      auto found = std::ranges::find(activeStates_, state, [](auto& active) { return active.get(); });
      // A state noted twice is gone the second time. Only addresses are compared, so the destroyed
      // object isn't touched.
      if (found == activeStates_.end()) continue;
      state->Exit();
      activeStates_.erase(found);
    }
  }

 private:
  std::vector<std::unique_ptr<TState>> activeStates_;
  std::vector<TState*> removeStates_;
};

template <class TState> class MultiState {
 public:
  virtual ~MultiState() = default;
  virtual void Enter(const StateData*) {}
  virtual void Update() {}
  // An override that doesn't call this one leaves GetElapsedTime standing still.
  virtual void FixedUpdate(float seconds) { elapsedTime_ += seconds; }
  virtual void Exit() {}

  void SetStateMachine(MultiStateMachine<TState>* machine) { stateMachine = machine; }
  float GetElapsedTime() const { return elapsedTime_; }

 protected:
  void FinishState() { stateMachine->RemoveState(static_cast<TState*>(this)); }
  template <class T> T* AddState(const StateData* data = nullptr) { return stateMachine->template AddState<T>(data); }
  MultiStateMachine<TState>* stateMachine = nullptr;

 private:
  float elapsedTime_ = 0;
};
