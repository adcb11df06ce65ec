#pragma once
// DelayAction tames what is asked for too often, by key and from any thread.
//   DelayAction::Debounce("save", 500, action);   runs half a second after the last call, on the main thread
//   DelayAction::Throttle("tap", 500, action);    runs at once, unless one has run in the last half second

#include "framework/Singleton.h"

// It runs from the start of the game. What another thread asks for while there is no game is dropped.
class DelayAction : public Manager<DelayAction> {
 public:
  // While a call waits, later ones of its key only begin its time anew: its own action and time are the ones used.
  static void Debounce(std::string_view key, int ms, Callback<void()> action);
  static void Throttle(std::string_view key, int ms, const Callback<void()>& action);

 protected:
  void Awake() override { Clear(); }
  void Update() override;
  void OnDestroy() override { Clear(); }

 private:
  static void Clear();
};
