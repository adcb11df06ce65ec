#pragma once
// NewAvatarPoint is the red point that leads to an avatar which the player has collected and not looked at yet.

#include "framework/events/EventDispatcher.h"

class NewAvatarPoint : public Component {
 public:
  void Init(std::optional<int> avatarId = {});  // of one avatar, or of any

 private:
  void Awake() override;
  void Refresh();

  std::optional<int> avatarId_;
};
