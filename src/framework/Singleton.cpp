/*
 * Makes the scene nodes of managers and keeps the stack of functions that end plain singletons.
 */
#include "framework/Singleton.h"

namespace {
std::mutex mutex;
std::vector<void (*)()> resets;
}  // namespace

Component* AddManager(const ComponentType& type, std::string_view name) {
  auto* node = Node::Create();
  auto* manager = node->Add(type);
  node->SetName(std::string(name) + " (Singleton)");
  node->KeepAcrossScenes();
  return manager;
}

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
      // Taken off and unlocked before it runs, since a reset may make a singleton that calls
      // AtReset; that one is then ended by this loop too.
      resets.pop_back();
    }
    reset();
  }
}
