/*
 * Lends out copies of nodes and takes them back. Spawn takes a free copy from the prefab's pool,
 * or clones one, and notes it in spawned_. Recycle looks up that note to find the pool, and parks
 * the copy inactive below the manager's node. Only CreatePool makes a pool, so it has to come
 * before the first Spawn whose copy is to be reused.
 */
#include "library/pool/ObjectPoolManager.h"

void ObjectPoolManager::CreateStartupPools() {
  auto& self = Instance();
  // The flag is set before the pools are made, so a second call does nothing, even one that comes
  // in meanwhile.
  if (std::exchange(self.startupPoolsCreated_, true)) return;
  for (auto& pool : self.startupPools) CreatePool(pool.prefab, pool.size);
}

void ObjectPoolManager::CreatePool(Ref<Node> prefab, int size) {
  auto& self = Instance();
  // A prefab that has a pool keeps it as it is: a second call with a greater size adds nothing.
  if (!prefab || self.pooled_.contains(prefab->Id())) return;
  auto& free = self.pooled_[prefab->Id()];
  const bool active = prefab->Active();
  // The prefab is switched off while it is cloned, so that the free copies are inactive from the
  // start, and gets its own state back afterwards.
  prefab->SetActive(false);
  for (int i = 0; i < size; ++i) free.push_back(prefab->Clone(self.GetNode()));
  prefab->SetActive(active);
}

Ref<Node> ObjectPoolManager::Spawn(Ref<Node> prefab, Ref<Node> parent, const Vec3& position, const Quat& rotation) {
  auto& self = Instance();
  if (!prefab) return nullptr;
  auto pool = self.pooled_.find(prefab->Id());
  Ref<Node> copy;
  if (pool != self.pooled_.end()) {
    // Free copies can be destroyed from outside, which leaves null entries. They must go before
    // the front one is taken.
    std::erase(pool->second, nullptr);
    if (!pool->second.empty()) {
      copy = pool->second.front();
      pool->second.erase(pool->second.begin());
      copy->SetParent(parent.get());
      copy->SetLocalScale(1);
      copy->SetActive(true);
    }
  }
  if (!copy) copy = prefab->Clone(parent.get());
  copy->SetLocalPosition(position);
  copy->SetLocalRotation(rotation);
  // A copy without a pool isn't noted, which is how Recycle knows to destroy it.
  if (pool != self.pooled_.end()) self.spawned_[copy->Id()] = {copy, prefab};
  return copy;
}

void ObjectPoolManager::Recycle(Ref<Node> copy) {
  if (!copy) return;
  auto& self = Instance();
  auto found = self.spawned_.find(copy->Id());
  if (found == self.spawned_.end() || !found->second.prefab) return copy->Destroy();
  self.pooled_[found->second.prefab->Id()].push_back(copy);
  self.spawned_.erase(found);
  copy->SetParent(self.GetNode());
  copy->SetActive(false);
}

void ObjectPoolManager::RecycleAll(Ref<Node> prefab) {
  for (auto& copy : GetSpawned(prefab)) Recycle(copy);
}

void ObjectPoolManager::RecycleAll() {
  // Collected first, because Recycle erases from the map that is walked here.
  std::vector<Ref<Node>> copies;
  for (auto& [id, spawned] : Instance().spawned_) copies.push_back(spawned.copy);
  for (auto& copy : copies) Recycle(copy);
}

void ObjectPoolManager::DestroyPooled(Ref<Node> prefab) {
  // The pool itself stays, with entries that are dropped as null later, so the next Spawn clones
  // again and its copy can still be recycled.
  for (auto& copy : GetPooled(prefab)) copy->Destroy();
}

void ObjectPoolManager::DestroyAll(Ref<Node> prefab) {
  // Has to come first: it brings the copies in use into the pool, which is then destroyed as a
  // whole.
  RecycleAll(prefab);
  DestroyPooled(prefab);
}

bool ObjectPoolManager::IsSpawned(Ref<Node> copy) { return copy && Instance().spawned_.contains(copy->Id()); }

std::vector<Ref<Node>> ObjectPoolManager::GetPooled(Ref<Node> prefab) {
  auto& pools = Instance().pooled_;
  auto found = prefab ? pools.find(prefab->Id()) : pools.end();
  if (found == pools.end()) return {};
  std::erase(found->second, nullptr);
  return found->second;
}

std::vector<Ref<Node>> ObjectPoolManager::GetSpawned(Ref<Node> prefab) {
  std::vector<Ref<Node>> copies;
  for (auto& [id, spawned] : Instance().spawned_)
    if (spawned.copy && spawned.prefab == prefab) copies.push_back(spawned.copy);
  return copies;
}

int ObjectPoolManager::CountAllPooled() {
  int count = 0;
  for (auto& [id, free] : Instance().pooled_) count += static_cast<int>(free.size());
  return count;
}
