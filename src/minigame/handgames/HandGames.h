#pragma once
// The hand games: short levels in which the player rubs, drags and taps. This is all that a chapter needs of them.
//   if (co_await HandGames::Play(node.ASMRLevelId)) FinishNode(node.Id);

#include "decoration/map/AssetCheckManager.h"
#include "engine/core/Task.h"

// On the EventBus. Between the two a level has the screen, and whatever else stands in the world must hide.
struct EventEnterMiniGameLevel {};
struct EventExitMiniGameLevel {};

namespace HandGames {

struct Options {
  bool mayQuit = true;  // without it the level has no close button; it can still be skipped
};

// Shuts a curtain, plays the level behind it with its own camera and music, and tells whether it was won or skipped.
// Afterwards the camera of before is on again and the music of home plays, unless music rests. A level without a row
// counts as won. The level ends with this task, so stop the task to end it.
Task<bool> Play(int levelId, Options options = {});
bool IsPlaying();  // from the shutting of the curtain on
void AskToQuit();  // as the level's close button does, if it has one now

// The bundles of a level, for AssetCheckManager. None for a level without a row.
std::vector<AssetGroup> GetDownloadAssetGroups(int levelId);

// Sounds that all levels share.
inline constexpr std::string_view kTapSound = "yx_common_tap";
inline constexpr std::string_view kSweepSound = "yx_common_sweep";
inline constexpr std::string_view kBlingSound = "yx_common_bling";
void PlayCommonSound(std::string_view name);

}  // namespace HandGames

void RegisterHandGames();
