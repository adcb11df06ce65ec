#pragma once
// DebugConfigController is the settings that only help to develop.

#include "framework/SettingsAsset.h"

struct DebugConfigController {
  int _maxEnergy = 5;
  FIELDS(DebugConfigController, _maxEnergy)

  static DebugConfigController& Instance() {
    return SettingsAsset<DebugConfigController>("Settings/DebugConfigController");
  }
};
