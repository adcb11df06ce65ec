#pragma once
// NewEventModel fetches the server's announcements during loading, and keeps the first that is meant for this player.
// Its window shows on arriving home, once the picture has come.

#include "engine/io/Assets.h"
#include "framework/Singleton.h"
#include "protocol/Protocol.h"

class NewEventModel : public Manager<NewEventModel> {
 public:
  void GetUpdateInfo();
  Task<> ShowWhenDue();  // ends when the window has closed, or at once

  bool GetOpenState() const;  // the announcement is for this player, and its cool-down is over
  std::string GetCustomizeMsg() const;
  // Whether an announcement's condition, a JSON object, holds for the player. A faulty one does.
  static bool Fits(std::string_view playerCondition);

 private:
  struct Announcement {
    std::uint64_t cdSeconds = 0;
    std::string playerCondition, imgUrl, text;
    std::map<std::string, std::string> translations;
  };
  void OnList(const Protocol::SListAnnouncements& reply);
  void LoadImage();

  std::optional<Announcement> data_;
  std::shared_ptr<Sprite> picture_;
  std::int64_t lastPopWindowTime_ = 0;  // when its window closed, by the device's clock
  bool isLoadingImage_ = false;
};
