#pragma once
// Log writes lines to the console and to whoever listens. It never throws and may be called from any thread.
//   Log::Warning("{0} has no sprite {1}", atlas, name);

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Format.h"

namespace engine {

class Log {
 public:
  enum Level { Info, Warnings, Errors, Silence };
  using Sink = std::function<void(Level, const std::string& line)>;

  template <class... A> static void Write(Level level, std::string_view format, const A&... args) {
    if constexpr (sizeof...(A) == 0)
      Line(level, std::string(format));
    else
      Line(level, TryFormat(format, {Value(args)...}));
  }
  template <class... A> static void Note(std::string_view format, const A&... args) { Write(Info, format, args...); }
  template <class... A> static void Warning(std::string_view format, const A&... args) {
    Write(Warnings, format, args...);
  }
  template <class... A> static void Error(std::string_view format, const A&... args) { Write(Errors, format, args...); }

  // A line with the local time before it: "09:05:03.007 a5".
  template <class... A> static std::string GetLogString(std::string_view format, const A&... args) {
    return Now() + TryFormat(format, {Value(args)...});
  }

  // The lowest level that reaches the console. Listeners hear every line.
  static void SetConsole(Level lowest);
  // Replaces the listener and returns the one before, so that a scope can put it back.
  static Sink Listen(Sink sink);

 private:
  static std::string Now();
  static void Line(Level level, std::string line) noexcept;
  // The format itself when the values don't fit it.
  static std::string TryFormat(std::string_view format, const Args& values) noexcept;
};

}  // namespace engine
