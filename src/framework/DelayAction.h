#pragma once
// DelayAction tames what is asked for too often, by key and from any thread.
//   DelayAction::Debounce("save", 500, action);   runs half a second after the last call, on the main thread
//   DelayAction::Throttle("tap", 500, action);    runs at once, unless one has run in the last half second

#include <map>
#include <mutex>
#include <string>

#include "framework/Singleton.h"

// The first use is on the main thread.
class DelayAction : public Manager<DelayAction> {
 public:
  // While a call waits, later ones of its key only begin its time anew: its own action and time are the ones used.
  static void Debounce(std::string_view key, int ms, Callback<void()> action);
  static void Throttle(std::string_view key, int ms, const Callback<void()>& action);

 protected:
  void Update() override;

 private:
  struct Pending {
    double seconds;
    Callback<void()> action;
    double due = -1;  // in real time; set by the first frame after a call
  };
  using PendingByKey = std::map<std::string, Pending, std::less<>>;
  static void TakeDue(PendingByKey& pending, std::vector<Callback<void()>>& due);

  std::mutex mutex_;
  PendingByKey debounce_, throttle_;
};
