#pragma once
// AsyncTaskManager does work items one after the other on the background thread and hands each back to the main thread,
// one a frame.

#include "engine/core/Worker.h"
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
  void AddTask(std::shared_ptr<AsyncTask> task) {
    auto item = std::make_shared<Item>();
    item->task = std::move(task);
    items_.push_back(item);
    Worker::Post([item] {
      try {
        item->task->Execute();
      } catch (...) {
        item->task->exception = std::current_exception();
      }
      item->done = true;
    });
  }

 protected:
  void Update() override {
    if (items_.empty() || !items_.front()->done) return;
    const auto task = items_.front()->task;
    items_.erase(items_.begin());
    task->OnFinish();
  }

 private:
  struct Item {
    std::shared_ptr<AsyncTask> task;
    std::atomic<bool> done = false;
  };
  std::vector<std::shared_ptr<Item>> items_;  // in the order of adding
};
