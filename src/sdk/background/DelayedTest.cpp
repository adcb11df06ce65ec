/*
 * Drives the delayed, frozen and background actions with a clock that moves only by engine steps,
 * so that due times can be checked exactly. The fixture shuts the engine down and resets the
 * singletons after each test, which keeps waiting actions from reaching the next one.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/testing/LogRecorder.h"
#include "library/time/AsyncTaskManager.h"
#include "library/time/SingleActionManager.h"
#include "sdk/background/DelayActionManager.h"

namespace {

class DelayedTest : public testing::Test {
 protected:
  DelayedTest() { Clock::SetUtcMs(1'700'000'000'000); }
  ~DelayedTest() override {
    Engine::Shutdown();
    ResetSingletons();
  }
  // The bound of 0.01 absorbs the rounding error of repeated subtraction, which could otherwise
  // add a step.
  void Pass(double seconds) {
    for (; seconds > 0.01; seconds -= 0.1) Engine::Step(0.1);
  }
};

TEST_F(DelayedTest, OnlyTheLastOfSeveralActionsRunsAndAnErrorStopsNoOther) {
  auto& manager = DelayActionManager::Instance();
  std::string ran;
  for (auto* name : {"a", "b", "c"}) {
    manager.DebounceInMainThread("ad", 2000, [&ran, name] { ran += name; });
    Pass(0.5);
  }
  manager.DebounceInMainThread("Error", 1000, [&] {
    ran += "!";
    throw std::runtime_error("on purpose");
  });
  // It is now 1.5 seconds: this and the failing action are due at 2.5, and c, asked for at 1.0, at
  // 3.0. Hence nothing at 2.4, then "!zc".
  manager.DebounceInMainThread("later", 1000, [&ran] { ran += "z"; });
  Pass(0.9);
  EXPECT_EQ(ran, "");
  LogRecorder log;
  Pass(5);
  EXPECT_EQ(log.errors, 1);
  EXPECT_EQ(ran, "!zc");
  manager.DebounceInMainThread("now", 0, [&ran] { ran += "0"; });
  EXPECT_EQ(ran, "!zc0");
}

TEST_F(DelayedTest, ARepeatedActionIsRefusedForItsTime) {
  int ran = 0;
  auto act = [&] { SingleActionManager::Instance().ExecuteOnceInFreezeTime("tap", 1000, [&ran] { ++ran; }); };
  act();
  Pass(0.2);
  act();
  EXPECT_EQ(ran, 1);
  Pass(1);
  act();
  EXPECT_EQ(ran, 2);
}

TEST_F(DelayedTest, WorkComesBackInItsOrderOneAFrame) {
  // Static, because the member functions of a local class can't use the automatic variables around
  // it.
  static std::vector<std::string> done;
  struct Item : AsyncTask {
    std::string name;
    void Execute() override {
      if (name == "b") throw std::runtime_error("on purpose");
    }
    void OnFinish() override { done.push_back(name + (exception ? "!" : "")); }
  };
  Worker::worksAtOnce = false;
  std::jthread other([&manager = AsyncTaskManager::Instance()] {
    for (auto* name : {"a", "b", "c"}) {
      auto item = std::make_shared<Item>();
      item->name = name;
      manager.AddTask(item);
    }
  });
  // Counts results instead of time, since the worker's pace isn't tied to the game's clock.
  while (done.size() < 3) {
    auto before = done.size();
    Engine::Step(0.01);
    ASSERT_LE(done.size(), before + 1);
  }
  EXPECT_EQ(done, (std::vector<std::string>{"a", "b!", "c"}));
}

}  // namespace
