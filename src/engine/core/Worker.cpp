/*
 * Runs posted functions on background threads that share one locked list. Worker::Post feeds a
 * queue with a single thread, so its work runs one piece after another, in the order of posting.
 */
#include "engine/core/Worker.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {

void Worker::Post(std::function<void()> work) {
  static WorkQueue queue(1);
  queue.Post(std::move(work));
}

class WorkQueue::Threads {
 public:
  explicit Threads(std::size_t most) : most_(most) {}

  void Add(std::function<void()> work) {
    std::lock_guard lock(mutex_);
    waiting_.push_back(std::move(work));
    if (threads_.size() < most_) threads_.emplace_back([this](std::stop_token stop) { Run(stop); });
    changed_.notify_one();
  }

  std::deque<std::function<void()>> TakeWaiting() {
    std::lock_guard lock(mutex_);
    return std::exchange(waiting_, {});
  }

 private:
  void Run(std::stop_token stop) {
    while (const auto work = Next(stop)) work();
  }

  // None when the queue ends and nothing waits.
  std::function<void()> Next(std::stop_token stop) {
    std::unique_lock lock(mutex_);
    // The wait returns whether work is there, even after a stop request, so a thread empties the
    // list before it ends.
    if (!changed_.wait(lock, stop, [this] { return !waiting_.empty(); })) return nullptr;
    auto work = std::move(waiting_.front());
    waiting_.pop_front();
    return work;
  }

  const std::size_t most_;
  std::mutex mutex_;
  std::condition_variable_any changed_;
  std::deque<std::function<void()>> waiting_;
  // Must stay the last member: it is destroyed first, and each jthread asks for a stop and joins
  // while the mutex, the condition and the list still exist.
  std::vector<std::jthread> threads_;
};

WorkQueue::WorkQueue(std::size_t mostThreads) : threads_(std::make_unique<Threads>(mostThreads)) {}
WorkQueue::~WorkQueue() = default;

void WorkQueue::Post(std::function<void()> work) {
  if (Worker::worksAtOnce) return work();
  threads_->Add(std::move(work));
}

void WorkQueue::DropWaiting() { threads_->TakeWaiting(); }

}  // namespace engine
