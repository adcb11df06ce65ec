#pragma once
// What the game's services report to analytics. The analytics manager listens and sends it.
//   SendCommonGameEvent(CommonGameEventType::ProfileReplaced, {"True"});

#include "engine/Callback.h"
#include "framework/Enum.h"

NAMED_ENUM(enum class, CommonGameEventType, CheckUpdateStart = 5, CheckUpdateSuccess, CheckUpdateFailure,
           HeadFileStart = 9, HeadFileSuccess, HeadFileFailure, HeadFileAbort, HeadFileTimeout, DownloadFileStart,
           DownloadFileSuccess, DownloadFileFailure, NativeVersionChanged = 22, ProfileConflict,
           ProfileConflictResolved, ProfileCreateStart, ProfileCreateSuccess, ProfileCreateFailure, ProfileGetStart,
           ProfileGetSucess, ProfileGetFailure, ProfileReplaced)

inline Event<CommonGameEventType, const std::vector<std::string>&> onCommonGameEvent;

inline void SendCommonGameEvent(CommonGameEventType type, const std::vector<std::string>& args = {}) {
  onCommonGameEvent(type, args);
}
