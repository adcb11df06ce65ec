#pragma once
// How much a phone can bear, rated by its memory.

#include "engine/io/Device.h"

enum class QualityLevel { VeryLow, Low, Medium, High };

QualityLevel RateQuality(const Device& device);  // whatever is no Android phone counts as strong

namespace DeviceCheck {
bool GraphicMemeryLeak(const Device& device);  // a model that is known to run short of graphics memory
}
