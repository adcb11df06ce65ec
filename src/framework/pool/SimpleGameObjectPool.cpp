/*
 * Hands out nodes by template path and takes them back within two limits. Each path has a
 * SharePool: `all` lists the copies it made and still knows, `free` those that are parked under
 * the root. Create reuses the last parked copy or makes one, and Release finds the pool by
 * searching `all`.
 */
#include "framework/pool/SimpleGameObjectPool.h"

// Only parked copies are destroyed. Those that are out live on, and a later Release treats them as
// strangers.
SimpleGameObjectPool::SharePool::~SharePool() {
  for (auto& copy : free)
    if (copy) copy->Destroy();
}

SimpleGameObjectPool::SharePool& SimpleGameObjectPool::CreatePool(const std::string& path) {
  auto [found, added] = pools_.try_emplace(path);
  // Loaded once per entry: a template that was missing is not looked for again until the path is
  // cleared.
  if (added && !path.empty()) found->second.original = LoadAsset<NodeTemplate>(path);
  return found->second;
}

void SimpleGameObjectPool::SetCapacity(const std::string& path, int free, int total) {
  auto& pool = CreatePool(path);
  pool.freeCapacity = free;
  pool.totalCapacity = total;
}

Node* SimpleGameObjectPool::CreateNew(const std::string& path, SharePool& pool) {
  if (!pool.original && !path.empty()) return nullptr;
  auto* copy = pool.original ? pool.original->Create() : Node::Create();
  // Destroyed copies are dropped first, so that they don't count towards the total capacity.
  std::erase(pool.all, nullptr);
  pool.all.push_back(copy);
  return copy;
}

Ref<Node> SimpleGameObjectPool::Create(const std::string& path) {
  auto& pool = CreatePool(path);
  std::erase(pool.free, nullptr);
  if (pool.free.empty()) return CreateNew(path, pool);
  auto copy = pool.free.back();
  pool.free.pop_back();
  copy->SetActive(true);
  return copy;
}

void SimpleGameObjectPool::CreateCache(const std::string& path, Callback<void(Node*)> onCreate, int count) {
  auto& pool = CreatePool(path);
  while (static_cast<int>(pool.free.size()) < count) {
    auto* copy = CreateNew(path, pool);
    if (!copy) return;
    onCreate(copy);
    Park(pool, copy);
  }
}

void SimpleGameObjectPool::Park(SharePool& pool, Node* copy) {
  copy->SetParent(root_.get());
  copy->SetLocalScale(1);
  copy->SetActive(false);
  pool.free.push_back(copy);
}

bool SimpleGameObjectPool::Release(Ref<Node> copy) {
  if (!copy) return true;
  auto found = std::ranges::find_if(
      pools_, [&](auto& pool) { return std::ranges::find(pool.second.all, copy) != pool.second.all.end(); });
  if (root_ && found != pools_.end()) {
    auto& pool = found->second;
    if (std::ranges::find(pool.free, copy) != pool.free.end()) return false;
    // Either limit with room left is enough to park. By default a copy is destroyed only with 10
    // free and 15 known.
    if (static_cast<int>(pool.free.size()) < pool.freeCapacity ||
        static_cast<int>(pool.all.size()) < pool.totalCapacity) {
      Park(pool, copy.get());
      return false;
    }
    std::erase(pool.all, copy);
  }
  copy->Destroy();
  return true;
}
