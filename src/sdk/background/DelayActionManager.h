#pragma once
// DelayActionManager runs an action on the main thread once its key has been quiet for a time. Any thread may ask; of
// several actions of one key only the last runs.
//   DelayActionManager::DebounceInMainThread("load ad", 2000, action);

#include "framework/Singleton.h"
#include "framework/time/DelayedCalls.h"

// It runs from the start of the game. What another thread asks for while there is no game is dropped.
class DelayActionManager : public Manager<DelayActionManager> {
 public:
  // Without a time the action runs at once, on the calling thread.
  static void DebounceInMainThread(std::string_view key, int timeMs, Callback<void()> action) {
    if (!action || key.empty()) return;
    if (timeMs < 1) return action();
    calls_.Replace(key, timeMs / 1000.0, std::move(action));
  }

 protected:
  void Awake() override { calls_.Clear(); }
  void Update() override { calls_.RunDue(); }
  void OnDestroy() override { calls_.Clear(); }

 private:
  inline static DelayedCalls& calls_ = *new DelayedCalls;  // another thread may ask while the program ends
};
