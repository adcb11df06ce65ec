/*
 * Plays clips through AudioSources, one for each Audio, and keeps the running ones in audios_.
 * Stop and SetVolume only set flags and a fade's target; the Update of each frame moves the fades,
 * finishes the stops and then drops every Audio that is neither playing nor paused. A pointer from
 * GetAudio is good only until then. Music is held back by two things, the switch and the count of
 * MusicRests, and resumes when neither is left.
 */
#include "app/audio/AudioPlayer.h"

#include "sdk/device/WrenlyNativeBridge.h"

namespace Audio {

// --- One clip ---

Audio::Audio(int id, AudioType type, std::shared_ptr<AudioClip> played, const MusicOptions& options, double from)
    : audioID(id),
      audioType(type),
      clip(std::move(played)),
      persist(options.persist),
      firstVolume_(options.volume),
      fadeInSeconds_(options.fadeInSeconds),
      fadeOutSeconds_(options.fadeOutSeconds),
      isPositional_(options.source != nullptr) {
  auto* node = options.source ? options.source : AudioManager::Instance().GetNode();
  source_ = node->Add<AudioSource>();
  source_->clip = clip;
  source_->loop = options.loop;
  // Silent until the first Update, which begins the fade or, when that takes 0 seconds, jumps to
  // the full volume.
  source_->SetVolume(0);
  Set3DDistances(nearest_, farthest_);
  source_->Play(from);
  SetVolume(options.volume, options.fadeInSeconds);
}

Audio::~Audio() {
  if (source_) source_->Destroy();
}

void Audio::Play(float volume) {
  if (!source_) return;
  source_->Play();
  playing_ = true;
  // Clearing stopping_ calls off a Stop that is still fading out.
  paused_ = stopping_ = false;
  SetVolume(volume, volume < volume_ ? fadeOutSeconds_ : fadeInSeconds_);
}

void Audio::Set3DDistances(float nearest, float farthest) {
  nearest_ = nearest;
  farthest_ = farthest;
  if (source_ && isPositional_) source_->SetSpace(1, nearest, farthest);
}

void Audio::SetVolume(float volume, float fadeSeconds, float startVolume) {
  // Both ends are held within 0 and 1. A fade under way is replaced, and its clock begins again.
  volume_ = fadeFrom_ = std::clamp(startVolume, 0.0f, 1.0f);
  fadeTo_ = std::clamp(volume, 0.0f, 1.0f);
  fadeSeconds_ = fadeSeconds;
  fadeTime_ = 0;
}

void Audio::Stop(float fadeOutSeconds) {
  // A time above 0 replaces the Audio's own from now on; 0 or less keeps it.
  if (fadeOutSeconds > 0) fadeOutSeconds_ = fadeOutSeconds;
  SetVolume(0, fadeOutSeconds_);
  stopping_ = true;
}

void Audio::Pause() {
  if (source_) source_->Pause();
  paused_ = true;
}

void Audio::Resume() {
  if (stopping_) return;  // it fades away unheard
  if (source_) source_->Resume();
  if (source_ && source_->Playing()) playing_ = true;  // Update doesn't ask for it in the background
  paused_ = false;
}

bool Audio::IsJustStarted(const AudioClip* sound, float pitch) const {
  // The volume isn't compared, so the first caller's holds for all. A loop or another pitch makes
  // it a different sound.
  return audioType == Sound && clip.get() == sound && startFrame_ == Clock::Frame() && !stopping_ && source_ &&
         !source_->loop && source_->Pitch() == pitch;
}

void Audio::Update(float loudness) {
  // From now on SceneChanged may drop music that doesn't persist. Before its first Update it is
  // spared.
  activated_ = true;
  if (!source_) {
    playing_ = paused_ = false;
    return;
  }
  if (volume_ != fadeTo_) {
    fadeTime_ += Clock::UnscaledDelta();
    // A fade of 0 seconds takes the first branch, so nothing is divided by 0. One from 0.8 to 0
    // over 1 second stands at 0.4 after half of it. Fades move on while the Audio is paused, too.
    volume_ = fadeTime_ >= fadeSeconds_ ? fadeTo_ : Lerp(fadeFrom_, fadeTo_, fadeTime_ / fadeSeconds_);
  }
  source_->SetVolume(volume_ * loudness);
  if (stopping_ && volume_ == 0) {
    source_->Stop();
    // paused_ goes as well, or music that is stopped while paused would never leave the list.
    stopping_ = playing_ = paused_ = false;
  }
  // In the background a source may be interrupted without having ended. Not so one that has begun there.
  if (Engine::Focused() || beganAway_) playing_ = source_->Playing();
}

// --- All of them ---

void AudioManager::Awake() { Engine::onSceneChanged += {this, &AudioManager::SceneChanged}; }

void AudioManager::SetMusicClose(bool close) {
  musicClose_ = close;
  close ? PauseAllMusic() : ResumeAllMusic();
}

void AudioManager::SetSoundClose(bool close) {
  soundClose_ = WrenlyNativeBridge::soundClose = close;
  // Unlike music, which is only paused, sounds end here and don't come back with the switch.
  if (close) StopAllSounds();
}

int AudioManager::PlayMusic(std::shared_ptr<AudioClip> clip, const MusicOptions& options) {
  if (!clip) Log::Warning("Sound Manager: Audio clip is null, cannot play music");
  if (auto* same = ignoreDuplicateMusic ? Find(Audio::Music, clip.get()) : nullptr) return same->audioID;
  const bool resumes = options.resume && clip;
  // A piece that is on and not fading out just goes on; the new options are ignored.
  for (auto& audio : audios_)
    if (resumes && audio->audioType == Audio::Music && audio->clip == clip && !audio->stopping_) return audio->audioID;
  // This comes before the new Audio joins the list, or it would be stopped with the others.
  StopAllMusic(options.currentMusicFadeOutSeconds);
  // A name not heard yet gives 0. The name is read before the next line moves the clip away.
  const double from = resumes ? lastHeard_[clip->name] : 0;
  auto& music = audios_.emplace_back(new Audio(audioCounter_++, Audio::Music, std::move(clip), options, from));
  if (musicClose_ || rests_ > 0) music->Pause();
  return music->audioID;
}

int AudioManager::PlaySound(std::shared_ptr<AudioClip> clip, const SoundOptions& options) {
  if (!clip) Log::Warning("Sound Manager: Audio clip is null, cannot play music");
  if (soundClose_) return -1;
  if (auto* same = ignoreDuplicateSounds ? Find(Audio::Sound, clip.get()) : nullptr) return same->audioID;
  for (auto& audio : audios_)
    if (!options.loop && audio->IsJustStarted(clip.get(), options.pitch)) return audio->audioID;
  // Without fades a sound is at full volume, or gone after a Stop, by the next Update.
  const MusicOptions plain{.volume = options.volume,
                           .loop = options.loop,
                           .fadeInSeconds = 0,
                           .fadeOutSeconds = 0,
                           .source = options.source};
  auto& sound = audios_.emplace_back(new Audio(audioCounter_++, Audio::Sound, std::move(clip), plain));
  sound->SetPitch(options.pitch);
  return sound->audioID;
}

template <class... A> void AudioManager::Each(Audio::AudioType type, void (Audio::*action)(A...), A... args) {
  for (auto& audio : audios_)
    if (audio->audioType == type) (audio.get()->*action)(args...);
}

void AudioManager::StopAll(float musicFadeOutSeconds) {
  StopAllMusic(musicFadeOutSeconds);
  StopAllSounds();
}

void AudioManager::PauseAll() {
  PauseAllMusic();
  PauseAllSounds();
}

void AudioManager::ResumeAll() {
  ResumeAllMusic();
  ResumeAllSounds();
}

void AudioManager::StopAllMusic(float fadeOutSeconds) { Each(Audio::Music, &Audio::Stop, fadeOutSeconds); }
// It must be -1.0f: A is deduced from Stop and from the argument, and an int would clash with
// Stop's float.
void AudioManager::StopAllSounds() { Each(Audio::Sound, &Audio::Stop, -1.0f); }

void AudioManager::StopSoundById(int id) {
  if (auto* audio = GetAudio(id); audio && audio->audioType == Audio::Sound) audio->Stop();
}

void AudioManager::PauseAllMusic() { Each(Audio::Music, &Audio::Pause); }
void AudioManager::PauseAllSounds() { Each(Audio::Sound, &Audio::Pause); }
void AudioManager::ResumeAllMusic() {
  if (!musicClose_ && rests_ == 0) Each(Audio::Music, &Audio::Resume);
}
void AudioManager::ResumeAllSounds() { Each(Audio::Sound, &Audio::Resume); }

Audio* AudioManager::GetAudio(int id) const {
  auto found = std::ranges::find(audios_, id, [](auto& audio) { return audio->audioID; });
  return found == audios_.end() ? nullptr : found->get();
}

Audio* AudioManager::GetAudio(const AudioClip& clip) const {
  auto* music = Find(Audio::Music, &clip);
  return music ? music : Find(Audio::Sound, &clip);
}

Audio* AudioManager::Find(Audio::AudioType type, const AudioClip* clip) const {
  for (auto& audio : audios_)
    if (audio->audioType == type && audio->clip.get() == clip) return audio.get();
  return nullptr;
}

bool AudioManager::AnyMusicPlaying() const {
  return std::ranges::any_of(audios_, [](auto& audio) { return audio->audioType == Audio::Music && audio->Playing(); });
}

void AudioManager::Update() {
  for (auto& audio : audios_) {
    const bool isMusic = audio->audioType == Audio::Music;
    // Noted before Update, which may stop the source. When a piece is played again while its older
    // Audio fades out, the newer one comes later in the list, so its position wins.
    if (isMusic && audio->clip) lastHeard_[audio->clip->name] = audio->Position();
    audio->Update(globalVolume * (isMusic ? globalMusicVolume : globalSoundsVolume));
  }
  std::erase_if(audios_, [](auto& audio) { return !audio->Playing() && !audio->Paused(); });
}

void AudioManager::SceneChanged() {
  std::erase_if(audios_,
                [](auto& audio) { return audio->audioType == Audio::Sound || (!audio->persist && audio->activated_); });
}

MusicRest::MusicRest() {
  ++player_->rests_;
  player_->PauseAllMusic();
}

MusicRest::~MusicRest() {
  if (!player_) return;
  // Counted down first, since ResumeAllMusic does nothing while a rest is held. Of two rests, the
  // first to go changes nothing.
  --player_->rests_;
  player_->ResumeAllMusic();
}

}  // namespace Audio
