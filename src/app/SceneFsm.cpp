/*
 * Owns one object for each scene state and moves between them. Each request becomes a task that
 * waits for the end of the frame, then leaves the old state, enters the new one and sends an event
 * after each step. The named ways, such as BackHome, only pack the target and its arguments for
 * the state that leads there.
 */
#include "app/SceneFsm.h"

#include "app/SceneHooks.h"
#include "app/SceneStates.h"
#include "ui/guide/Guide.h"

void SceneFsm::Awake() {
  auto add = [&](auto* state) { states_.emplace(static_cast<IFsmState*>(state)->Type(), state); };
  add(new SceneFsmLoading);
  add(new SceneFsmLogin);
  add(new SceneFsmHome);
  add(new SceneFsmGame);
  add(new SceneFsmTransition);
  add(new SceneFsmBackHome);
  add(new SceneFsmLoadRoom);
  add(new SceneFsmBackLogin);
}

void SceneFsm::Update() {
  if (current_) current_->Update(Clock::Delta());
}

// Compares with the state at the time of asking, not with changes still waiting. At Game, asking
// for LoadRoom, Home and Game in one frame drops the last and ends at Home.
void SceneFsm::ChangeState(StatusType type, Args args) {
  if (type != GetCurrSceneType()) ChangeStateForce(type, std::move(args));
}

// A type without a registered state, such as Non, makes at() throw.
void SceneFsm::ChangeStateForce(StatusType type, Args args) { Run(Change(states_.at(type).get(), std::move(args))); }

Task<> SceneFsm::Change(IFsmState* next, Args args) {
  co_await EndOfFrame();
  // A way that has ended in the frame of the return to login leads nowhere.
  const bool needsLogin = next->Type() == StatusType::Game || next->Type() == StatusType::BackHome ||
                          next->Type() == StatusType::Transition;
  if (needsLogin && GetCurrSceneType() == StatusType::BackLogin) co_return;
  auto& events = EventDispatcher::Instance();
  if (current_) {
    Guarded("leaving a scene", [&] { current_->Exit(); });
    Guarded("leaving a scene", [&] { events.SendEventImmediately(EventExitFsmState(current_)); });
  }
  // Set before Enter, so that what Enter calls already finds the new state as the current one.
  current_ = next;
  Guarded("entering a scene", [&] { current_->Enter(args); });
  events.SendEventImmediately(EventEnterFsmState(current_));
}

void SceneFsm::EnterGame() {
  if (!current_ || IsAtLogin()) ChangeState(StatusType::LoadRoom, {StatusType::Home, -1});
}

void SceneFsm::BackToLogin() { ChangeState(StatusType::BackLogin, {StatusType::Login}); }

void SceneFsm::BackHome(Args args) {
  // The target has to come first, where Destination looks for it: {Buy, 101099} becomes {BackHome,
  // Buy, 101099}.
  args.insert(args.begin(), Value(StatusType::BackHome));
  ChangeState(StatusType::Transition, std::move(args));
}

void SceneFsm::TransitionGame(int board, int orderType) {
  auto& hooks = SceneHooks::Instance();
  hooks.board.Refresh(board);
  Tutorial().FinishCurrent(GuideTargetType::PlayButton);
  ChangeState(StatusType::Transition, {StatusType::Game, board, orderType});
}

bool SceneFsm::IsInSceneHome() const {
  return GetCurrSceneType() == StatusType::Home || GetCurrSceneType() == StatusType::BackHome;
}

// BackLogin counts as well, so that EnterGame works from there after a logout.
bool SceneFsm::IsAtLogin() const {
  return GetCurrSceneType() == StatusType::Login || GetCurrSceneType() == StatusType::BackLogin;
}

template class Manager<SceneFsm>;
template class Singleton<SceneHooks>;
