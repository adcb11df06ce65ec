#pragma once
// The player's public profile.
#include "sdk/save/Stored.h"

struct StorageAvatar {
  Stored<int> avatarIconId;              // head icon id chosen by the player
  Stored<std::string> userName;          // player name
  Stored<int> avatarIconFrameId;         // head icon frame id
  StorageList<int> collectedAvatarList;  // ids of collectable head icons the player owns
  StorageList<int> unViewedAvatarList;   // ids of collected head icons not yet viewed
  FIELDS(StorageAvatar, avatarIconId, userName, avatarIconFrameId, collectedAvatarList, unViewedAvatarList)
};
