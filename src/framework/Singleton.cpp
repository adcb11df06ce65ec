#include "framework/Singleton.h"

namespace {
std::mutex mutex;
std::vector<void (*)()> resets;
}  // namespace

void AtReset(void (*reset)()) {
  std::lock_guard lock(mutex);
  resets.push_back(reset);
}

void ResetSingletons() {
  while (true) {
    void (*reset)() = nullptr;
    {
      std::lock_guard lock(mutex);
      if (resets.empty()) return;
      reset = resets.back();
      resets.pop_back();
    }
    reset();
  }
}
