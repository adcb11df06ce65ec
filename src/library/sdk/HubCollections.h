#pragma once
// What the hub needs of collections beyond the standard library: a list as text, and one pool of objects for each type.
//   auto unit = ObjectPool::Instance().Get<AdsUnitDefine>().Alloc();

#include "framework/Singleton.h"

// "name = {", an element a line, "}".
template <class Range> std::string ToStringEx(const Range& collection, std::string_view name) {
  std::string text = std::string(name) + " = {\n";
  for (auto& element : collection) text += "\t" + ToText(element) + ",\n";
  return text + "}";
}

class IObjectPool {
 public:
  virtual ~IObjectPool() = default;
  virtual void Shrink() = 0;  // to half of what it keeps
};

template <class T> class ObjectPoolImp : public IObjectPool {
 public:
  // The object that was freed last, or a new one.
  std::unique_ptr<T> Alloc() {
    if (cachedObjects_.empty()) return std::make_unique<T>();
    auto object = std::move(cachedObjects_.back());
    cachedObjects_.pop_back();
    return object;
  }
  void Free(std::unique_ptr<T> object) {
    if (object) cachedObjects_.push_back(std::move(object));
  }
  void Shrink() override { cachedObjects_.resize(cachedObjects_.size() / 2); }

 private:
  std::vector<std::unique_ptr<T>> cachedObjects_;
};

class ObjectPool : public Singleton<ObjectPool> {
 public:
  template <class T> ObjectPoolImp<T>& Get() {
    for (auto& pool : allPools_)
      if (auto* found = dynamic_cast<ObjectPoolImp<T>*>(pool.get())) return *found;
    allPools_.push_back(std::make_unique<ObjectPoolImp<T>>());
    return Get<T>();
  }
  void Shrink() {
    Log::Note("ObjectPool.Shrink");
    for (auto& pool : allPools_) pool->Shrink();
  }

 private:
  std::vector<std::unique_ptr<IObjectPool>> allPools_;
};
