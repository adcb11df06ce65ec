#pragma once
// DelayedCalls keeps calls by key until their time has come, in real time. Any thread may add; the owner runs them on
// the main thread.

#include <map>
#include <mutex>
#include <string>

#include "engine/core/Callback.h"

class DelayedCalls {
 public:
  // False, and nothing changes, while a call of that key waits.
  bool Add(std::string_view key, double seconds, Callback<void()> action);
  void Replace(std::string_view key, double seconds, Callback<void()> action);
  void Restart(std::string_view key);  // the waiting call's time begins anew
  void RunDue();
  void Clear();

 private:
  struct Pending {
    double seconds;
    Callback<void()> action;
    double due = -1;  // set by the first pass after the call
  };
  std::mutex mutex_;
  std::map<std::string, Pending, std::less<>> pending_;
};
