#pragma once
// QualityManager knows whether the phone is a weak one, which gets smaller pictures and fewer frames.

#include "engine/Device.h"

struct QualityManager {
  static bool IsLowPowerDevice() {
    static const bool low = [] {
      auto& device = engine::Device::Get();
      return device.operatingSystem.starts_with("Android") &&
             ((device.processorMhz > 0 && device.processorMhz < 1250) ||
              (device.memoryMb > 0 && device.memoryMb < 1200));
    }();
    return low;
  }
  static int TargetFrameRate() { return IsLowPowerDevice() ? 30 : 60; }
};
