#pragma once
// SimpleGameObjectPool keeps a limited number of hidden copies for one owner, by the path of their template. The empty
// path stands for empty nodes.
//   SimpleGameObjectPool cells(root);  auto* cell = cells.Create("Prefabs/Merge/MergeItem");  cells.Release(cell);

#include <map>
#include <memory>
#include <string>

#include "engine/io/Assets.h"

class SimpleGameObjectPool {
 public:
  static constexpr int FREE_CAPACITY = 10, TOTAL_CAPACITY = 15;

  explicit SimpleGameObjectPool(Ref<Node> root) : root_(root) {}

  void SetCapacity(const std::string& path, int free, int total);
  // The copy that was parked last, or a new one, for the caller to place. None when the template is missing.
  Ref<Node> Create(const std::string& path = {});
  // Makes copies in advance until that many are free; the callback sees each new one before it is parked.
  void CreateCache(const std::string& path, Callback<void(Node*)> onCreate, int count);
  // Parks the copy, or destroys it when enough are free or the pool doesn't know it: then true.
  bool Release(Ref<Node> copy);
  // Destroys the free copies and forgets those that are out.
  void Clear(const std::string& path = {}) { pools_.erase(path); }
  void ClearAll() { pools_.clear(); }

 private:
  struct SharePool {
    ~SharePool();
    std::shared_ptr<NodeTemplate> original;
    int freeCapacity = FREE_CAPACITY, totalCapacity = TOTAL_CAPACITY;
    std::vector<Ref<Node>> all, free;
  };
  SharePool& CreatePool(const std::string& path);
  static Node* CreateNew(const std::string& path, SharePool& pool);
  void Park(SharePool& pool, Node* copy);

  Ref<Node> root_;
  std::map<std::string, SharePool> pools_;
};
