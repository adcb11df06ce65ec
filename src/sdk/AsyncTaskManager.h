#pragma once
// AsyncTaskManager does work items one after the other on the background thread and hands each back to the main thread,
// one a frame.

#include "engine/Worker.h"
#include "framework/Singleton.h"

class AsyncTask {
 public:
  virtual ~AsyncTask() = default;
  virtual void Execute() = 0;   // on the background thread; must touch no engine object
  virtual void OnFinish() = 0;  // on the main thread

  std::exception_ptr exception;  // what Execute has thrown
};

class AsyncTaskManager : public Manager<AsyncTaskManager> {
 public:
  void AddTask(std::shared_ptr<AsyncTask> task) { Run(Do(std::move(task))); }

 protected:
  void Update() override {
    if (finished_.empty()) return;
    auto task = std::move(finished_.front());
    finished_.erase(finished_.begin());
    task->OnFinish();
  }

 private:
  Task<> Do(std::shared_ptr<AsyncTask> task) {
    auto working = InBackground<bool>([task] {
      try {
        task->Execute();
      } catch (...) {
        task->exception = std::current_exception();
      }
      return true;
    });
    co_await working;
    finished_.push_back(task);
  }

  std::vector<std::shared_ptr<AsyncTask>> finished_;
};
