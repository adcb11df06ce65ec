#pragma once
// The common helpers that look at the player's save or at tables.

#include "engine/io/Assets.h"

namespace CommonUtils {

// The price step of what the player has bought so far: 0, 5, 10 or 20.
int GetPaymentCap();

}  // namespace CommonUtils

namespace XUtility {

// Until a step of the tutorial with that place to begin has ended.
Task<> WaitGuideFinish(int guideTriggerPosition);

std::shared_ptr<Sprite> GetHeadIcon(int iconId);  // none for an unknown id; below 0 counts as 0
std::shared_ptr<Sprite> GetHeadFrameIcon(int iconId);

}  // namespace XUtility
