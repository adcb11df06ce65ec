/*
 * Plays a built-in clip in a loop and takes it from the preloaded ones where it can.
 */
#include "library/assets/LoadVideoClip.h"

#include "engine/media/Video.h"

void PreLoadVideoManager::PreLoadVideo(const std::string& videoName) {
  const auto path = "Video/" + videoName;
  // A clip that isn't found leaves no entry, so a later call tries again.
  if (auto clip = LoadVideo(path)) clips_[path] = std::move(clip);
}

std::shared_ptr<TextAsset> PreLoadVideoManager::LoadVideo(const std::string& videoClipPath) const {
  return clips_.contains(videoClipPath) ? clips_.at(videoClipPath) : LoadBuiltIn<TextAsset>(videoClipPath);
}

void LoadVideoClip::PlayVideo() {
  auto& player = *Get<VideoPlayer>();
  player.clip = PreLoadVideoManager::Instance().LoadVideo(videoClipPath);
  if (!player.clip) return;
  const Callback<void()> again{&player, &VideoPlayer::Play};
  // PlayVideo may run repeatedly; without this check each run would add another restart.
  if (!player.onEnd.Has(again)) player.onEnd += again;
  player.Play();
}
