/*
 * Passes actions between threads: the main thread's wait in a locked list that Update empties each
 * frame, and the others go to a pool of workers.
 */
#include "framework/async/Async.h"

#include "engine/core/Worker.h"

namespace {

// Never destroyed, since a worker may finish while the game ends.
struct Queue {
  std::mutex mutex;
  std::vector<std::function<void()>> actions;
};
Queue& queue = *new Queue;
constexpr std::size_t kMostWorkers = 4;
WorkQueue& workers = *new WorkQueue(kMostWorkers);

auto TakeAll() {
  std::lock_guard lock(queue.mutex);
  // Takes the whole list at once, so actions run unlocked and those they add wait for the next
  // frame.
  return std::exchange(queue.actions, {});
}

}  // namespace

void QueueManager::Add(std::function<void()> action) {
  std::lock_guard lock(queue.mutex);
  queue.actions.push_back(std::move(action));
}

// Drops what was added before this manager existed.
void QueueManager::Awake() { TakeAll(); }

void QueueManager::OnDestroy() {
  TakeAll();
  // Only waiting actions are dropped; one that already runs may still finish and call Add.
  workers.DropWaiting();
}

void QueueManager::Update() {
  for (auto& action : TakeAll()) Guarded("action for the main thread", action);
}

void Async::RunOnMainThread(std::function<void()> action) { QueueManager::Add(std::move(action)); }

void Async::RunOnAsyncThread(std::function<void()> action) {
  workers.Post([action = std::move(action)] { Guarded("action of a worker", action); });
}
