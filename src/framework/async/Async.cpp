#include "framework/async/Async.h"

#include "engine/Worker.h"

void QueueManager::Add(std::function<void()> action) {
  std::lock_guard lock(mutex_);
  actions_.push_back(std::move(action));
}

void QueueManager::Update() {
  std::vector<std::function<void()>> actions;
  {
    std::lock_guard lock(mutex_);
    actions.swap(actions_);
  }
  for (auto& action : actions) Guarded("action for the main thread", action);
}

void Async::RunOnMainThread(std::function<void()> action) { QueueManager::Instance().Add(std::move(action)); }

void Async::RunOnAsyncThread(std::function<void()> action) {
  Worker::Post([action = std::move(action)] { Guarded("action of a worker", action); });
}
