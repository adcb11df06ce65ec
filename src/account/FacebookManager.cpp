/*
 * Fetches friends from the social network and hands shares and requests to it, on top of the
 * sign-in of its base class. A question for friends first passes RequestFBData, which checks the
 * access token and then the access to data. AskForFriends sends the call only when access is
 * granted or renewed, and OnFriends turns the reply into a list or examines the error. Events on
 * the way tell the rest of the game when the player has to confirm or sign in again.
 */
#include "account/FacebookManager.h"

#include "ads/hub/SDK.h"
#include "ads/plugins/FacebookSDKPlugin.h"
#include "engine/io/Assets.h"
#include "net/AccountManager.h"
#include "net/BIManager.h"
#include "protocol/bi.pb.h"
#include "sdk/ConfigurationController.h"
#include "sdk/SDKEvents.h"
#include "sdk/device/WrenlyNativeBridge.h"

namespace {

using enum CommonGameEventType;

// The network's list of friends.
struct FacebookFriendImageModel {
  int Height = 0, Width = 0;
  bool Is_sihouette = false;
  std::string Url;
  FIELDS(FacebookFriendImageModel, Height, Width, Is_sihouette, Url)
};
struct FacebookDataModel {
  FacebookFriendImageModel Data;
  FIELDS(FacebookDataModel, Data)
};
struct FacebookFriendModel {
  std::string Id, Name;
  FacebookDataModel Picture;
  FIELDS(FacebookFriendModel, Id, Name, Picture)
};
// The nesting follows the reply, so data[0].picture.data.url ends up in Data[0].Picture.Data.Url.
// The names differ in their capitals, which is why ReadFriends ignores case.
struct FacebookRawDataModel {
  std::vector<FacebookFriendModel> Data;
  FIELDS(FacebookRawDataModel, Data)
};

// Read once, when the manager is constructed. A setting that changes later does not alter the list
// it was given.
IUserLogin::Permissions ConfiguredPermissions() {
  auto& settings = ConfigurationController::Instance();
  IUserLogin::Permissions codes;
  if (settings.kUserPermissionLoginToken) codes.push_back(Constants::kUserPermissionLoginToken);
  if (settings.kUserPermissionBasicInfo) codes.push_back(Constants::kUserPermissionBasicInfo);
  if (settings.kUserPermissionPublish) codes.push_back(Constants::kUserPermissionPublish);
  if (settings.kUserPermissionFriendList) codes.push_back(Constants::kUserPermissionFriendList);
  return codes;
}

// Uses loginService without a check, so the callers ask HasService first.
SocialService& Network() { return SDK::Instance().loginService->Service(); }

// Tells of one occurrence twice: as a typed event on the bus, and as a common game event by its
// number.
template <class SdkEvent> void Announce(CommonGameEventType type) {
  EventBus::Send(SdkEvent{});
  SendCommonGameEvent(type);
}

// The try covers the whole body, so a reply that is no JSON gives an empty list and a line in the
// log, and the caller sees no exception.
FacebookManager::Friends ReadFriends(const std::string& raw) try {
  FacebookRawDataModel list;
  ReadJson(raw, list, {.ignoreCase = true});
  FacebookManager::Friends friends;
  for (auto& [id, name, picture] : list.Data)
    friends.push_back({.Id = id,
                       .Name = name,
                       .AvatarUrl = picture.Data.Url,
                       .AvatarHeight = picture.Data.Height,
                       .AvatarWidth = picture.Data.Width,
                       .Is_sihouette = picture.Data.Is_sihouette});
  Log::Note("Friends Count = {0}", friends.size());
  return friends;
} catch (const JsonError& error) {
  Log::Note("Error fetching friends : {0}", error.what());
  return {};
}

void NoteReply(const SocialService::Result& result) { Log::Note(result.raw); }

}  // namespace

FacebookManager::FacebookManager()
    : SignInManager(SDK::Instance().loginService.get(), SDK::Instance().loginDispatcher, ConfiguredPermissions()) {}

// There are three ways out. With an inactive token it only announces that a new sign-in is needed,
// and the action is not called. With valid access the action gets Granted before this returns.
// With expired access to data the phone is asked to renew it, and the action goes along to receive
// the result.
void FacebookManager::RequestFBData(Callback<void(int)> action) {
  if (!WrenlyNativeBridge::isFaceBookAccessTokenActive())
    return Announce<ReauthFacebookAccessTokenComfirmEvent>(ReauthFacebookAccessTokenComfirm);
  if (!WrenlyNativeBridge::isFacebookDataAccessExpired()) return action(Granted);
  Announce<ReauthFacebookDataAccessPopEvent>(ReauthFacebookDataAccessPop);
  WrenlyNativeBridge::ReauthorizeFacebookDataAccess(std::move(action));
}

