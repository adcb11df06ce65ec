/*
 * Lends out copies of a template and takes them back for the next caller. Idle copies lie under an
 * inactive parking node and in idle_, lent ones beside that node and in spawned_. The manager
 * makes a pool when a path is first asked for, and finds the owner of a returned copy by asking
 * its pools in turn.
 */
#include "decoration/map/GameObjectPool.h"

#include "assets/ResourcesManager.h"

namespace {

void Tell(const Node& copy, void (PoolableComponent::*moment)()) {
  // Ends at the first PoolableComponent, so a second one on the same node isn't told.
  for (auto* component : copy.Components())
    if (auto* poolable = dynamic_cast<PoolableComponent*>(component)) return (poolable->*moment)();
}

}  // namespace

GameObjectPool::GameObjectPool(std::string path, Node* parent)
    : path_(std::move(path)), parking_(Node::Create(path_, parent)) {
  parking_->SetActive(false);
}

Ref<Node> GameObjectPool::SpawnObject() {
  std::erase_if(spawned_, [](auto& copy) { return !copy; });
  // Fills with 1, then 2, then 4. A template that wasn't found isn't asked for again until
  // ClearObject.
  if (idle_.empty() && !isMissing_) Fill(std::max(1, 2 * lastCreatedAmount_));
  if (idle_.empty()) return nullptr;
  const auto copy = spawned_.emplace_back(idle_.front());
  idle_.pop_front();
  copy->SetParent(parking_->Parent().get());
  Tell(*copy, &PoolableComponent::OnSpawn);
  copy->SetActive(true);
  return copy;
}

bool GameObjectPool::Owns(const Node* copy) const {
  // Parked copies count as owned, so one given back twice ends in the error of RecycleObject
  // instead of being destroyed while idle_ still holds it.
  return copy->Parent().get() == parking_.get() || std::ranges::count(spawned_, copy, &Ref<Node>::get);
}

void GameObjectPool::RecycleObject(Ref<Node> copy) {
  if (!copy) return;
  if (!std::erase_if(spawned_, [&](auto& each) { return each.get() == copy.get(); }))
    return Log::Error("#### 试图重复归还对象:{0} ####", copy->Name());  // "The object was given back twice"
  Tell(*copy, &PoolableComponent::OnDespawn);
  copy->SetActive(false);
  copy->SetParent(parking_.get());
  idle_.push_back(copy);
}

void GameObjectPool::RecycleAllObjects() {
  // Walks a copy of the list, as RecycleObject erases from spawned_.
  for (auto& copy : std::vector(spawned_)) RecycleObject(copy);
}

void GameObjectPool::ClearObject() {
  // Comes first, as it brings the lent copies under the parking node, whose children are destroyed
  // next.
  RecycleAllObjects();
  parking_->DestroyChildren();
  idle_.clear();
  lastCreatedAmount_ = 0;
  isMissing_ = false;
}

void GameObjectPool::Fill(int count) {
  const auto prefab = ResourcesManager::Instance().LoadResource<NodeTemplate>(path_, false);
  isMissing_ = !prefab;
  lastCreatedAmount_ = count;
  for (int i = 0; prefab && i < count; ++i) idle_.emplace_back(prefab->Create(parking_.get()))->SetActive(false);
}

GameObjectPool& GameObjectPoolManager::GetGameObjectPool(const std::string& path) {
  return pools_.try_emplace(path, path, GetNode()).first->second;
}

void GameObjectPoolManager::RecycleGameObject(Ref<Node> copy) {
  if (!copy) return;
  for (auto& [path, pool] : pools_)
    if (pool.Owns(copy.get())) return pool.RecycleObject(copy);
  Log::Error("Error: Game Object pool for {0} does not exist. Destroying GameObject", copy->Name());
  copy->Destroy();
}

void GameObjectPoolManager::RecycleAllSpawnedObjects() {
  for (auto& [path, pool] : pools_) pool.RecycleAllObjects();
}
