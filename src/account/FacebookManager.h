#pragma once
// FacebookManager signs the player in to the social network, with the permissions that the settings name. It can also
// ask for their friends, send requests and share.

#include "account/SignInManager.h"
#include "platform/SocialService.h"

class FacebookManager : public SignInManager, public Singleton<FacebookManager> {
 public:
  struct FacebookFriendInfoModel {
    std::string Id, Name, AvatarUrl;
    int AvatarHeight = 0, AvatarWidth = 0;
    bool Is_sihouette = false;
  };
  using Friends = std::vector<FacebookFriendInfoModel>;
  enum DataAccess { Refused = 0, Renewed = 1, Granted = 100 };

  // True: only a changed password asks for a new authorisation. False: every error of authorisation does.
  bool ReauthFacebookAccessTokenCareCode = true;

  FacebookManager();

  // A failure gives no friends. With a token that isn't active these never answer, and
  // ReauthFacebookAccessTokenComfirmEvent is sent instead.
  void RequestFBData(Callback<void(int dataAccess)> action);
  void GetFBFriendInGame(Callback<void(const Friends&)> action);
  void GetFBFriendInvitable(Callback<void(const Friends&)> action);  // no answer for a player who isn't bound
  void CheckGraphAPIError(const SocialService::Result& result) const;

  bool SendRequest(const std::vector<std::string>& facebookIds);  // to the first of them; always false
  bool AppRequest(const std::string& message);
  bool MessangerShare(const std::string& linkUrl, const std::string& imageUrl, const std::string& pageId,
                      const std::string& title, const std::string& subTitle, const std::string& buttonText);
  bool FeedShare(const SocialService::Share& link);

 private:
  void AskForFriends(std::string path, Callback<void(const Friends&)> action);
  void OnFriends(const SocialService::Result& result, const Callback<void(const Friends&)>& action) const;
};
