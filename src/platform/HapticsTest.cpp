/*
 * Plays one type per case on a motor with a chosen API level, and compares the log lines that the
 * base Vibrator writes.
 */
#include <gtest/gtest.h>

#include "engine/testing/LogRecorder.h"
#include "platform/Haptics.h"

namespace {

struct Motor : Vibrator {
  explicit Motor(int level) : level(level) {}
  // Level 0 makes Open throw, which plays the part of a motor that can't be used.
  int Open() override { return level > 0 ? level : throw std::runtime_error("no motor"); }
  int level;
};

TEST(Haptics, APulseIsPlayedAsWellAsTheMotorCan) {
  // Level 25 is just below the bound for amplitudes, so its line ends after "at".
  const struct {
    int apiLevel;
    HapticTypes type;
    const char* played;
  } cases[] = {{26, HapticTypes::Heavy, "haptics: 0 80 ms at 0 255\n"},
               {25, HapticTypes::Success, "haptics: 0 20 20 80 ms at\n"},
               {26, HapticTypes::None, ""},
               {0, HapticTypes::Heavy, "cannot init haptics:no motor\n"}};
  for (auto& each : cases) {
    const LogRecorder log;
    // Init keeps an open motor, so without this each case would play on the motor of the case
    // before.
    HapticsManager::Release();
    HapticsManager::Init(std::make_shared<Motor>(each.apiLevel));
    HapticsManager::Haptics(each.type);
    EXPECT_EQ(log.lines, each.played);
    EXPECT_EQ(HapticsManager::IsHapticsSupported(), each.apiLevel > 0);
  }
  // The last case ends without a motor; this opens a plain one and turns IsHapticsSupported back
  // to true for later tests.
  HapticsManager::Init();
}

}  // namespace
