#pragma once
// ConfigurationController is the settings that ship with the game: its servers, their secrets and switches. The release
// values count in the RELEASE set and the beta values in every other one.

#include "engine/core/Schema.h"

enum class VersionStatus { RELEASE, DEBUG, LOCAL };

struct ConfigurationController {
  VersionStatus version = VersionStatus::DEBUG;
  std::string API_Config_Class_Name;
  std::string API_Server_URL_Release, API_Server_Secret_Release;
  int API_Server_Timeout_Release = 15;  // seconds
  std::string API_Server_URL_Beta, API_Server_Secret_Beta;
  int API_Server_Timeout_Beta = 15;
  bool Socket_IO_Enabled = false;
  bool Server_Notification_Enabled = false;
  std::string Res_Server_URL_Release, Res_Server_URL_Beta;
  std::string Chat_App_Id_Release, Chat_App_Id_Beta;
  std::string _AesKey, _RC4Key;
  std::string RijndaelKey, RijndaelIV;  // of what the device keeps for itself; hexadecimal
  bool kUserPermissionLoginToken = true;
  bool kUserPermissionBasicInfo = true;
  bool kUserPermissionPublish = false;
  bool kUserPermissionFriendList = true;
  std::string UPDATE_URL;
  std::string PrivacyPolicyURL, TermsOfServiceURL;  // on the web, or a page that ships with the game: "Pages/Terms"
  std::string Facebook_Picture_URL;                 // the service that has the pictures of players' friends
  FIELDS(ConfigurationController, version, API_Config_Class_Name, API_Server_URL_Release, API_Server_Secret_Release,
         API_Server_Timeout_Release, API_Server_URL_Beta, API_Server_Secret_Beta, API_Server_Timeout_Beta,
         Socket_IO_Enabled, Server_Notification_Enabled, Res_Server_URL_Release, Res_Server_URL_Beta,
         Chat_App_Id_Release, Chat_App_Id_Beta, _AesKey, _RC4Key, RijndaelKey, RijndaelIV, kUserPermissionLoginToken,
         kUserPermissionBasicInfo, kUserPermissionPublish, kUserPermissionFriendList, UPDATE_URL, PrivacyPolicyURL,
         TermsOfServiceURL, Facebook_Picture_URL)

  static ConfigurationController& Instance();
  // Whether stand-ins may play the phone's store, its videos and its sign-in. They give goods for nothing, so they
  // must be asked for (QUILLBARROW_STAND_INS=1), and the game must be one that speaks to no server but this machine's.
  static bool MayPretend();
  bool IsForRealPlayers() const;  // a release, or a developers' game whose settings name a server

  const std::string& APIServerURL() const { return Release() ? API_Server_URL_Release : API_Server_URL_Beta; }
  const std::string& APIServerSecret() const { return Release() ? API_Server_Secret_Release : API_Server_Secret_Beta; }
  int APIServerTimeout() const { return Release() ? API_Server_Timeout_Release : API_Server_Timeout_Beta; }
  const std::string& ResServerURL() const { return Release() ? Res_Server_URL_Release : Res_Server_URL_Beta; }
  const std::string& ChatAppId() const { return Release() ? Chat_App_Id_Release : Chat_App_Id_Beta; }

 private:
  bool Release() const { return version == VersionStatus::RELEASE; }

  std::string localServer_;  // the address that came from the environment
};
