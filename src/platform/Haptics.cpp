#include "platform/Haptics.h"

void HapticsBase::Haptics(HapticTypes type) {
  if (type != HapticTypes::None) Log::Note("haptics: {0}", EnumName(type));
}

std::unique_ptr<HapticsBase>& HapticsManager::Handler() {
  static auto handler = std::make_unique<HapticsBase>();
  return handler;
}
