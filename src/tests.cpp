// The test program. Each test finds nothing running, the same clock and the same dice, whatever the one before has
// done, and its time passes only with its frames. What the game logs during a test is shown only when the test fails.
#include <gtest/gtest.h>

#include <cstdio>

#include "engine/core/Random.h"
#include "engine/core/Worker.h"
#include "framework/Singleton.h"

namespace {

class EachTest : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    Clock::SetZone("UTC");
    Clock::SetUtcMs(Clock::FromLocal({.year = 2026, .month = 5, .day = 4, .hour = 10}));
    Clock::SetServerMs(Clock::UtcMs());
    Random::Seed(1);
    Worker::worksAtOnce = true;
    lines_.clear();
    Log::SetConsole(static_cast<Log::Level>(Log::Errors + 1));
    Log::Listen([this](Log::Level level, const std::string& line) {
      if (level >= Log::Warnings) lines_ += "  " + line + "\n";
    });
  }
  void OnTestEnd(const testing::TestInfo& test) override {
    Engine::Shutdown();
    ResetSingletons();
    Log::Listen(nullptr);
    if (test.result()->Failed() && !lines_.empty()) std::printf("Logged meanwhile:\n%s", lines_.c_str());
  }

  std::string lines_;
};

}  // namespace

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  testing::UnitTest::GetInstance()->listeners().Append(new EachTest);
  return RUN_ALL_TESTS();
}
