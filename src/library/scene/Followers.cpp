/*
 * Dresses a skeleton in one skin combined from the listed ones it has, and logs a warning for each
 * of the others.
 */
#include "library/scene/Followers.h"

void SpineSkinSwitcher::OnEnable() {
  if (!skeletonGraphic || skinsToCombine.empty()) return;
  std::vector<std::string> known;
  for (auto& skin : skinsToCombine) {
    if (skeletonGraphic->HasSkin(skin))
      known.push_back(skin);
    else
      Log::Warning("Skin '{0}' not found!", skin);
  }
  // Still runs with an empty list when none of the names is known.
  skeletonGraphic->SetSkin("combined", known);
  skeletonGraphic->ResetSlots();
  skeletonGraphic->Advance(0);
}
