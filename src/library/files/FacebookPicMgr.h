#pragma once
// FacebookPicMgr fetches the pictures of players' friends.
//   FacebookPicMgr::Instance().GetFacebookPic(friend.id, {this, &FriendCell::ShowPicture});

#include <map>

#include "engine/io/Assets.h"
#include "engine/io/Http.h"
#include "framework/Singleton.h"

class FacebookPicMgr : public Manager<FacebookPicMgr> {
 public:
  using OnPicture = Callback<void(const std::string& userId, std::shared_ptr<Texture> picture)>;

  // Calls back with none for an id that can't be one. Else it calls with the copy on the device, if there is one, and
  // again with the fresh picture, if that comes. One that has come in this run is not asked for again.
  void GetFacebookPic(const std::string& userId, OnPicture callback);

 private:
  void GetPicture(const std::string& userId, OnPicture callback);
  void OnReply(const HttpRequest& request, const std::string& userId, const OnPicture& callback);

  std::map<std::string, std::shared_ptr<Texture>> pictures_;
};
