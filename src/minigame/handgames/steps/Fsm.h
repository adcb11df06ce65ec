#pragma once
// Fsm holds the state that a level is in. A state serves one entry, and may ask for the next one from inside its own
// calls: the change happens at once, and the old state lives until its call has returned.

class FsmStateBase {
 public:
  virtual ~FsmStateBase() = default;
  virtual void OnEnter() {}
  virtual void Update(float deltaTime) = 0;
  virtual void OnExit() {}

  float ElapsedTime() const { return elapsedTime_; }  // seconds since the entry

 private:
  friend class Fsm;
  float elapsedTime_ = 0;
};

class Fsm {
 public:
  template <class State, class... A> void ChangeState(A&&... arguments) {
    const auto next = std::make_shared<State>(std::forward<A>(arguments)...);
    Leave();
    current_ = next;
    current_->OnEnter();
  }

  void Update(float deltaTime) {
    const auto state = current_;
    if (!state) return;
    state->elapsedTime_ += deltaTime;
    state->Update(deltaTime);
  }

  void Leave() {
    const auto old = std::exchange(current_, nullptr);
    if (old) old->OnExit();
  }

 private:
  std::shared_ptr<FsmStateBase> current_;
};
