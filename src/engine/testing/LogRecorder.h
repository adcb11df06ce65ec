#pragma once
// LogRecorder is for tests that expect complaints: while it lives, it keeps the log's lines and the console stays
// quiet.
//   LogRecorder log;  Open("Missing");  EXPECT_EQ(log.errors, 1);

#include "engine/core/Log.h"

namespace engine {

class LogRecorder {
 public:
  LogRecorder() {
    Log::SetConsole(Log::Silence);
    before_ = Log::Listen([this](Log::Level level, const std::string& line) {
      lines += line + "\n";
      errors += level == Log::Errors;
    });
  }
  ~LogRecorder() {
    Log::Listen(std::move(before_));
    Log::SetConsole(Log::Warnings);
  }
  LogRecorder(const LogRecorder&) = delete;
  LogRecorder& operator=(const LogRecorder&) = delete;

  std::string lines;
  int errors = 0;

 private:
  Log::Sink before_;
};

}  // namespace engine
