/*
 * Moves the task into a group of one and returns what All makes of it.
 */
#include "framework/Hook.h"

Task<> GuardedTask(Task<> task) {
  std::vector<Task<>> alone;
  alone.push_back(std::move(task));
  return All(std::move(alone));
}
