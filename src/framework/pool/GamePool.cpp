/*
 * Lends out hidden node copies by pool name and takes them back. CreatePool fills a pool through
 * its callback, Spawn moves a copy from the free list to the used list, and DeSpawn moves it back
 * with the time of its return. Update has Sweep destroy surplus copies that lay idle too long. A
 * pool must exist before Spawn can serve its name.
 */
#include "framework/pool/GamePool.h"

#include "engine/io/Assets.h"

namespace GamePool {

Node* CreateGameItem(const std::string& path) {
  // Kept for the next copies, which are mostly of the same template.
  static std::string lastPath;
  static std::shared_ptr<NodeTemplate> last;
  if (!last || path != lastPath) {
    last = LoadAsset<NodeTemplate>(path);
    lastPath = path;
  }
  return last ? last->Create() : nullptr;
}

void ObjectPoolManager::CreatePool(std::string_view name, int count, OnSpawn onSpawn) {
  if (pools_.contains(name)) return;
  if (!onSpawn) return Log::Error("pool {0} has nothing to make its {1} copies with", name, count);
  if (!parking_) {
    parking_ = Node::Create("ObjectPoolManager");
    parking_->KeepAcrossScenes();
    parking_->SetPosition({10000, 10000, 1});
  }
  auto& pool = pools_[std::string(name)];
  // A negative count must become 0 first: cast straight to size_t it would be huge, and Sweep
  // would never find a surplus.
  pool.count = static_cast<std::size_t>(std::max(count, 0));
  pool.onSpawn = std::move(onSpawn);
  for (int i = 0; i < count; ++i) {
    auto* copy = pool.onSpawn(std::string(name));
    if (!copy) return Log::Error("pool {0} could not make its {1} copies", name, count);
    Park(pool, copy, 0);
  }
}

Ref<Node> ObjectPoolManager::Spawn(std::string_view name) {
  auto found = pools_.find(name);
  if (found == pools_.end()) return nullptr;
  auto& pool = found->second;
  Ref<Node> copy;
  // Copies that were destroyed while parked are empty references by now and are skipped.
  while (!copy && !pool.free.empty()) {
    copy = pool.free.front().copy;
    pool.free.pop_front();
  }
  if (!copy) copy = pool.onSpawn(found->first);
  if (!copy) return nullptr;
  copy->SetActive(true);
  std::erase(pool.used, nullptr);
  pool.used.push_back(copy);
  return copy;
}

void ObjectPoolManager::DeSpawn(std::string_view name, Ref<Node> copy) {
  auto found = pools_.find(name);
  // Only a copy in the used list is parked, so giving one back twice has no second effect. The
  // null check matters because that list can hold empty references too.
  if (copy && found != pools_.end() && std::erase(found->second.used, copy))
    Park(found->second, copy.get(), Clock::RealTime());
}

int ObjectPoolManager::CountFree(std::string_view name) const {
  auto found = pools_.find(name);
  return found == pools_.end() ? 0 : static_cast<int>(found->second.free.size());
}

void ObjectPoolManager::Park(SubPool& pool, Node* copy, double since) {
  copy->SetActive(false);
  copy->SetParent(parking_.get(), Node::Reset);
  pool.free.push_back({copy, since});
}

void ObjectPoolManager::Update() {
  sinceSweep_ += Clock::Delta();
  if (sinceSweep_ < updateLimit) return;
  // The remainder is kept: after 5.2 seconds the next look is due 4.8 seconds later.
  sinceSweep_ -= updateLimit;
  for (auto& [name, pool] : pools_) Sweep(pool);
}

void ObjectPoolManager::Sweep(SubPool& pool) {
  const double now = Clock::RealTime();
  // Ends once the pool is down to its count. With a count of 3 and 5 free copies idle for 130
  // seconds, the first two go and three stay.
  for (auto i = pool.free.begin(); i != pool.free.end() && pool.free.size() > pool.count;) {
    if (now - i->since <= TIMEOUT) {
      ++i;
    } else {
      if (i->copy) i->copy->Destroy();
      i = pool.free.erase(i);
    }
  }
}

void PoolCreator::InitPool() {
  using namespace ObjectPoolName;
  auto& pools = ObjectPoolManager::Instance();
  auto create = [&](std::initializer_list<std::pair<std::string_view, int>> counts) {
    for (auto& [name, count] : counts)
      if (HasAsset<NodeTemplate>(name)) pools.CreatePool(name, count);
  };
  create({{CommonTrail, 10},
          {CommonHintStars, 10},
          {MergeItem, 3},
          {ResourceItem, 10},
          {CommonNum, 1},
          {CommonBgEffect, 3},
          {CommonOpen, 3}});
  create({{ShopItemNormalPath, 6},
          {ShopItemEnergyPath, 2},
          {ShopItemPig, 2},
          {ShopItemBattlePass, 2},
          {ShopItemBattlePassII, 2},
          {ShopItemBattlePassIII, 2},
          {ShopItemFlashPath, 6},
          {FishBundlePath, 1},
          {MergePackageUnit, 30},
          {vfx_ComboMerge_01, 1},
          {vfx_ComboMerge_02, 1},
          {vfx_ComboMerge_03, 1},
          {vfx_ComboMerge_04, 1}});
}

}  // namespace GamePool
