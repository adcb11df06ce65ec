#pragma once
// The rows of the sound table that building plays.

namespace DecoSounds {
inline constexpr int kPay = 38, kOpenChoice = 200, kTryDesign = 39, kBuilt = 28;
}
