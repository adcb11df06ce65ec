/*
 * Keeps each distinct log line of level Warnings or above in a sorted set that all threads share
 * under the mutex. The count is per thread and also rises on repeats, so callers can compare it
 * before and after their work.
 */
#include "Mistakes.h"

#include <cstdio>
#include <mutex>
#include <set>

#include "engine/core/Log.h"

namespace Mistakes {

namespace {
std::mutex mutex;
std::set<std::string> told;
thread_local int here = 0;
}  // namespace

void Listen() {
  Log::SetConsole(Log::Silence);
  Log::Listen([](Log::Level level, const std::string& line) {
    if (level < Log::Warnings) return;
    ++here;
    const std::lock_guard lock(mutex);
    if (told.insert(line).second) std::fprintf(stderr, "warning: %s\n", line.c_str());
  });
}

int OnThisThread() { return here; }

std::string All() {
  const std::lock_guard lock(mutex);
  std::string lines;
  for (auto& line : told) lines += line + "\n";
  return lines;
}

}  // namespace Mistakes
