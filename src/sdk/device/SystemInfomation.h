#pragma once
// SystemInfomation knows the device's advertising id, once the phone has told it.

#include "engine/io/Device.h"

namespace SystemInfomation {

inline const std::string& GetADID() { return engine::Device::Get().advertisingId; }

}  // namespace SystemInfomation
