#pragma once
// HeadIconUtils finds the picture and the frame in which a player, or a robot of a leaderboard, shows.
//   head->SetSprite(HeadIconUtils::GetMyHead());
// What the tables lack is none.

#include "config/tables/NumberTables.h"
#include "engine/io/Assets.h"

struct StorageAvatar;

struct AvatarViewState {
  int HeadIconId = 0, HeadIconFrameId = 0;
  std::string UserName;
  bool IsMe = false;
  bool operator==(const AvatarViewState&) const = default;
};

namespace HeadIconUtils {

AvatarViewState GetViewState(const StorageAvatar& record);
AvatarViewState GetMyViewState();

const Global::Avatar* GetUserAvatar(const AvatarViewState& state);
// The avatar's own frame, unless the chosen one ranks above it.
const Global::AvatarFrame* GetUserAvatarFrame(const AvatarViewState& state);
std::shared_ptr<Sprite> GetHeadIcon(const AvatarViewState& state);
std::shared_ptr<Sprite> GetHeadIconFrame(const AvatarViewState& state);
inline std::shared_ptr<Sprite> GetMyHead() { return GetHeadIcon(GetMyViewState()); }
inline std::shared_ptr<Sprite> GetMyHeadFrame() { return GetHeadIconFrame(GetMyViewState()); }

void GetAvatar(int avatarId);  // collects it, once
int GetRandomHead();
int GetRandomHeadFrame();

}  // namespace HeadIconUtils
