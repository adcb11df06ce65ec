#pragma once
// ClassObjectPool keeps a limited number of plain objects for reuse.

#include <memory>
#include <vector>

#include "engine/core/Callback.h"

template <class T> class ClassObjectPool {
 public:
  using Object = std::shared_ptr<T>;
  explicit ClassObjectPool(std::size_t capacity, engine::Callback<Object()> create = {})
      : capacity_(capacity), create_(std::move(create)) {}

  void Push(Object object) {
    if (pool_.size() < capacity_) pool_.push_back(std::move(object));
  }
  // The object pushed last, or a new one; none without a factory.
  Object Pop() {
    if (pool_.empty()) return create_();
    auto object = std::move(pool_.back());
    pool_.pop_back();
    return object;
  }
  void Clear() { pool_.clear(); }

 private:
  std::size_t capacity_;
  engine::Callback<Object()> create_;
  std::vector<Object> pool_;
};
