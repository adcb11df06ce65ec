/*
 * Drives the event dispatcher, the typed event bus, hooks, coroutines and singletons, with frames
 * advanced by hand through Engine::Step. Listeners mostly append to one string, so a single
 * comparison checks who was called, how often and in which order. Queued events, waiting tasks and
 * delays move on only when a test steps the engine, while immediate dispatch calls listeners
 * before it returns. Two tests raise events from other threads to check that listeners still run
 * only within a step.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <latch>
#include <thread>

#include "engine/core/Worker.h"
#include "engine/scene/Engine.h"
#include "engine/testing/LogRecorder.h"
#include "framework/Hook.h"
#include "framework/async/Async.h"
#include "framework/events/EventBus.h"
#include "framework/events/EventDispatcher.h"
#include "framework/time/CoroutineManager.h"
#include "framework/time/DelayAction.h"
#include "sdk/EventSpawner.h"
#include "sdk/background/DelayActionManager.h"

namespace {

struct EventTest : testing::Test {
  // Runs after each test, before the members go, so listeners that still point to this fixture
  // find heard alive during the shutdown.
  ~EventTest() override { Engine::Shutdown(); }
  EventDispatcher& events = EventDispatcher::Instance();
  std::string heard;
  // The text is copied into the listener, but the listener holds a plain pointer to the fixture
  // and mustn't outlive it.
  EventDispatcher::Listener Write(std::string what) {
    return [this, what] { heard += what; };
  }
};

TEST_F(EventTest, QueuedEventsComeInOrderWithTheFrame) {
  EXPECT_FALSE(events.DispatchEvent("A"));
  EXPECT_FALSE(events.DispatchEventImmediately("A"));
  // C is raised immediately and so lands inside A's delivery, before "+". B is queued behind the
  // second A, yet still comes within the same step: A1 C +, A2 C +, then B B.
  events.AddEventListener("A", [&](const BaseEvent& event) {
    heard += "A" + std::to_string(event.datas.Get<int>(0));
    events.DispatchEvent("B");
    events.DispatchEventImmediately("C");
  });
  events.AddEventListener("B", Write("B"));
  events.AddEventListener("C", Write("C"));
  EXPECT_TRUE(events.DispatchEvent("A", {1}));
  EXPECT_TRUE(events.DispatchEvent("A", {2}));
  // Added after both events were queued and still heard by both: listeners are looked up at
  // delivery, not when the event is raised.
  events.AddEventListener("A", Write("+"));
  EXPECT_EQ(heard, "");
  Engine::Step(0.1);
  EXPECT_EQ(heard, "A1C+A2C+BB") << "the event dropped at first never comes";
  events.DispatchEvent("A");
  events.ClearEvent();
  Engine::Step(0.1);
  EXPECT_EQ(heard, "A1C+A2C+BB");
}

TEST_F(EventTest, AListenerAddedTwiceHearsTwiceAndLeavesOnce) {
  auto listener = Write("x");
  // Both constants must stand for the same event: the listener is added once under each, and one
  // GET_NEW_HEAD calls it twice.
  events.AddEventListener(EventEnum::VIEW_NEW_HEAD, listener);
  events.AddEventListener(EventEnum::GET_NEW_HEAD, listener);
  events.DispatchEventImmediately(EventEnum::GET_NEW_HEAD);
  EXPECT_EQ(heard, "xx");
  // Each removal takes away one registration, so the next event adds one "x" and not two. An
  // unknown event name is ignored.
  events.RemoveEventListener(EventEnum::GET_NEW_HEAD, listener);
  events.RemoveEventListener("unknown", listener);
  events.DispatchEventImmediately(EventEnum::GET_NEW_HEAD);
  EXPECT_EQ(heard, "xxx");
  events.RemoveEventListener(EventEnum::GET_NEW_HEAD, listener);
  EXPECT_FALSE(events.DispatchEventImmediately(EventEnum::GET_NEW_HEAD));
}

struct Harvest : BaseEvent {
  Harvest(int plums = 0) : BaseEvent("HARVEST"), plums(plums) {}
  int plums;
};
struct Cook : Component {
  int plums = 0;
  // An event that isn't a Harvest arrives as null. The 100 makes that case visible in the sum.
  void OnHarvest(const Harvest* harvest) { plums += harvest ? harvest->plums : 100; }
};

TEST_F(EventTest, EventsMayHaveAClass) {
  auto* cook = Node::Create()->Add<Cook>();
  events.AddEvent<Harvest>({cook, &Cook::OnHarvest});
  // The queued 3 waits for the frame while the immediate 4 is counted at once, hence 4 and then 7.
  events.SendEvent(Harvest(3));
  events.SendEventImmediately(Harvest(4));
  EXPECT_EQ(cook->plums, 4);
  Engine::Step(0.1);
  EXPECT_EQ(cook->plums, 7);
  events.DispatchEventImmediately("HARVEST");
  EXPECT_EQ(cook->plums, 107) << "raised by name, it brings no harvest";
  events.RemoveEvent<Harvest>({cook, &Cook::OnHarvest});
  EXPECT_FALSE(events.SendEvent(Harvest(3)));
}

TEST_F(EventTest, AFailingListenerEndsOnlyItsEvent) {
  events.AddEventListener("A", [] { throw std::runtime_error("spilt milk"); });
  events.AddEventListener("A", Write("never"));
  events.AddEventListener("B", Write("B"));
  // Raised immediately, the error reaches the caller. Raised through the queue, it must not escape
  // from Step.
  EXPECT_THROW(events.DispatchEventImmediately("A"), std::runtime_error);
  events.DispatchEvent("A");
  events.DispatchEvent("B");
  LogRecorder log;
  // Two frames, because an error ends the delivery and the rest of the queue waits. B has to
  // arrive by the second.
  Engine::Step(0.1);
  Engine::Step(0.1);
  EXPECT_EQ(heard, "B");
}

TEST_F(EventTest, ManyThreadsRaiseAtOnce) {
  constexpr int kThreads = 8, kEvents = 500;
  // A plain int will do, since listeners run only on the thread that steps the engine.
  int count = 0;
  std::atomic<int> running = kThreads;
  // Must be there before the threads start, as an event without a listener is dropped and would be
  // missing from the 4000.
  events.AddEventListener("A", [&] { ++count; });
  std::vector<std::jthread> threads;
  for (int i = 0; i < kThreads; ++i)
    threads.emplace_back([&] {
      for (int n = 0; n < kEvents; ++n) EventDispatcher::DispatchEvent("A", {n, "text"});
      --running;
    });
  // Listeners and nodes come and go while events pour in, so that raising is tested against a
  // dispatcher in full use.
  while (running) {
    auto listener = Write("");
    events.AddEventListener("A", listener);
    Node::Create()->Destroy();
    Engine::Step(0.01);
    events.RemoveEventListener("A", listener);
  }
  // A thread counts itself out after its last event, so by now all are queued. This step delivers
  // those that came after the loop's last one.
  Engine::Step(0.01);
  EXPECT_EQ(count, kThreads * kEvents);
}

TEST_F(EventTest, FourActionsRunAtOnceAndHoldUpNoOtherWork) {
  // Shared ownership keeps this alive for actions that are still running if a wait below times out
  // and the test returns.
  struct Shared {
    std::atomic<int> begun = 0;
    std::atomic<bool> hasEngineWorked = false;
    std::latch mayEnd{1};
  };
  const auto shared = std::make_shared<Shared>();
  // Polls about once a millisecond, for ten seconds or a little more, so a failure ends the test
  // instead of hanging it.
  const auto soon = [](auto isTrue) {
    for (int i = 0; i < 10'000 && !isTrue(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return isTrue();
  };
  Worker::worksAtOnce = false;
  for (int i = 0; i < 6; ++i)
    Async::RunOnAsyncThread([shared] {
      ++shared->begun;
      shared->mayEnd.wait();
    });
  // Has to run while four actions are blocked on the latch, which shows that they don't use up the
  // engine's own worker.
  Worker::Post([shared] { shared->hasEngineWorked = true; });
  EXPECT_TRUE(soon([&] { return shared->begun >= 4 && shared->hasEngineWorked; }));
  // Six were asked for. The last two may begin only when the latch lets the first four end.
  EXPECT_EQ(shared->begun, 4);
  shared->mayEnd.count_down();
  EXPECT_TRUE(soon([&] { return shared->begun == 6; }));
}

TEST_F(EventTest, AnotherThreadMayGoOnWhileGamesEndAndReachesNoLaterOne) {
  std::atomic<int> asked = 0;
  const auto hear = [this] { heard += "!"; };
  std::jthread plugIn([&](std::stop_token stop) {
    for (; !stop.stop_requested(); ++asked) {
      EventDispatcher::DispatchEvent("A", {"text"});
      DelayAction::Debounce("key", 1, hear);
      DelayActionManager::DebounceInMainThread("key", 1, hear);
      Async::RunOnMainThread(hear);
      EventSpawner::TriggerInMainThread(7);
    }
  });
  const auto start = [&] {
    EventDispatcher::Instance().AddEventListener("A", hear);
    DelayAction::Instance();
    DelayActionManager::Instance();
    QueueManager::InitAsyncObject();
    EventSpawner::Instance();
  };
  for (int game = 0; game < 20; ++game) {
    start();
    Engine::Shutdown();
    // The first new count may belong to a round that was under way during the shutdown. The second
    // proves that a whole round ran with no game there.
    for (const int seen = asked; asked < seen + 2;) std::this_thread::yield();
  }
  // Assigning an empty jthread asks the old one to stop and joins it, so from here on nothing else
  // raises events.
  plugIn = {};
  EXPECT_TRUE(Engine::Roots().empty());
  start();
  EventBus::Register<int>({&EventSpawner::Instance(), hear});
  // No step ran in the twenty games, so anything heard now would be a leftover of theirs, delayed
  // calls included.
  for (int frame = 0; frame < 3; ++frame) Engine::Step(1);
  EXPECT_EQ(heard, "");
}

TEST_F(EventTest, WhatAListenerHoldsMayRaiseAnEventWhenItEnds) {
  events.AddEventListener("Bye", Write("bye"));
  auto* host = Node::Create()->Add<Component>();
  // A shared_ptr made from null with a deleter still calls it when the last copy goes. So "Bye" is
  // raised at the moment the dispatcher lets go of this listener, possibly amid its own work.
  events.AddEventListener(
      "A", {host, [held = std::shared_ptr<void>(nullptr, [](void*) { EventDispatcher::DispatchEvent("Bye"); })] {}});
  host->Destroy();
  events.AddEventListener("A", Write("a"));
  Engine::Step(0.1);
  EXPECT_EQ(heard, "bye");
}

struct Oracle : Component {
  Task<int> Think(bool fails) {
    co_await Seconds(1);
    if (fails) throw std::runtime_error("no idea");
    co_return 42;
  }
};
Task<> Consult(Task<int> answer, std::string* heard) {
  const int number = co_await answer;
  *heard += std::to_string(number) + " ";
}

// An unfilled hook, a task that throws and a task whose component is destroyed all answer 0, the
// default value, instead of leaving the waiting coroutine stuck. The 7 needs no step, because
// Start runs a task up to its first real wait.
TEST_F(EventTest, WhoWaitsForAHookGoesOnWhateverBecomesOfIt) {
  LogRecorder log;
  Hook<Task<int>(bool fails)> think;
  Tasks::Start(nullptr, Consult(think(false), &heard));  // nobody has filled it in
  auto* oracle = Node::Create()->Add<Oracle>();
  think = {oracle, &Oracle::Think};
  for (const bool fails : {false, true}) Tasks::Start(nullptr, Consult(think(fails), &heard));
  Engine::Step(1);
  Tasks::Start(nullptr, Consult(think(false), &heard));
  oracle->Destroy();
  Engine::Step(0.1);
  think = [](bool) -> Task<int> { co_return 7; };
  Tasks::Start(nullptr, Consult(think(false), &heard));
  EXPECT_EQ(heard, "0 42 0 0 7 ");
}

// Unlike the dispatcher, the bus counts a handler registered twice as one, and one removal is
// enough. The double 4.0 doesn't reach a handler of int, so the sum stays 2.
TEST_F(EventTest, TheBusOfTypesCallsEachHandlerOnce) {
  auto* cook = Node::Create()->Add<Cook>();
  EventBus::Handler<int> pick{cook, [cook](int plums) { cook->plums += plums; }};
  EventBus::Send(1);
  EventBus::Register<int>(pick);
  EventBus::Register<int>(pick);
  EventBus::Send(2);
  EventBus::Send(4.0);
  EXPECT_EQ(cook->plums, 2);
  EventBus::UnRegister<int>(pick);
  EventBus::UnRegister<int>(pick);
  EventBus::Send(8);
  EXPECT_EQ(cook->plums, 2);
}

Task<> Ring(int* rings) {
  co_await Seconds(2);
  ++*rings;
}

// Before Init and after Release nothing starts, nor does an empty task. Of the two rings begun
// together one is stopped after a second, and the other finishes across the scene change, giving
// 1. Release ends the third before its two seconds are over.
TEST_F(EventTest, TasksWithoutAComponentOutliveTheScene) {
  CoroutineManager manager;
  int rings = 0;
  EXPECT_FALSE(manager.StartCoroutine(Ring(&rings)).Running());
  manager.Init();
  EXPECT_FALSE(manager.StartCoroutine({}).Running());
  manager.StartCoroutine(Ring(&rings));
  auto stopped = manager.StartCoroutine(Ring(&rings));
  Engine::Step(1);
  Engine::ChangeScene();
  manager.StopCoroutine(stopped);
  manager.StopCoroutine(stopped);
  Engine::Step(1);
  EXPECT_EQ(rings, 1);
  manager.StartCoroutine(Ring(&rings));
  manager.Release();
  Engine::Step(3);
  EXPECT_FALSE(manager.StartCoroutine(Ring(&rings)).Running());
  EXPECT_EQ(rings, 1);
}

// Counts how often Instance had to make the manager itself: 1 when made, 0 when a placed one was
// found.
struct Lantern : Manager<Lantern> {
  int made = 0;
  void InitImmediately() override { ++made; }
};

TEST_F(EventTest, AManagerIsFoundOrMadeOnce) {
  EXPECT_EQ(Lantern::Instance().made, 1);
  EXPECT_EQ(&Lantern::Instance(), &Lantern::Instance());
  EXPECT_TRUE(Lantern::Instance().GetNode()->Name().ends_with("Lantern (Singleton)"));
  Lantern::Instance().GetNode()->Destroy();
  auto* placed = Node::Create()->Add<Lantern>();
  EXPECT_EQ(&Lantern::Instance(), placed);
  EXPECT_EQ(placed->made, 0);
}

struct Well : Singleton<Well> {
  Well() { ++dug; }
  inline static std::atomic<int> dug = 0;
};

TEST_F(EventTest, ASingletonIsMadeOnceAndAnewAfterAReset) {
  {
    // The inner scope joins all eight threads before the count is read. The counter is static and
    // so survives the reset, showing 2 after the second making.
    std::vector<std::jthread> threads;
    for (int i = 0; i < 8; ++i) threads.emplace_back([] { Well::Instance(); });
  }
  EXPECT_EQ(Well::dug, 1);
  ResetSingletons();
  Well::Instance();
  EXPECT_EQ(Well::dug, 2);
}

}  // namespace
