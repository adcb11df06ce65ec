#pragma once
// SystemInfomation knows the device's advertising id, once the phone has told it.

#include <string>

namespace SystemInfomation {

inline std::string ADID;
inline const std::string& GetADID() { return ADID; }
inline void RequestADIDCallback(const std::string& adid, bool success) {
  if (success) ADID = adid;
}

}  // namespace SystemInfomation
