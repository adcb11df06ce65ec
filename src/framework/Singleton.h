#pragma once
// What exists once. Instance() gives the one object of a class in three forms:
//   Manager<T>       a component on a scene object of its own: has frames, tasks and repeating calls
//   Singleton<T>     a plain object
//   GlobalSystem<T>  a subsystem that the app's registry creates; see SubSystem.h

#include <memory>
#include <mutex>

#include "engine/Engine.h"
#include "engine/TypeName.h"

template <class T> class Manager : public Component {
 public:
  // The active T of the scene, or else one that is made now and kept across scenes. Main thread only.
  static T& Instance() {
    if (auto* found = instance_.get()) return *found;
    instance_ = Engine::FindActive<T>();
    if (!instance_) {
      auto* node = Node::Create();
      instance_ = node->Add<T>();
      node->SetName(std::string(TypeName<T>()) + " (Singleton)");
      node->KeepAcrossScenes();
      static_cast<Manager&>(*instance_).InitImmediately();
    }
    return *instance_;
  }

 protected:
  // Runs once after Instance has made the object, not when it found one in the scene.
  virtual void InitImmediately() {}

 private:
  inline static Ref<T> instance_;
};

// Plain singletons end with ResetSingletons, in the reverse order of their making: a restarted game begins afresh.
void AtReset(void (*reset)());
void ResetSingletons();

template <class T> class Singleton {
 public:
  static T& Instance() {
    std::lock_guard lock(mutex_);
    if (!instance_) {
      instance_.reset(new T);
      AtReset([] { instance_.reset(); });
    }
    return *instance_;
  }

 protected:
  ~Singleton() = default;

 private:
  struct Delete {
    void operator()(T* object) const { delete object; }
  };
  inline static std::recursive_mutex mutex_;
  inline static std::unique_ptr<T, Delete> instance_;
};
