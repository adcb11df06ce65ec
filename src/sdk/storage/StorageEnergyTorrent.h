#pragma once
// The energy frenzy, which multiplies the cost and yield of generators.
#include "sdk/save/Stored.h"

struct StorageEnergyTorrent {
  Stored<bool> isOpen;       // true while the frenzy is switched on; the switch toggles it
  Stored<bool> isShowStart;  // true once the frenzy's introduction popup has been shown
  Stored<bool> isOpened;     // true once the frenzy has been switched on at least once
  Stored<int> multiply;      // current multiplier: 1 (off), 2 or 4
  FIELDS(StorageEnergyTorrent, isOpen, isShowStart, isOpened, multiply)
};