void FacebookManager::GetFBFriendInGame(Callback<void(const Friends&)> action) {
  // Without a service or a binding the caller still gets an answer, an empty list, before this
  // returns.
  if (!HasService() || !AccountManager::Instance().HasBindFacebook()) return action({});
  AskForFriends("me/friends?fields=id,name,picture", OnMainThread<const Friends&>(std::move(action)));
}

void FacebookManager::GetFBFriendInvitable(Callback<void(const Friends&)> action) {
  if (HasService() && AccountManager::Instance().HasBindFacebook())
    AskForFriends("/me/invitable_friends?fields=id,name,picture", std::move(action));
}

// The error is reported in full before the reply is parsed, so one that is no JSON is reported too
// and then only logged.
void FacebookManager::CheckGraphAPIError(const SocialService::Result& result) const {
  Protocol::BiEventCommon::ErrorEvent event;
  event.set_err_no("FacebookGraphAPIError");
  event.set_errmsg(Format("error : {0} result : {1}", {result.error, result.raw}));
  BIManager::Instance().SendErrorEvent(event);
  Json reply;
  try {
    reply = Json::Parse(result.raw);
  } catch (const JsonError& error) {
    return Log::Note(error.what());
  }
  auto text = [&](std::string_view member) { return std::as_const(reply)["error"][member].Get<std::string>(); };
  // The pair 190 and 460 counts as a changed password, while 190 and 463 does not.
  const bool isPasswordChanged = text("code") == "190" && text("error_subcode") == "460";
  // With ReauthFacebookAccessTokenCareCode set, only a changed password asks for a new sign-in.
  // Without it, each error of this type does.
  if (ToLower(text("type")) == "oauthexception" && (isPasswordChanged || !ReauthFacebookAccessTokenCareCode))
    EventBus::Send(ReauthFacebookAccessTokenComfirmEvent{});
}

bool FacebookManager::SendRequest(const std::vector<std::string>& facebookIds) {
  if (HasService() && !facebookIds.empty())
    Network().Graph(SocialService::Post, facebookIds.front() + "/apprequests",
                    {{"action_type", "SEND"}, {"message", "Come play"}}, &NoteReply);
  return false;
}

// True means that the request was handed to the network, not that it succeeded. The reply only
// goes to the log.
bool FacebookManager::AppRequest(const std::string& message) {
  if (HasService()) Network().AppRequest(message, &NoteReply);
  return HasService();
}

bool FacebookManager::MessangerShare(const std::string& linkUrl, const std::string& imageUrl, const std::string& pageId,
                                     const std::string& title, const std::string& subTitle,
                                     const std::string& buttonText) {
  return WrenlyNativeBridge::FBMessagerShare(linkUrl, imageUrl, pageId, title, subTitle, buttonText);
}

bool FacebookManager::FeedShare(const SocialService::Share& link) {
  if (HasService()) Network().ShareLink(link);
  return HasService();
}

// The lambdas hold copies of the path and the action, because access may be renewed and the reply
// may come long after this has returned.
void FacebookManager::AskForFriends(std::string path, Callback<void(const Friends&)> action) {
  auto onReply = [this, action](const SocialService::Result& result) { OnFriends(result, action); };
  auto onAccess = [this, path, action, onReply](int access) {
    // Renewed access is announced and then treated like granted access, so the player's first
    // question is still answered.
    if (access == Renewed) Announce<ReauthFacebookDataAccessSuccessEvent>(ReauthFacebookDataAccessSuccess);
    if (access == Renewed || access == Granted)
      return Network().Graph(SocialService::Get, path, {}, OnMainThread<const SocialService::Result&>({this, onReply}));
    // Anything but granted or renewed access ends here, with an empty list and no call to the
    // network.
    Announce<ReauthFacebookDataAccessFailureEvent>(ReauthFacebookDataAccessFailure);
    action({});
  };
  RequestFBData({this, onAccess});
}

void FacebookManager::OnFriends(const SocialService::Result& result,
                                const Callback<void(const Friends&)>& action) const {
  if (result.error.empty()) return action(ReadFriends(result.raw));
  Log::Note("Error fetching friends : {0}", result.error);
  // The caller is answered before the error is examined, so an event for a new sign-in comes after
  // the empty list.
  action({});
  CheckGraphAPIError(result);
}
