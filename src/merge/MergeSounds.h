#pragma once
// The rows of the sound table that the board plays.

namespace MergeSounds {
inline constexpr int kBag = 3, kItemOut = 13, kBubblePop = 18, kCountdown = 41, kRecharging = 42, kTimedOutput = 44;
}
