#include "home/NewAvatarPoint.h"

#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

void NewAvatarPoint::Init(std::optional<int> avatarId) {
  avatarId_ = avatarId;
  Refresh();
}

// Collecting an avatar and looking at one are the same event.
void NewAvatarPoint::Awake() {
  EventDispatcher::Instance().AddEventListener(EventEnum::GET_NEW_HEAD, {this, &NewAvatarPoint::Refresh});
}

void NewAvatarPoint::Refresh() {
  auto& unseen = StorageManager::Instance().GetStorage<StorageHome>().avatarData.unViewedAvatarList;
  GetNode()->SetActive(avatarId_ ? unseen.Contains(*avatarId_) : !unseen.empty());
}
