#pragma once
// A balance of the wallet, kept in two parts so that a search through the memory doesn't find it.
#include "sdk/save/Stored.h"

class StorageCurrency {
 public:
  int GetValue() const;
  void SetValue(int value);  // below 0 counts as 0

 private:
  Stored<float, SaveNow> _vc0;  // an eighth of what _vc1 leaves
  Stored<int, SaveNow> _vc1;    // a random share

 public:
  FIELDS(StorageCurrency, _vc0, _vc1)
};
