#pragma once
// AsyncTaskManager does work items one after the other on a thread of its own and hands each back to the main thread,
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
  void AddTask(std::shared_ptr<AsyncTask> task);  // from any thread that ends before the game does

 protected:
  void Update() override;
  void OnDestroy() override { worker_.DropWaiting(); }

 private:
  std::shared_ptr<AsyncTask> TakeFinished();

  std::mutex mutex_;
  std::deque<std::shared_ptr<AsyncTask>> finished_;
  WorkQueue worker_{1};
};
