#pragma once
// StateMachine has one state at a time. Each visit is a new object, so a state never keeps anything of an earlier one.
//   struct Door : State<Door> { virtual void Knock() {} };
//   struct Open : Door { void Enter(const StateData* data) override; };
//   StateMachine<Door> door;  door.SetState<Open>();  door.CurrentState()->Knock();
// The owner calls Update and FixedUpdate.

#include <memory>
#include <typeinfo>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/TypeName.h"

// What a state is told when it is entered; derived classes carry it.
struct StateData {
  virtual ~StateData() = default;
};

template <class TState> class StateMachine {
 public:
  TState* CurrentState() const { return current_.get(); }
  const std::type_info* LasStateType() const { return last_; }  // of the state before; none at first

  template <class T> T* SetState(const StateData* data = nullptr) {
    if (current_) {
      last_ = &typeid(*current_);
      current_->Exit();
      left_.push_back(std::move(current_));
    }
    auto* entered = new T;
    current_.reset(entered);
    entered->SetStateMachine(this);
    engine::Log::Note("{0} Enter", engine::TypeName<T>());
    entered->Enter(data);
    return entered;
  }

  void Update() {
    left_.clear();
    if (current_) current_->Update();
  }
  void FixedUpdate() {
    left_.clear();
    if (current_) current_->FixedUpdate();
  }
  void Release() {  // the state stays current
    if (current_) current_->Exit();
  }

 private:
  std::unique_ptr<TState> current_;
  std::vector<std::unique_ptr<TState>> left_;  // live on until the next frame: one of them may have called SetState
  const std::type_info* last_ = nullptr;
};

template <class TState> class State {
 public:
  virtual ~State() = default;
  virtual void Enter(const StateData*) {}
  virtual void Update() {}
  virtual void FixedUpdate() { elapsedTime_ += engine::Clock::FixedDelta; }
  virtual void Exit() {}

  void SetStateMachine(StateMachine<TState>* machine) { stateMachine = machine; }
  float GetElapsedTime() const { return elapsedTime_; }  // seconds, as counted by FixedUpdate

 protected:
  template <class T> T* ChangeState(const StateData* data = nullptr) {
    return stateMachine->template SetState<T>(data);
  }
  StateMachine<TState>* stateMachine = nullptr;

 private:
  float elapsedTime_ = 0;
};
