/*
 * Holds waiting calls by key under one mutex. A new or restarted call has a due time of -1 until
 * the next RunDue sets it, so its time counts from that pass.
 */
#include "framework/time/DelayedCalls.h"

#include "engine/scene/Engine.h"

bool DelayedCalls::Add(std::string_view key, double seconds, Callback<void()> action) {
  std::lock_guard lock(mutex_);
  return pending_.try_emplace(std::string(key), Pending{seconds, std::move(action)}).second;
}

void DelayedCalls::Replace(std::string_view key, double seconds, Callback<void()> action) {
  std::lock_guard lock(mutex_);
  pending_.insert_or_assign(std::string(key), Pending{seconds, std::move(action)});
}

void DelayedCalls::Restart(std::string_view key) {
  std::lock_guard lock(mutex_);
  if (auto found = pending_.find(key); found != pending_.end()) found->second.due = -1;
}

void DelayedCalls::RunDue() {
  std::vector<Callback<void()>> due;
  {
    std::lock_guard lock(mutex_);
    for (auto i = pending_.begin(); i != pending_.end();) {
      auto& call = i->second;
      if (call.due < 0) call.due = Clock::RealTime() + call.seconds;
      if (Clock::RealTime() < call.due) {
        ++i;
      } else {
        due.push_back(std::move(call.action));
        i = pending_.erase(i);
      }
    }
  }
  // Run after the lock is released: an action may add a call itself, and a std::mutex can't be
  // locked twice by one thread.
  for (auto& action : due) Guarded("delayed action", action);
}

void DelayedCalls::Clear() {
  // Locals go in reverse order, so the actions and what they hold are destroyed once the mutex is
  // free.
  decltype(pending_) gone;  // outlives the lock
  std::lock_guard lock(mutex_);
  gone.swap(pending_);
}
