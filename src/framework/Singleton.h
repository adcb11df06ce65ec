#pragma once
// What exists once. Instance() gives the one object of a class in three forms:
//   Manager<T>       a component on a scene object of its own: has frames, tasks and repeating calls
//   Singleton<T>     a plain object
//   GlobalSystem<T>  a subsystem that the app's registry creates; see SubSystem.h

#include <mutex>

#include "engine/core/TypeName.h"
#include "engine/scene/Engine.h"

template <class T> class Manager : public Component {
 public:
  // The active T of the scene, or else one that is made now and kept across scenes. Main thread only.
  static T& Instance() {
    auto* found = instance_.get();
    return found ? *found : FindOrMake();
  }

 protected:
  // Runs once after Instance has made the object, not when it found one in the scene.
  virtual void InitImmediately() {}

 private:
  static T& FindOrMake();
  inline static Ref<T> instance_;
};

Component* AddManager(const ComponentType& type, std::string_view name);

// A manager that many sources use has this compiled once, with its constructor: see "extern template" in
// ui/UIManager.h.
template <class T> T& Manager<T>::FindOrMake() {
  instance_ = Engine::FindActive<T>();
  if (!instance_) {
    instance_ = static_cast<T*>(AddManager(TypeOf<T>(), TypeName<T>()));
    static_cast<Manager&>(*instance_).InitImmediately();
  }
  return *instance_;
}

// Plain singletons end with ResetSingletons, in the reverse order of their making: a restarted game begins afresh.
void AtReset(void (*reset)());
void ResetSingletons();

template <class T> class Singleton {
 public:
  static T& Instance();

 protected:
  ~Singleton() = default;

 private:
  inline static std::recursive_mutex mutex_;
  inline static T* instance_ = nullptr;
};

template <class T> T& Singleton<T>::Instance() {
  std::lock_guard lock(mutex_);
  if (!instance_) {
    instance_ = new T;
    AtReset([] { delete std::exchange(instance_, nullptr); });
  }
  return *instance_;
}
