#pragma once
// SceneFsm knows where the player is: loading, at login, on the merge board, at home or on the way.
//   SceneFsm::Instance().BackHome();
//   if (SceneFsm::Instance().GetCurrSceneType() == StatusType::Game) ...
// A change that is asked for comes at the end of the frame; several in one frame come one after the other.

#include "engine/core/Args.h"
#include "framework/events/EventDispatcher.h"

enum class StatusType { Non, Loading, Login, Game, Home, BackHome, Transition, LoadRoom, BackLogin };

class IFsmState : public Object {
 public:
  virtual StatusType Type() const = 0;
  virtual StatusType Heading() const { return Type(); }
  virtual void Enter(const Args& args) = 0;
  virtual void Update(float seconds) { (void)seconds; }
  virtual void Exit() {}
};

struct EventExitFsmState : BaseEvent {
  explicit EventExitFsmState(IFsmState* state = nullptr) : BaseEvent(EventEnum::ExitFsmState), State(state) {}
  IFsmState* State;
};
struct EventEnterFsmState : BaseEvent {
  explicit EventEnterFsmState(IFsmState* state = nullptr) : BaseEvent(EventEnum::EnterFsmState), State(state) {}
  IFsmState* State;
};

class SceneFsm : public Manager<SceneFsm> {
 public:
  bool ClientInited = false;  // loaded since the start or the last return to login
  bool ClientLogin = false;   // has reached home since then

  void StartGame() { ChangeState(StatusType::Loading, {StatusType::Login}); }
  // Nothing happens when that state is the current one.
  void ChangeState(StatusType type, Args args = {});
  void ChangeStateForce(StatusType type, Args args = {});  // leaves the current state and enters it again

  void EnterGame();  // from login
  void BackToLogin();
  void BackHome(Args args = {});                           // with a pending decoration operation, if any
  void TransitionGame(int board = 0, int orderType = -1);  // to a board, and there to the first order of a type

  StatusType GetCurrSceneType() const { return current_ ? current_->Type() : StatusType::Non; }
  StatusType GetHeadingSceneType() const {
    return current_ ? current_->Heading() : StatusType::Non;
  }  // on the way: where to
  bool IsInSceneHome() const;
  bool IsAtLogin() const;

 protected:
  void Awake() override;
  void Update() override;

 private:
  Task<> Change(IFsmState* next, Args args);

  std::map<StatusType, std::unique_ptr<IFsmState>> states_;
  IFsmState* current_ = nullptr;
};
extern template class Manager<SceneFsm>;
