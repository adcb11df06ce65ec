/*
 * Checks timers, ticks, delayed actions and state machines by stepping time by hand. Most tests
 * either pass seconds straight to an object or move the whole engine with Engine::Step, then
 * compare counters or a text that the callbacks have written. The fixture starts at time 0 and
 * shuts the engine down after each test.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "engine/scene/Engine.h"
#include "engine/testing/LogRecorder.h"
#include "framework/time/DelayAction.h"
#include "library/time/MultiStateMachine.h"
#include "library/time/TickManager.h"
#include "library/time/TimeScheduler.h"
#include "library/time/Timer.h"

namespace {

struct TimerTest : testing::Test {
  TimerTest() { Clock::SetUtcMs(0); }
  ~TimerTest() override { Engine::Shutdown(); }
};

TEST_F(TimerTest, TimersCountWhatTheyAreGiven) {
  Timer timer(2);
  EXPECT_FALSE(timer.Update(1.5f));
  EXPECT_TRUE(timer.Update(1.5f));
  EXPECT_EQ(timer.Remain(), 0);
  // A timer of no length counts as complete.
  EXPECT_EQ(Timer(0).Normalize(), 1);

  AdvancedTimer bell(3, 1);
  int cycles = 0, ends = 0;
  bell.onCycle = [&] { ++cycles; };
  bell.onEnd = [&] { ++ends; };
  EXPECT_FALSE(bell.Update(2.5f));
  EXPECT_EQ(cycles, 1);
  EXPECT_TRUE(bell.Update(0.5f));
  EXPECT_FALSE(bell.Update(5));
  // Two cycles and one end make 21. The step of 2.5 brought one cycle, the one to 3 brought the
  // second and the end, and the step after the end brought nothing.
  EXPECT_EQ(cycles * 10 + ends, 21);
}

TEST_F(TimerTest, ALongFrameSharesItsSecondsOut) {
  float frames = 0;
  int seconds = 0;
  TickManager::Tick onSecond = [&] { ++seconds; };
  TickManager::Instance().AddTick([&](float delta) { frames += delta; });
  TickManager::Instance().AddSecond(onSecond);
  // A frame of 2.5 seconds calls the second's listener once; the calls still owed come one in each
  // later frame, which makes 3 once 3 seconds have passed.
  Engine::Step(2.5);
  EXPECT_EQ(frames, 2.5f);
  EXPECT_EQ(seconds, 1);
  Engine::Step(0.25);
  Engine::Step(0.25);
  EXPECT_EQ(seconds, 3);
  TickManager::Instance().RemoveSecond(onSecond);
  Engine::Step(1);
  EXPECT_EQ(seconds, 3);
}

TEST_F(TimerTest, CallsOfOneKeyAreTamed) {
  std::string told;
  auto write = [&](char what) { return [&told, what] { told += what; }; };
  // Made before the first call, since its Awake clears whatever already waits.
  DelayAction::Instance();
  for (char call : {'a', 'b', 'c'}) {
    DelayAction::Debounce("key", 2000, write(call));
    // Taking 32 away makes the letter a capital, so the text tells throttled calls from debounced
    // ones.
    DelayAction::Throttle("key", 400, write(static_cast<char>(call - 32)));
    Engine::Step(0.5);
  }
  // The throttle's 400 ms count from the first step, so "B" is refused; the second step frees the
  // key for "C".
  EXPECT_EQ(told, "AC");
  Engine::Step(1);
  EXPECT_EQ(told, "AC");
  DelayAction::Debounce("other", 0, [] { throw std::runtime_error("spilt milk"); });
  LogRecorder log;
  Engine::Step(0.5);
  Engine::Step(5);
  // Of the three debounced calls the first action is the one that runs, and the throwing one
  // hasn't stopped it.
  EXPECT_EQ(told, "ACa");
}

TEST_F(TimerTest, ManyThreadsPostDelayedActions) {
  // A plain int will do, as the actions run in Engine::Step on this thread; the other threads
  // touch just the atomic counter.
  int ran = 0;
  std::atomic<int> running = 8;
  DelayAction::Instance();
  std::vector<std::jthread> threads;
  for (int i = 0; i < 8; ++i)
    threads.emplace_back([&, i] {
      for (int n = 0; n < 200; ++n) DelayAction::Debounce(std::to_string(i * 1000 + n), 10, [&] { ++ran; });
      --running;
    });
  while (running) Engine::Step(0.001);
  // The first step gives the last calls their due time, the second is past it.
  Engine::Step(0.1);
  Engine::Step(0.1);
  EXPECT_EQ(ran, 1600);
}

struct Door : State<Door> {
  inline static std::string story;
  void Exit() override { story += "exit "; }
};
struct Closed : Door {
  void Enter(const StateData*) override { story += "closed "; }
};
struct Open : Door {
  int knocks = 0;
  void Update() override {
    ChangeState<Closed>();
    ++knocks;  // the state that was left lives to the end of its step
  }
};

TEST_F(TimerTest, EachVisitOfAStateIsANewOne) {
  StateMachine<Door> door;
  door.Update();
  door.Release();
  // Entering Open twice gives two exits, one on the second entry and one when Update changes to
  // Closed; the second visit counts its time from 0.
  door.SetState<Open>();
  EXPECT_EQ(door.LasStateType(), nullptr);
  door.FixedUpdate();
  EXPECT_GT(door.CurrentState()->GetElapsedTime(), 0);
  door.SetState<Open>();
  EXPECT_EQ(door.CurrentState()->GetElapsedTime(), 0);
  door.Update();
  EXPECT_EQ(*door.LasStateType(), typeid(Open));
  EXPECT_EQ(std::exchange(Door::story, ""), "exit exit closed ");
}

struct Guest : MultiState<Guest> {
  void FixedUpdate(float seconds) override {
    // The base adds the seconds first, so a state leaves in the very step that reaches 1: Loud in
    // the second, Guest, added later, in the third.
    MultiState::FixedUpdate(seconds);
    if (GetElapsedTime() >= 1) FinishState();
  }
};
struct Loud : Guest {};

TEST_F(TimerTest, StatesSideBySideLeaveWhenTheyAreDone) {
  MultiStateMachine<Guest> party;
  party.AddState<Loud>();
  party.FixedUpdate(0.5f);
  party.AddState<Guest>();
  party.FixedUpdate(0.5f);
  EXPECT_FALSE(party.Contans<Loud>());
  EXPECT_TRUE(party.Contans<Guest>());
  party.FixedUpdate(0.5f);
  EXPECT_TRUE(party.Empty());
}

}  // namespace
