/*
 * Gathers helpers of other namespaces under one name, and adds a node reset, the packing of two
 * ints into one 64-bit number and number formatting.
 */
#pragma once
// Small helpers of the elements, most of them known under other names too.

#include "framework/scene/RectTransformExtension.h"
#include "library/helpers/CommonUtils.h"
#include "sdk/Utils.h"

namespace Framework::UI::Utils {

using CommonUtils::DestroyAllChildren;
using RectTransformExtension::SetLocalPositionZ;
using ::Utils::TotalMilliseconds;
using ::Utils::TotalSeconds;

inline void Reset(Ref<Node> node) {
  if (!node) return;
  node->SetLocalScale(1);
  node->SetLocalRotation({});
  node->SetLocalPosition({});
}

constexpr std::int64_t CombineInts(int high, int low) {
  // Without the unsigned step a negative low would fill the high half with ones. CombineInts(1,
  // -1) is 0x1FFFFFFFF, which SplitLong turns back into 1 and -1.
  return static_cast<std::int64_t>(high) << 32 | static_cast<std::uint32_t>(low);
}
constexpr std::pair<int, int> SplitLong(std::int64_t combined) {
  return {static_cast<int>(combined >> 32), static_cast<int>(combined)};
}

inline std::string GetCommaFormat(std::int64_t number) { return ToText(number, "N0"); }

}  // namespace Framework::UI::Utils
