#pragma once
// DelayActionManager runs an action on the main thread once its key has been quiet for a time. Any thread may ask; of
// several actions of one key only the last runs.
//   DelayActionManager::Instance().DebounceInMainThread("load ad", 2000, action);

#include "framework/DelayedCalls.h"
#include "framework/Singleton.h"

// The first use is on the main thread.
class DelayActionManager : public Manager<DelayActionManager> {
 public:
  // Without a time the action runs at once, on the calling thread.
  void DebounceInMainThread(std::string_view key, int timeMs, Callback<void()> action) {
    if (!action || key.empty()) return;
    if (timeMs < 1) return action();
    calls_.Replace(key, timeMs / 1000.0, std::move(action));
  }

 protected:
  void Update() override { calls_.RunDue(); }

 private:
  DelayedCalls calls_;
};
