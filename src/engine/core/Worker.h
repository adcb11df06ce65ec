#pragma once
// Worker does slow work on a thread of its own, such as reading files, while the frames go on. The task that waits for
// it goes on in the main thread. The work must touch no engine object.
//   auto unpacking = InBackground<std::string>([file] { return Unpack(file); });
//   auto text = co_await unpacking;

#include <atomic>
#include <functional>

#include "engine/core/Task.h"

namespace engine {

class Worker {
 public:
  static void Post(std::function<void()> work);

  // For tests, which let time pass faster than any disk reads: the work is done inside Post.
  inline static bool worksAtOnce = false;
};

// Threads that take work in the order of its coming, from any thread. They begin with the first work that needs them.
class WorkQueue {
 public:
  explicit WorkQueue(std::size_t mostThreads);
  ~WorkQueue();  // waits until all work is done
  void Post(std::function<void()> work);
  void DropWaiting();  // work that has begun goes on

 private:
  class Threads;
  std::unique_ptr<Threads> threads_;
};

template <class T> Task<T> InBackground(std::function<T()> work) {
  struct Job {
    std::function<T()> work;
    std::optional<T> result;
    std::exception_ptr error;
    std::atomic<bool> done = false;
  };
  auto job = std::make_shared<Job>();
  job->work = std::move(work);
  Worker::Post([job] {
    try {
      job->result = job->work();
    } catch (...) {
      job->error = std::current_exception();
    }
    job->done = true;
  });
  auto done = Until([job] { return job->done.load(); });
  co_await done;
  if (job->error) std::rethrow_exception(job->error);
  co_return std::move(*job->result);
}

}  // namespace engine
