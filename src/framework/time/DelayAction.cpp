/*
 * Keeps two sets of waiting calls. Debounce stores the action to run later, while Throttle runs it
 * at once and stores an empty one that marks the key as busy. Update runs what is due in both.
 */
#include "framework/time/DelayAction.h"

#include "framework/time/DelayedCalls.h"

namespace {

// Never destroyed, since another thread may ask while the game ends.
DelayedCalls &debounce = *new DelayedCalls, &throttle = *new DelayedCalls;

}  // namespace

void DelayAction::Debounce(std::string_view key, int ms, Callback<void()> action) {
  if (!debounce.Add(key, ms / 1000.0, std::move(action))) debounce.Restart(key);
}

void DelayAction::Throttle(std::string_view key, int ms, const Callback<void()>& action) {
  if (throttle.Add(key, ms / 1000.0, {})) action();
}

void DelayAction::Update() {
  debounce.RunDue();
  throttle.RunDue();
}

void DelayAction::Clear() {
  debounce.Clear();
  throttle.Clear();
}
