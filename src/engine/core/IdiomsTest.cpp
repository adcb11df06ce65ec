/*
 * Pins down how object lifetimes, events, callbacks, tasks, argument lists and schemas behave
 * together. Lamp is the owner in most cases: its methods serve as callbacks and tasks, and its lit
 * counter shows which of them ran. No test waits for real time: Engine::Step is told how many
 * seconds pass, so a task's progress can be checked exactly.
 */
#include <gtest/gtest.h>

#include <map>

#include "engine/core/Args.h"
#include "engine/core/Schema.h"
#include "engine/core/Task.h"
#include "engine/scene/Engine.h"

namespace engine {
namespace {

struct Lamp : Object {
  int lit = 0;
  void Light(int times) { lit += times; }
  Task<int> Warm(int seconds) {
    co_await Seconds(seconds);
    co_return ++lit;
  }
};

TEST(Idioms, ADestroyedObjectReadsAsNoneEverywhere) {
  auto* lamp = new Lamp;
  Ref<Lamp> held = lamp;
  Event<int> rang;
  rang += {lamp, &Lamp::Light};
  // The lambda is bound to the lamp as well. rang(2) adds 2 and 20, and once the method is taken
  // off, rang(1) adds only 10, which gives 32.
  rang += {lamp, [lamp](int times) { lamp->lit += 10 * times; }};
  rang(2);
  EXPECT_EQ(held->lit, 22);
  rang -= {lamp, &Lamp::Light};
  rang(1);
  EXPECT_EQ(held->lit, 32);
  delete lamp;
  // Neither the event nor the Ref is told of the deletion. The lambda must not run here, as its
  // captured pointer is dangling.
  rang(1);
  EXPECT_FALSE(held);
  EXPECT_THROW(held->lit = 1, MissingObject);
}

TEST(Idioms, AMethodIsTheSameCallbackWhicheverHeirNamesIt) {
  struct Lantern : Lamp {
  } lantern;
  Event<int> rang;
  rang += {static_cast<Lamp*>(&lantern), &Lamp::Light};
  EXPECT_TRUE(rang.Has({&lantern, &Lantern::Light}));
  rang -= {&lantern, &Lantern::Light};
  rang(1);
  EXPECT_EQ(lantern.lit, 0);
}

TEST(Idioms, AMethodOfAPlainBaseIsTheSameTooAndEndsWithItsHeir) {
  struct Bell {
    int* rung;
    void Ring() { ++*rung; }
  };
  struct Tower : Object, Bell {};
  int rung = 0;
  auto* tower = new Tower;
  tower->rung = &rung;
  const Callback<void()> ring{tower, &Tower::Ring};
  // Bell is the second base, so its address may differ from the tower's, yet both spellings have
  // to compare equal.
  EXPECT_TRUE(ring == Callback<void()>(static_cast<Bell*>(tower), &Bell::Ring));
  ring();
  delete tower;
  ring();
  EXPECT_EQ(rung, 1);
}

TEST(Idioms, AnEmptyCallbackStaysEmptyUnderAnotherSignature) {
  EXPECT_FALSE(Callback<void(int)>(Callback<void()>()));
  EXPECT_FALSE(Callback<void()>(static_cast<void (*)()>(nullptr)));
}

Task<> CountAfter(TaskHandle run, int* count) {
  co_await run;
  ++*count;
}

TEST(Idioms, TasksThatAreStoppedTogetherDoNotWakeEachOther) {
  Lamp lamp;
  int ends = 0;
  // The counter waits for the task that is stopped with it. If stopping the first one woke it,
  // ends would be 1.
  Tasks::Start(&lamp, CountAfter(Tasks::Start(&lamp, lamp.Warm(1)), &ends));
  Tasks::StopAll(&lamp);
  EXPECT_EQ(ends, 0);
}

TEST(Idioms, AStartedTaskIsAwaitedHoweverItEnds) {
  Lamp lamp;
  int ends = 0;
  const auto finishing = Tasks::Start(&lamp, lamp.Warm(1));
  auto stopped = Tasks::Start(&lamp, lamp.Warm(5));
  // The counters have no owner, so they outlive a stop of the lamp's tasks. The empty handle
  // counts at once, Warm(1) during the step, and the stopped one on Stop.
  for (auto& run : {finishing, stopped, TaskHandle()}) Tasks::Start(nullptr, CountAfter(run, &ends));
  EXPECT_EQ(ends, 1);
  Engine::Step(1.5);
  EXPECT_EQ(std::pair(ends, lamp.lit), std::pair(2, 1));
  stopped.Stop();
  EXPECT_EQ(std::pair(ends, lamp.lit), std::pair(3, 1));
}

Task<> Evening(Ref<Lamp> lamp, std::string* story) {
  *story += "dusk ";
  int lit = co_await lamp->Warm(1);
  *story += "lit " + std::to_string(lit);
}

TEST(Idioms, ATaskRunsToItsFirstWaitAndEndsWithTheObjectsItWaitsFor) {
  std::string story;
  auto* lamp = new Lamp;
  Tasks::Start(nullptr, Evening(lamp, &story));
  EXPECT_EQ(story, "dusk ");
  Engine::Step(0.5);
  EXPECT_EQ(story, "dusk ");
  Engine::Step(0.5);
  EXPECT_EQ(story, "dusk lit 1");

  story.clear();
  auto second = Tasks::Start(nullptr, Evening(lamp, &story));
  // Evening has no owner itself; it ends because the Warm it awaits belongs to the lamp.
  delete lamp;
  EXPECT_FALSE(second.Running());
  Engine::Step(2);
  EXPECT_EQ(story, "dusk ");
}

TEST(Idioms, ArgumentsConvertNumbersAndFallBack) {
  enum class Board { Main, Pond = 5 };
  Args args{Board::Pond, 2.5f, "text"};
  EXPECT_EQ(args.Get<int>(0), 5);
  EXPECT_EQ(args.Get<Board>(0), Board::Pond);
  EXPECT_EQ(args.Get<int>(2, -1), -1);
  EXPECT_EQ(args.Get<int>(9, -1), -1);
}

struct Item {
  int id = 0;
  std::vector<int> output;
  std::map<int, std::string> names;
  FIELDS(Item, id, output, names)
};

TEST(Idioms, FieldsAreFoundByNameInOrderOfDeclaration) {
  Item item{7, {1, 2}, {{3, "three"}}};
  auto& schema = GetSchema<Item>();
  ASSERT_EQ(schema.fields.size(), 3u);
  EXPECT_EQ(schema.fields[1].name, "output");
  // The schema knows fields only by offset; add appends an element and returns its address, and a
  // list needs no key.
  auto* output = reinterpret_cast<char*>(&item) + schema.fields[1].offset;
  *static_cast<int*>(schema.fields[1].schema().add(output, nullptr)) = 9;
  EXPECT_EQ(item.output, (std::vector<int>{1, 2, 9}));
}

}  // namespace
}  // namespace engine
