#pragma once
// SingleActionManager runs an action at once and then refuses its key for a time. Any thread may ask.

#include <mutex>

#include "framework/Singleton.h"

class SingleActionManager : public Singleton<SingleActionManager> {
 public:
  void ExecuteOnceInFreezeTime(const std::string& key, int freezeMs, const Callback<void()>& action) {
    if (!action || key.empty()) return;
    {
      std::lock_guard lock(mutex_);
      auto now = Clock::UtcMs();
      std::erase_if(frozenUntil_, [now](auto& entry) { return entry.second <= now; });
      if (frozenUntil_.contains(key)) return Log::Note("SingleActionManager: Task is frozen: key {0}", key);
      if (freezeMs > 0) frozenUntil_[key] = now + freezeMs;
    }
    action();
  }

 private:
  std::mutex mutex_;
  std::map<std::string, std::int64_t> frozenUntil_;  // in milliseconds
};
