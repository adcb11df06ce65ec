#pragma once
// DelayAction tames what is asked for too often, by key and from any thread.
//   DelayAction::Debounce("save", 500, action);   runs half a second after the last call, on the main thread
//   DelayAction::Throttle("tap", 500, action);    runs at once, unless one has run in the last half second

#include "framework/DelayedCalls.h"
#include "framework/Singleton.h"

// The first use is on the main thread.
class DelayAction : public Manager<DelayAction> {
 public:
  // While a call waits, later ones of its key only begin its time anew: its own action and time are the ones used.
  static void Debounce(std::string_view key, int ms, Callback<void()> action) {
    auto& calls = Instance().debounce_;
    if (!calls.Add(key, ms / 1000.0, std::move(action))) calls.Restart(key);
  }
  static void Throttle(std::string_view key, int ms, const Callback<void()>& action) {
    if (Instance().throttle_.Add(key, ms / 1000.0, {})) action();
  }

 protected:
  void Update() override {
    debounce_.RunDue();
    throttle_.RunDue();
  }

 private:
  DelayedCalls debounce_, throttle_;
};
