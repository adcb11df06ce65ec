// The test program. Each test finds nothing running, whatever the one before has started. What the game logs during a
// test is shown only when the test fails.
#include <gtest/gtest.h>

#include <cstdio>

#include "framework/Singleton.h"

namespace {

class EachTest : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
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
