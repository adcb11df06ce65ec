#include "framework/Hook.h"

Task<> GuardedTask(Task<> task) {
  try {
    co_await task;
  } catch (...) {
    LogError("hook", std::current_exception());
  }
}
