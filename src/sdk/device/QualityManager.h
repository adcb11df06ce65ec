#pragma once
// QualityManager knows whether the phone is a weak one, which gets smaller pictures and fewer frames.

#include "engine/io/Device.h"

struct QualityManager {
  static bool IsLowPowerDevice() {
    const auto& device = engine::Device::Get();
    auto below = [](int value, int limit) { return value > 0 && value < limit; };  // 0 is what it doesn't tell
    return device.operatingSystem.starts_with("Android") &&
           (below(device.memoryMb, 3000) || below(device.processorMhz, 1250));
  }
  static int TargetFrameRate() { return IsLowPowerDevice() ? 30 : 60; }
};
