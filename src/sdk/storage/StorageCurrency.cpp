#include "sdk/storage/StorageCurrency.h"

#include "engine/core/Random.h"

namespace {
constexpr int kExact = 1 << 24;  // the largest whole number up to which a float misses none
}

int StorageCurrency::GetValue() const { return static_cast<int>(std::nearbyint(_vc0 * 8.0 + _vc1)); }

void StorageCurrency::SetValue(int value) {
  if (value == GetValue()) return;
  value = std::max(value, 0);
  auto share = static_cast<int>(Random::Unit() * value);
  _vc1 = std::max(share, value - kExact);
  _vc0 = static_cast<float>(value - _vc1) / 8;
}
