#pragma once
// ObjectPoolManager pools copies of nodes by the node they are copied from. The pools of templates by path are in
// GamePool.
//   ObjectPoolManager::CreatePool(spark, 5);
//   auto copy = ObjectPoolManager::Spawn(spark, parent, {0, 40});  ObjectPoolManager::Recycle(copy);

#include "framework/OrderedMap.h"
#include "framework/Singleton.h"

class ObjectPoolManager : public Manager<ObjectPoolManager> {
 public:
  struct StartupPool {
    int size = 0;
    Ref<Node> prefab;
  };
  std::vector<StartupPool> startupPools;  // of a manager that is placed in a scene

  static void CreateStartupPools();  // once
  static void CreatePool(Ref<Node> prefab, int size);

  // A copy of a node without a pool is destroyed when it is recycled.
  static Ref<Node> Spawn(Ref<Node> prefab, Ref<Node> parent = nullptr, const Vec3& position = {},
                         const Quat& rotation = {});
  template <class T> static Ref<T> Spawn(Ref<Node> prefab, Ref<Node> parent) {
    auto copy = Spawn(prefab, parent);
    return copy ? copy->GetOrAdd<T>() : nullptr;
  }
  static void Recycle(Ref<Node> copy);
  static void RecycleAll(Ref<Node> prefab);
  static void RecycleAll();
  static void DestroyPooled(Ref<Node> prefab);
  static void DestroyAll(Ref<Node> prefab);

  static bool IsSpawned(Ref<Node> copy);
  static std::vector<Ref<Node>> GetPooled(Ref<Node> prefab);
  static std::vector<Ref<Node>> GetSpawned(Ref<Node> prefab);
  static int CountPooled(Ref<Node> prefab) { return static_cast<int>(GetPooled(prefab).size()); }
  static int CountSpawned(Ref<Node> prefab) { return static_cast<int>(GetSpawned(prefab).size()); }
  static int CountAllPooled();

 protected:
  void InitImmediately() override { CreateStartupPools(); }

 private:
  struct Spawned {
    Ref<Node> copy, prefab;
  };
  OrderedMap<int, std::vector<Ref<Node>>> pooled_;  // free copies by the prefab's id, the oldest first
  OrderedMap<int, Spawned> spawned_;                // by the copy's id
  bool startupPoolsCreated_ = false;
};
