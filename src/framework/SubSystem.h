#pragma once
// SubSystem is the base of what the app's registry creates at start. A class shows by the interfaces it derives from
// which calls it wants.
//   class NetworkSubSystem : public GlobalSystem<NetworkSubSystem>, public IInitable { ... };

#include "engine/core/TypeName.h"

class SubSystem : public engine::Object {
 public:
  bool Enable = true;
};

struct IInitable {
  virtual ~IInitable() = default;
  virtual void Init() = 0;
  virtual void Release() = 0;
};
struct IStart {
  virtual ~IStart() = default;
  virtual void Start() = 0;
};
struct IUpdatable {
  virtual ~IUpdatable() = default;
  virtual void Update(float seconds) = 0;
};
struct ILateUpdatable {
  virtual ~ILateUpdatable() = default;
  virtual void LateUpdate(float seconds) = 0;
};
struct IOnApplicationPause {
  virtual ~IOnApplicationPause() = default;
  virtual void OnApplicationPause(bool paused) = 0;
};
struct IGlobal {
  virtual ~IGlobal() = default;
  virtual void ToGlobal() = 0;
};

template <class T> class GlobalSystem : public SubSystem, public IGlobal {
 public:
  // The registered system. Before its registration this throws MissingObject; Find gives none.
  static T& Instance() { return *instance_; }
  static T* Find() { return instance_.get(); }
  void ToGlobal() override { instance_ = static_cast<T*>(this); }

 private:
  inline static engine::Ref<T> instance_;
};
