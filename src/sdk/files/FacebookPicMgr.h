#pragma once
// FacebookPicMgr fetches the pictures of players' friends.
//   FacebookPicMgr::Instance().GetFacebookPic(friend.id, {this, &FriendCell::ShowPicture});

#include <map>

#include "engine/io/Assets.h"
#include "framework/Singleton.h"

class FacebookPicMgr : public Manager<FacebookPicMgr> {
 public:
  using OnPicture = Callback<void(const std::string& userId, std::shared_ptr<Texture> picture)>;
  std::string host;  // of the network's picture service, such as "https://pictures.example"

  // Calls back with none for an id that can't be one, and not at all when there is no picture to be had.
  void GetFacebookPic(const std::string& userId, OnPicture callback);

 private:
  std::map<std::string, std::shared_ptr<Texture>> pictures_;
};
