#pragma once
// DebugSwitches change how the whole game runs. Only the debug panel's inspector sets them, and they are never saved.

#include "framework/Singleton.h"

struct DebugSwitches : Singleton<DebugSwitches> {
  bool isFBVersion = false;  // every step of the tutorial counts as finished, and loading downloads nothing
  FIELDS(DebugSwitches, isFBVersion)
};
