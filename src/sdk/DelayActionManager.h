#pragma once
// DelayActionManager runs an action on the main thread once its key has been quiet for a time. Any thread may ask; of
// several actions of one key only the last runs.
//   DelayActionManager::Instance().DebounceInMainThread("load ad", 2000, action);

#include <mutex>

#include "framework/Singleton.h"

// The first use is on the main thread.
class DelayActionManager : public Manager<DelayActionManager> {
 public:
  // Without a time the action runs at once, on the calling thread.
  void DebounceInMainThread(const std::string& key, int timeMs, Callback<void()> action);

 protected:
  void Update() override;

 private:
  struct Pending {
    double seconds;
    Callback<void()> action;
    double due = -1;  // in real time; set by the first frame after the call
  };
  std::mutex mutex_;
  std::map<std::string, Pending> pending_;
};
