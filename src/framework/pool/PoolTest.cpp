/*
 * Checks the pools by their visible effects: which copy comes back, how many stay free, and which
 * references turn empty because their node was destroyed. The cases cover the named pools, the
 * pool of a single owner, the pool keyed by an original node and the one for plain objects. Time
 * moves only by Engine::Step, from a clock that the fixture sets to 0.
 */
#include <gtest/gtest.h>

#include "engine/scene/Engine.h"
#include "framework/pool/GamePool.h"
#include "framework/pool/SimpleGameObjectPool.h"
#include "library/pool/ClassObjectPool.h"
#include "library/pool/ObjectPoolManager.h"

namespace {

struct PoolTest : testing::Test {
  PoolTest() { Clock::SetUtcMs(0); }
  ~PoolTest() override { Engine::Shutdown(); }
};

TEST_F(PoolTest, IdleCopiesBeyondThePoolsSizeAreLetGo) {
  auto& pools = GamePool::ObjectPoolManager::Instance();
  EXPECT_FALSE(pools.Spawn("Star"));
  pools.CreatePool("Star", 3, [](const std::string& name) { return Node::Create(name); });
  // The name is taken, so this call changes nothing and the size stays 3.
  pools.CreatePool("Star", 9, [](const std::string& name) { return Node::Create(name); });
  EXPECT_EQ(pools.CountFree("Star"), 3);

  std::vector<Ref<Node>> stars;
  // Three come from the free list and the other three are made on demand.
  for (int i = 0; i < 6; ++i) stars.push_back(pools.Spawn("Star"));
  EXPECT_TRUE(stars[5]->ActiveInScene());
  stars[5]->Destroy();
  for (auto& star : stars) pools.DeSpawn("Star", star);
  pools.DeSpawn("Star", stars[0]);
  EXPECT_EQ(pools.CountFree("Star"), 5) << "parked once each, without the one that was destroyed";
  EXPECT_FALSE(stars[0]->ActiveInScene());

  Engine::Step(100);
  EXPECT_EQ(pools.CountFree("Star"), 5);
  // At 130 seconds the copies are past the limit of 120. The two that were parked first go, and
  // the sweep ends at the pool's size.
  Engine::Step(30);
  EXPECT_EQ(pools.CountFree("Star"), 3);
  EXPECT_FALSE(stars[0] || stars[1]);
  Engine::Step(500);
  EXPECT_EQ(pools.Spawn("Star"), stars[2]);
}

TEST_F(PoolTest, AnOwnersPoolKeepsNoMoreThanItMay) {
  auto* root = Node::Create();
  SimpleGameObjectPool pool(root);
  pool.SetCapacity("", 2, 3);
  std::vector<Ref<Node>> nodes;
  for (int i = 0; i < 4; ++i) nodes.push_back(pool.Create());
  EXPECT_FALSE(pool.Release(nodes[0]));
  EXPECT_FALSE(pool.Release(nodes[1]));
  EXPECT_FALSE(pool.Release(nodes[1]));
  // Two are free and four exist, so both limits (2 and 3) are reached and this copy is destroyed.
  EXPECT_TRUE(pool.Release(nodes[2]));
  EXPECT_EQ(pool.Create(), nodes[1]);
  EXPECT_TRUE(pool.Release(Node::Create())) << "a stranger";
  int made = 0;
  // One copy is still free, so only two are made to reach three.
  pool.CreateCache(
      "", [&] { ++made; }, 3);
  EXPECT_EQ(made, 2);
  pool.Clear();
  EXPECT_FALSE(nodes[0]);
  EXPECT_TRUE(pool.Release(nodes[1])) << "forgotten while it was out";
}

TEST_F(PoolTest, CopiesOfANodeComeBackToIt) {
  auto* spark = Node::Create("Spark");
  ObjectPoolManager::CreatePool(spark, 2);
  auto first = ObjectPoolManager::Spawn(spark, Node::Create(), {1, 2});
  EXPECT_TRUE(first->Active());
  EXPECT_EQ(first->LocalPosition(), Vec3(1, 2));
  // The one copy left in the pool is destroyed there, so the next Spawn has to make a new one.
  ObjectPoolManager::GetPooled(spark)[0]->Destroy();
  auto second = ObjectPoolManager::Spawn(spark);
  EXPECT_EQ(ObjectPoolManager::CountPooled(spark), 0);
  EXPECT_EQ(ObjectPoolManager::CountSpawned(spark), 2);
  ObjectPoolManager::RecycleAll();
  EXPECT_EQ(ObjectPoolManager::CountAllPooled(), 2);
  EXPECT_EQ(ObjectPoolManager::Spawn(spark), first);
  ObjectPoolManager::DestroyAll(spark);
  EXPECT_FALSE(first || second);
  Ref<Node> stranger = Node::Create();
  ObjectPoolManager::Recycle(stranger);
  EXPECT_FALSE(stranger);
}

TEST_F(PoolTest, PlainObjectsAreReused) {
  ClassObjectPool<int> pool(1, [] { return std::make_shared<int>(7); });
  auto first = pool.Pop();
  pool.Push(first);
  // The pool holds one object, so the 8 is dropped and the second Pop gets a fresh 7.
  pool.Push(std::make_shared<int>(8));
  EXPECT_EQ(pool.Pop(), first);
  EXPECT_EQ(*pool.Pop(), 7);
  EXPECT_EQ(ClassObjectPool<int>(1).Pop(), nullptr);
}

}  // namespace
