#pragma once
// SubSystemManager creates the game's subsystems and passes start, frames, pauses and the end on to those that want
// them.
//   systems.AddGroup("Gameplay");
//   systems.AddSubSystem<NetworkSubSystem>();
// Each is initialised as it is added, and is global only after that. They end in the reverse order.

#include "framework/SubSystem.h"

class SubSystemManager {
 public:
  bool AddGroup(std::string name);  // false, with a log line, when there is one of that name
  // Adds to the named group, making it when it is missing, or to the group used last. None when there is no group.
  template <class T> T* AddSubSystem(const std::string& group = {}) {
    return UseGroup(group) ? static_cast<T*>(Add(std::make_unique<T>())) : nullptr;
  }

  // An error of one member ends the walk and reaches the caller.
  void Start();
  void Update(float seconds);
  void LateUpdate(float seconds);
  void OnApplicationPause(bool paused);
  void Release();

 private:
  struct Group {
    std::string name;
    std::vector<std::unique_ptr<SubSystem>> subSystems;
  };
  bool UseGroup(const std::string& name);
  SubSystem* Add(std::unique_ptr<SubSystem> system);

  std::vector<Group> groups_;
  std::size_t current_ = 0;
  std::vector<IUpdatable*> updateList_;
  std::vector<ILateUpdatable*> lateUpdateList_;
  std::vector<IOnApplicationPause*> appPauseList_;
};
