#pragma once
// Pools for the small things that the map makes and drops all the time, such as bubbles. There is one for each
// template, and it doubles when it runs dry.
//   auto bubble = GameObjectPoolManager::Instance().SpawnGameObject("Prefabs/Home/UIWorldMainBubble");
//   GameObjectPoolManager::Instance().RecycleGameObject(bubble);

#include <deque>

#include "framework/Singleton.h"

// For a component that wants to know.
struct PoolableComponent {
  virtual ~PoolableComponent() = default;
  virtual void OnSpawn() = 0;
  virtual void OnDespawn() = 0;
};

class GameObjectPool {
 public:
  GameObjectPool(std::string path, Node* parent);

  Ref<Node> SpawnObject();  // shown, for the caller to place; none without the template
  bool Owns(const Node* copy) const;
  void RecycleObject(Ref<Node> copy);
  void RecycleAllObjects();
  void ClearObject();  // destroys those that are out too
  std::size_t CountIdle() const { return idle_.size(); }

 private:
  void Fill(int count);

  std::string path_;
  Ref<Node> parking_;
  std::deque<Ref<Node>> idle_;
  std::vector<Ref<Node>> spawned_;
  int lastCreatedAmount_ = 0;
  bool isMissing_ = false;
};

class GameObjectPoolManager : public Manager<GameObjectPoolManager> {
 public:
  GameObjectPool& GetGameObjectPool(const std::string& path);
  Ref<Node> SpawnGameObject(const std::string& path) { return GetGameObjectPool(path).SpawnObject(); }
  void RecycleGameObject(Ref<Node> copy);  // one of no pool is destroyed
  void RecycleAllSpawnedObjects();

 private:
  std::map<std::string, GameObjectPool> pools_;
};
