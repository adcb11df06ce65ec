/*
 * Prints a line to stderr when its level reaches the threshold, then hands it to the one
 * registered listener. A single mutex guards both settings and the printing.
 */
#include "engine/core/Log.h"

#include <cstdio>
#include <mutex>
#include <utility>

#include "engine/core/Clock.h"

namespace engine {

namespace {
std::mutex mutex;
Log::Level console = Log::Warnings;
Log::Sink listener;
}  // namespace

void Log::SetConsole(Level lowest) {
  std::lock_guard lock(mutex);
  console = lowest;
}

Log::Sink Log::Listen(Sink sink) {
  std::lock_guard lock(mutex);
  return std::exchange(listener, std::move(sink));
}

std::string Log::Now() {
  const auto now = Clock::UtcMs();
  const auto time = Clock::Local(now);
  return Format("{0:D2}:{1:D2}:{2:D2}.{3:D3} ", {time.hour, time.minute, time.second, now % 1000});
}

void Log::Line(Level level, std::string line) noexcept {
  Sink heard;
  {
    std::lock_guard lock(mutex);
    if (level >= console)
      std::fprintf(stderr, "%s%s\n", level == Errors ? "error: " : level == Warnings ? "warning: " : "", line.c_str());
    // The copy is called after the lock is released, so a listener may itself log or call Listen
    // without a deadlock.
    heard = listener;
  }
  // An exception that left this noexcept function would end the program.
  try {
    if (heard) heard(level, line);
  } catch (...) {
  }
}

std::string Log::TryFormat(std::string_view format, const Args& values) noexcept {
  try {
    return Format(format, values);
  } catch (...) {
    return std::string(format);
  }
}

}  // namespace engine
