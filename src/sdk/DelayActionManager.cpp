/*
 * Keeps one pending action for each key, which a later request replaces together with its time.
 * Update collects what is due under the lock that requests take too.
 */
#include "sdk/DelayActionManager.h"

void DelayActionManager::DebounceInMainThread(const std::string& key, int timeMs, Callback<void()> action) {
  if (!action || key.empty()) return;
  if (timeMs < 1) return action();
  std::lock_guard lock(mutex_);
  pending_.insert_or_assign(key, Pending{timeMs / 1000.0, std::move(action)});
}

void DelayActionManager::Update() {
  std::vector<Callback<void()>> due;
  {
    std::lock_guard lock(mutex_);
    for (auto i = pending_.begin(); i != pending_.end();) {
      auto& call = i->second;
      // A negative time means that the wait hasn't begun: it counts from the first Update that
      // sees the request.
      if (call.due < 0) call.due = Clock::RealTime() + call.seconds;
      if (Clock::RealTime() < call.due) {
        ++i;
      } else {
        due.push_back(std::move(call.action));
        i = pending_.erase(i);
      }
    }
  }
  // Runs without the lock, so an action may ask for another delay.
  for (auto& action : due) Guarded("delayed action", action);
}
