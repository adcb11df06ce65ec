/*
 * Resolves the ids in an AvatarViewState to table rows, and those rows to sprites; an id that the
 * tables lack gives null at each step. The player's own state comes from the saved avatar record,
 * which also holds the collected avatars.
 */
#include "economy/HeadIconUtils.h"

#include "app/PlayerUtils.h"
#include "config/tables/GlobalConfigManager.h"
#include "engine/core/Random.h"
#include "framework/events/EventDispatcher.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {

StorageAvatar& MyRecord() { return StorageManager::Instance().GetStorage<StorageHome>().avatarData; }

// Gives the Id of a random row, not its index, and 0 for an empty table.
template <class Row> int RandomId(const Table<Row>& table) {
  return table.empty() ? 0 : table[static_cast<std::size_t>(Random::Range(0, static_cast<int>(table.size())))].Id;
}

}  // namespace

namespace HeadIconUtils {

// The last value sets IsMe, so the record given here has to be the player's own.
AvatarViewState GetViewState(const StorageAvatar& record) {
  return {record.avatarIconId, record.avatarIconFrameId, record.userName, true};
}

AvatarViewState GetMyViewState() { return GetViewState(MyRecord()); }

const Global::Avatar* GetUserAvatar(const AvatarViewState& state) {
  return GlobalConfigManager::Instance().AvatarList.Find(state.HeadIconId);
}

const Global::AvatarFrame* GetUserAvatarFrame(const AvatarViewState& state) {
  const auto& frames = GlobalConfigManager::Instance().AvatarFrameList;
  const auto* avatar = GetUserAvatar(state);
  const auto* own = avatar ? frames.Find(avatar->DefaultHeadIconFrameId) : nullptr;
  const auto* chosen = frames.Find(state.HeadIconFrameId);
  // On equal types the avatar's own frame wins: with types 2 and 2 it stays, with a chosen 3 the
  // chosen one shows. Without an own frame the chosen one is taken whatever its type.
  return chosen && (!own || chosen->HeadIconFrameType > own->HeadIconFrameType) ? chosen : own;
}

std::shared_ptr<Sprite> GetHeadIcon(const AvatarViewState& state) {
  return GetUserAvatar(state) ? XUtility::GetHeadIcon(state.HeadIconId) : nullptr;
}

std::shared_ptr<Sprite> GetHeadIconFrame(const AvatarViewState& state) {
  const auto* frame = GetUserAvatarFrame(state);
  // Uses the Id of the frame that won, which may differ from HeadIconFrameId in the state.
  return frame ? XUtility::GetHeadFrameIcon(frame->Id) : nullptr;
}

void GetAvatar(int avatarId) {
  auto& record = MyRecord();
  // A repeated avatar ends here, so it isn't marked as unviewed again and no event is sent. For a
  // new one both lists are filled before the event, so listeners find it there.
  if (record.collectedAvatarList.Contains(avatarId)) return;
  record.collectedAvatarList.Add(avatarId);
  record.unViewedAvatarList.Add(avatarId);
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::GET_NEW_HEAD, {avatarId});
}

int GetRandomHead() { return RandomId(GlobalConfigManager::Instance().AvatarList); }

int GetRandomHeadFrame() { return RandomId(GlobalConfigManager::Instance().AvatarFrameList); }

}  // namespace HeadIconUtils
