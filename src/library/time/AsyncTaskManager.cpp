/*
 * A task passes from the worker through finished_, guarded by mutex_, to Update.
 */
#include "library/time/AsyncTaskManager.h"

void AsyncTaskManager::AddTask(std::shared_ptr<AsyncTask> task) {
  worker_.Post([this, task = std::move(task)] {
    try {
      task->Execute();
    } catch (...) {
      // A task that threw still reaches OnFinish, which has to look at the exception itself.
      task->exception = std::current_exception();
    }
    std::lock_guard lock(mutex_);
    finished_.push_back(task);
  });
}

void AsyncTaskManager::Update() {
  // TakeFinished has released the lock by now, so a slow OnFinish doesn't hold up the worker.
  if (const auto task = TakeFinished()) task->OnFinish();
}

std::shared_ptr<AsyncTask> AsyncTaskManager::TakeFinished() {
  std::lock_guard lock(mutex_);
  if (finished_.empty()) return nullptr;
  auto task = std::move(finished_.front());
  finished_.pop_front();
  return task;
}
