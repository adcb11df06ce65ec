/*
 * Each clerk writes the calls it gets into one shared story, which the test compares and empties
 * after each phase. One string thus checks both which calls came and in what order. The groups are
 * filled out of turn, so that order by group and order of adding differ.
 */
#include <gtest/gtest.h>

#include "app/SubSystemManager.h"

namespace {

std::string story;

template <int number> struct Clerk : GlobalSystem<Clerk<number>>, IInitable, IStart, IUpdatable, IOnApplicationPause {
  void Tell(std::string_view what) { story += std::string(what) + std::to_string(number) + " "; }
  void Init() override { Tell(this->Find() ? "late" : "init"); }
  void Release() override { Tell("release"); }
  void Start() override { Tell("start"); }
  void Update(float) override { Tell("update"); }
  void OnApplicationPause(bool paused) override { Tell(paused ? "pause" : "resume"); }
};
struct Silent : GlobalSystem<Silent> {};

TEST(SubSystemManager, SystemsLiveInOrderAndEndInReverse) {
  SubSystemManager systems;
  EXPECT_EQ(systems.AddSubSystem<Silent>(), nullptr) << "there is no group yet";
  ASSERT_TRUE(systems.AddGroup("Day"));
  EXPECT_FALSE(systems.AddGroup("Day"));
  auto* first = systems.AddSubSystem<Clerk<1>>();
  EXPECT_EQ(first, Clerk<1>::Find());
  systems.AddSubSystem<Clerk<2>>("Night");
  // Silent joins Night, the group used last.
  systems.AddSubSystem<Silent>();
  systems.AddSubSystem<Clerk<3>>("Day");
  EXPECT_EQ(std::exchange(story, ""), "init1 init2 init3 ");

  systems.Start();
  systems.Update(0.1f);
  systems.OnApplicationPause(true);
  // Clerk 3 joined Day after clerk 2 joined Night: starts run 1, 3, 2 by group, but updates and
  // pauses 1, 2, 3.
  EXPECT_EQ(std::exchange(story, ""), "start1 start3 start2 update1 update2 update3 pause1 pause2 pause3 ");

  systems.Release();
  EXPECT_EQ(std::exchange(story, ""), "release2 release3 release1 ");
  EXPECT_FALSE(Clerk<1>::Find());
  EXPECT_FALSE(Silent::Find());
}

}  // namespace
