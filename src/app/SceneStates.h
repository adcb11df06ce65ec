#pragma once
// The scenes, each a short script: what is switched on and off when the player enters, and where the way leads on.

#include "app/SceneFsm.h"

// Argument 0 of a state that leads on is the next state; the others are handed to that one.
struct Destination {
  Destination() = default;
  explicit Destination(const Args& given);
  StatusType type = StatusType::Non;
  Args args;
};

class SceneFsmLoading : public IFsmState {
  StatusType Type() const override { return StatusType::Loading; }
  void Enter(const Args& args) override;
  void Exit() override;
  void Finish();
  Destination next_;
};

class SceneFsmLogin : public IFsmState {
  StatusType Type() const override { return StatusType::Login; }
  void Enter(const Args& args) override;
  void Exit() override;
};

// The entry into the home world, which waits until the world is ready.
class SceneFsmLoadRoom : public IFsmState {
  StatusType Type() const override { return StatusType::LoadRoom; }
  void Enter(const Args& args) override;
  void Update(float seconds) override;
  void Exit() override;
  void LoadingFinished();
  void HandOver();
  Destination next_;
  bool waiting_ = false, loaded_ = false;
  float readyTime_ = 0;  // seconds, over all visits: only the first one waits
};

// The first arrival at home after login.
class SceneFsmHome : public IFsmState {
  StatusType Type() const override { return StatusType::Home; }
  void Enter(const Args& args) override;
  void Update(float seconds) override;
  void Exit() override;
};

// The way between home and the merge board.
class SceneFsmTransition : public IFsmState {
  StatusType Type() const override { return StatusType::Transition; }
  StatusType Heading() const override { return next_.type; }
  void Enter(const Args& args) override;
  Task<> ToBoard();
  Task<> ToHome();
  Destination next_;
  TaskHandle way_, aside_;  // the script, and what it has left to go on beside it
};

class SceneFsmGame : public IFsmState {
  StatusType Type() const override { return StatusType::Game; }
  void Enter(const Args& args) override;
  void Exit() override;
};

class SceneFsmBackHome : public IFsmState {
  StatusType Type() const override { return StatusType::BackHome; }
  void Enter(const Args& args) override;
  void Update(float seconds) override;
};

class SceneFsmBackLogin : public IFsmState {
  StatusType Type() const override { return StatusType::BackLogin; }
  void Enter(const Args& args) override;
  void Exit() override;
};
