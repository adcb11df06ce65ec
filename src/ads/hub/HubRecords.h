/*
 * Plain data with little behaviour: enums for the codes, string constants for the plug-in names,
 * and structs that carry both. The structs keep their codes as int, which the unscoped enums
 * convert to without a cast. Their defaults make a new error read as success and a new user as not
 * logged in.
 */
#pragma once
// The records and codes that the hub and its plug-ins hand each other.

#include <string>
#include <vector>

namespace Constants {

// Counted up from 0, so kErrorNotInitialize is 9. A new code in the middle would shift all that
// follow; at the end it shifts none.
enum Error {
  kErrorSuccess,
  kErrorHasInProgress,
  kErrorNetworkError,
  kErrorUserCanceled,
  kErrorParameterError,
  kErrorUnknown,
  kErrorPluginMalformed,
  kErrorNotSupported,
  kErrorChannelError,
  kErrorNotInitialize,
  kErrorNotLogin,
  kErrorTokenExpired,
  kErrorTargetNotFound,
  kErrorDelayed,
  kErrorNotReady,
  kErrorAppleCredentialsRevoked
};
enum LoginStatus { kLoginStatusNotLogin, kLoginStatusGuestLogin, kLoginStatusUserLogin, kLoginStatusUnknown };
// Consecutive numbers, not bit flags: 3 is kUserPermissionPublish, not the first two combined.
// Several permissions therefore need a list.
enum Permission {
  kUserPermissionLoginToken = 1,
  kUserPermissionBasicInfo,
  kUserPermissionPublish,
  kUserPermissionFriendList
};
// Starts at 1, so a zeroed int matches no product type.
enum ProductType { kProductTypeSubscript = 1, kProductTypeConsume, kProductTypeUnknown };
enum UrgentLevel { kUrgentLevelCrash = 1, kUrgentLevelError, kUrgentLevelWarning, kUrgentLevelDefect };

// The plug-ins, as their configuration names them.
inline constexpr const char* Admob = "Admob";
inline constexpr const char* AdColony = "AdColony";
// The text differs from the constant's name here and for APT, so compare with the constant, not
// with its name.
inline constexpr const char* Audience = "AudienceNetWork";
inline constexpr const char* Chartboost = "Chartboost";
inline constexpr const char* AppLovin = "AppLovin";
inline constexpr const char* Adjust = "Adjust";
inline constexpr const char* IronSource = "IronSource";
inline constexpr const char* TessaryAds = "TessaryAds";
inline constexpr const char* FaceBook = "FaceBook";
inline constexpr const char* FireBase = "FireBase";
inline constexpr const char* OneSignal = "OneSignal";
inline constexpr const char* MAX = "MAX";
inline constexpr const char* Apple = "Apple";
inline constexpr const char* Tapjoy = "Tapjoy";
inline constexpr const char* APT = "AndroidPerformanceTuner";

}  // namespace Constants

// Scoped, unlike the codes above, so turning one into an int takes a cast. Count must stay last:
// it equals the number of entries before it, 7 with Unknown included.
enum class AD_Type { Unknown, Interstitial, RewardVideo, CrossPromotion, Banner, OfferWall, Mrec, Count };
enum class AD_Event_Type { Impression, Click };

struct PluginDefine {
  std::string m_PluginParam;  // the plug-in's id
  std::string m_PluginName, m_PluginVersion;

  std::string ToString() const;
};

// Success is err being 0, which is also the default.
struct SDKError {
  int err = Constants::kErrorSuccess;
  int channelErrno = 0;  // the outside service's own number
  std::string errmsg;

  std::string ToString() const;
};

struct UserInfo {
  enum FacebookMode { Classic, Limited };

  std::string userId, userName, userToken, email;
  int status = Constants::kLoginStatusNotLogin;
  std::vector<int> userPermissions;
  std::string appleIdentityToken, appleAuthorizationCode;
  int facebookMode = Classic;
};

// A report that sets no level counts as kUrgentLevelError, which is 2.
struct PARAMErrorReport {
  std::string logFilePath, reason;
  std::vector<std::string> stackTrace;
  std::string gameVersion;
  int urgentLevel = Constants::kUrgentLevelError;
  std::string userId, userContact;
  std::int64_t utcTimeInSeconds = 0;
  std::string description;
};
