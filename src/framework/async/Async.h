#pragma once
// Async moves actions between the main thread and workers of its own, from any thread.
//   Async::RunOnAsyncThread([] { auto packed = Pack(); Async::RunOnMainThread([=] { Send(packed); }); });

#include <functional>
#include <mutex>
#include <vector>

#include "framework/Singleton.h"

class QueueManager : public Manager<QueueManager> {
 public:
  static void InitAsyncObject() { Instance(); }   // once, on the main thread, before anything is run
  static void Add(std::function<void()> action);  // dropped while there is no game

 protected:
  void Awake() override;
  void Update() override;
  void OnDestroy() override;
};

namespace Async {

// In the next frame, in the order of asking.
void RunOnMainThread(std::function<void()> action);
// Up to four at once; those that still wait when the game ends are dropped. An error ends its own action alone and is
// logged.
void RunOnAsyncThread(std::function<void()> action);

}  // namespace Async
