/*
 * Collects delayed calls by key from callers and runs them from Update. Debounce stores an action
 * to run later, while Throttle runs its own at once and stores only a mark that blocks the key.
 * The mutex guards both maps, and actions run after it is released, so they may call in here
 * again.
 */
#include "framework/DelayAction.h"

void DelayAction::Debounce(std::string_view key, int ms, Callback<void()> action) {
  auto& self = Instance();
  std::lock_guard lock(self.mutex_);
  // A key that already waits keeps its first action and time; only the wait starts over.
  auto [pending, added] = self.debounce_.try_emplace(std::string(key), ms / 1000.0, std::move(action));
  pending->second.due = -1;
}

void DelayAction::Throttle(std::string_view key, int ms, const Callback<void()>& action) {
  auto& self = Instance();
  {
    std::lock_guard lock(self.mutex_);
    if (!self.throttle_.try_emplace(std::string(key), ms / 1000.0, nullptr).second) return;
  }
  action();
}

void DelayAction::TakeDue(PendingByKey& pending, std::vector<Callback<void()>>& due) {
  for (auto i = pending.begin(); i != pending.end();) {
    auto& call = i->second;
    // A negative due means the wait has not begun. With 500 ms first seen here at 10.0, due
    // becomes 10.5, and the first pass at or after that takes the call.
    if (call.due < 0) call.due = Clock::RealTime() + call.seconds;
    if (Clock::RealTime() < call.due) {
      ++i;
    } else {
      due.push_back(std::move(call.action));
      i = pending.erase(i);
    }
  }
}

void DelayAction::Update() {
  std::vector<Callback<void()>> due;
  {
    std::lock_guard lock(mutex_);
    TakeDue(debounce_, due);
    TakeDue(throttle_, due);
  }
  for (auto& action : due) Guarded("delayed action", action);
}
