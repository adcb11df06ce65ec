#pragma once
// OnlineImgManager loads pictures by their addresses. Each is downloaded once in a run, and read from the disk after
// that.
//   OnlineImgManager::Instance().LoadSprite(url, {this, &Poster::Show});

#include <set>

#include "engine/io/Assets.h"
#include "framework/Singleton.h"

class OnlineImgManager : public Manager<OnlineImgManager> {
 public:
  // Both tell none when there is no picture to be had.
  void LoadImage(const std::string& url, Callback<void(std::shared_ptr<Texture>)> callback,
                 bool forceUpdateCache = false);
  void LoadSprite(const std::string& url, Callback<void(std::shared_ptr<Sprite>)> callback,
                  bool forceUpdateCache = false);

  static std::shared_ptr<Texture> ReadPicture(const std::string& file);  // a PNG or JPEG; none for anything else
  static std::shared_ptr<Sprite> CreateSprite(std::shared_ptr<Texture> texture);  // none of none

 private:
  std::set<std::string> saved_;  // addresses
};
