/*
 * Plays a full-screen film and tears it down again. TryStartCG builds the view from a template,
 * keeps the two callbacks and ties the skip button, the end of the clip and a player error to
 * StopVideo, so each of these ways out destroys the view and reports the end. Play starts the
 * clip, and Show then brings in picture, sound and subtitles.
 */
#include "story/CGVideoManager.h"

#include "app/SettingManager.h"
#include "app/localisation/LocalizationManager.h"
#include "engine/animation/Tween.h"
#include "engine/media/Audio.h"
#include "story/CGSubtitles.h"
#include "ui/UIRoot.h"

namespace {
constexpr double kFadeIn = 0.03, kLongestShown = 25, kFadeOut = 2;  // seconds
}

void UICGVideo::Play(bool canSkip) {
  player->SetAlpha(0);
  player->Play();
  if (player && player->Playing()) Run(Show(canSkip));
}

Task<> UICGVideo::Show(bool canSkip) {
  while (player->Frame() < 1) co_await NextFrame();
  sfx->SetActive(true);
  if (auto music = sfx->Get<AudioSource>(); music && !SettingManager::Instance().MusicClose()) music->Play();
  skip->GetNode()->SetActive(canSkip);
  const auto subtitles = "CG/CGSubtitle_" + LocalizationManager::Instance().GetCurrentLocale();
  if (const auto file = HasAsset<TextAsset>(subtitles) ? LoadAsset<TextAsset>(subtitles) : nullptr)
    Run(ShowSubtitles(CGSubtitleParser(file->text), text1, text2));

  const Callback<void(float)> setAlpha{player.get(), &VideoPlayer::SetAlpha};
  TweenFloat(this, 0, 1, kFadeIn, setAlpha).IgnoreTimeScale();
  // The picture begins to fade at 25 s and is gone about 2 s later; the view itself stays until
  // StopVideo.
  co_await Seconds(kLongestShown);
  TweenFloat(this, 1, 0, kFadeOut, setAlpha).IgnoreTimeScale();
}

void CGVideoManager::TryStartCG(Callback<void()> onStart, Callback<void()> onEnd, std::string_view view, bool canSkip) {
  // Ends a film that is still running, so its onEnd runs before the new callbacks are stored.
  StopVideo();
  const auto prefab = LoadAsset<NodeTemplate>(view);
  if (!prefab) return onEnd();
  onStart_ = std::move(onStart);
  onEnd_ = std::move(onEnd);
  view_ = prefab->Create(UIRoot::Instance().Root())->GetOrAdd<UICGVideo>();
  if (!view_->player) return StopVideo();

  const Callback<void()> stop{this, &CGVideoManager::StopVideo};
  view_->skip->onClick += stop;
  view_->player->onStarted += {this, &CGVideoManager::OnStarted};
  view_->player->onEnd += stop;
  view_->player->onError += stop;
  view_->Play(canSkip);
}

void CGVideoManager::DebugPlayCG() { TryStartCG({}, {}); }

void CGVideoManager::StopVideo() {
  if (view_) view_->GetNode()->Destroy();
  // Emptied before the call: an onEnd that starts the next film can store a new callback without
  // losing it here.
  const auto onEnd = std::exchange(onEnd_, {});
  onEnd();
}

// The player says so again whenever playback goes on.
void CGVideoManager::OnStarted() {
  const auto onStart = std::exchange(onStart_, {});
  onStart();
}
