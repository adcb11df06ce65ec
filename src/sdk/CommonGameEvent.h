/*
 * Carries a report from SendCommonGameEvent to the hooks on the SdkHooks singleton, as a type and
 * a list of texts. The header itself stores no report and doesn't check the texts against the
 * type, so sender and listener have to agree on their number and order.
 */
#pragma once
// What the game's services report to analytics. The analytics manager listens and sends it.
//   SendCommonGameEvent(CommonGameEventType::ProfileReplaced, {"True"});

#include "framework/Hook.h"
#include "framework/text/Enum.h"

// The names count as they are spelled: StorageManager.cpp sends ProfileGetSucess, so a renaming
// has to include the senders.
NAMED_ENUM(enum class, CommonGameEventType, None, LoginStart, LoginSuccess, LoginFailure, AccountLoginOtherDevice,
           CheckUpdateStart, CheckUpdateSuccess, CheckUpdateFailure, DeepLink, HeadFileStart, HeadFileSuccess,
           HeadFileFailure, HeadFileAbort, HeadFileTimeout, DownloadFileStart, DownloadFileSuccess, DownloadFileFailure,
           DownloadFileAbort, FirebaseIdUpdated, AdjustIdUpdated, IapInitialized, IapInitializeFailure,
           NativeVersionChanged, ProfileConflict, ProfileConflictResolved, ProfileCreateStart, ProfileCreateSuccess,
           ProfileCreateFailure, ProfileGetStart, ProfileGetSucess, ProfileGetFailure, ProfileReplaced,
           ReauthFacebookAccessTokenPop, ReauthFacebookAccessTokenSuccess, ReauthFacebookAccessTokenFailure,
           ReauthFacebookAccessTokenComfirm, ReauthFacebookDataAccessPop, ReauthFacebookDataAccessSuccess,
           ReauthFacebookDataAccessFailure, SocketIoConnected, SocketIoDisconnected, SocketIoError,
           UserGroupConfigFailure, UserGroupConfigSuccess, ApplicationFocus, ApplicationPause, CommonGameEventLaunchApp,
           CommonGameEventCheckServerVersion, CommonGameEventInitAddressableSuccess, CommonGameEventDownloadCode,
           HttpRequestLag)

struct SdkHooks : Singleton<SdkHooks> {
  // Texts are told apart by position alone. ProfileConflict, for example, brings the server's
  // version, the acknowledged one, the last one sent, the local one and "True" or "False" for
  // force.
  Hooks<void(CommonGameEventType, const std::vector<std::string>&)> onCommonGameEvent;
};

// A list written in the call lives only until the call ends, so a listener that needs the texts
// later must copy them.
inline void SendCommonGameEvent(CommonGameEventType type, const std::vector<std::string>& args = {}) {
  SdkHooks::Instance().onCommonGameEvent(type, args);
}
