#pragma once
// Audio::AudioManager plays clips: one piece of music at a time, fading into the next, and any number of sounds.
//   int id = Audio::AudioManager::Instance().PlayMusic(clip, {.loop = true, .persist = true});
// Music and sounds have a switch and a volume each. Music that starts while it is switched off waits, silent, for the
// switch. The game itself plays by name, through its own AudioManager.

#include "engine/media/Audio.h"
#include "framework/Singleton.h"

namespace Audio {

struct MusicOptions {
  float volume = 1;
  bool loop = false;
  bool persist = false;  // goes on when the scene changes
  bool resume = false;   // begins where this piece was last heard
  float fadeInSeconds = 1, fadeOutSeconds = 1;
  float currentMusicFadeOutSeconds = -1;  // of the music that it follows; -1 leaves that its own
  Node* source = nullptr;                 // where it sounds from; none is everywhere
};
struct SoundOptions {
  float volume = 1;
  bool loop = false;
  float pitch = 1;
  Node* source = nullptr;
};

// One clip being played.
class Audio {
 public:
  enum AudioType { Music, Sound };

  Audio(int id, AudioType type, std::shared_ptr<AudioClip> clip, const MusicOptions& options, double from = 0);
  ~Audio();

  const int audioID;
  const AudioType audioType;
  const std::shared_ptr<AudioClip> clip;
  const bool persist;

  void Play() { Play(firstVolume_); }
  void Play(float volume);  // from the start, fading from how loud it is now
  void SetVolume(float volume, float fadeSeconds) { SetVolume(volume, fadeSeconds, volume_); }
  void SetVolume(float volume, float fadeSeconds, float startVolume);
  // World units between which a clip with a source of its own fades away.
  void Set3DDistances(float nearest, float farthest);
  void Set3DMinDistance(float nearest) { Set3DDistances(nearest, farthest_); }
  void Set3DMaxDistance(float farthest) { Set3DDistances(nearest_, farthest); }
  void SetPitch(float pitch) { source_->SetPitch(pitch); }
  void Stop(float fadeOutSeconds = -1);  // -1 is its own
  void Pause();
  void Resume();

  float Volume() const { return volume_; }
  double Position() const { return source_ ? source_->Position() : 0; }  // seconds into the clip
  bool Playing() const { return playing_; }
  bool Paused() const { return paused_; }

 private:
  friend class AudioManager;
  bool IsJustStarted(const AudioClip* sound, float pitch) const;
  void Update(float loudness);  // moves the fade on and notices the end

  Ref<AudioSource> source_;
  float volume_ = 0, fadeFrom_ = 0, fadeTo_ = 0, fadeSeconds_ = 0, fadeTime_ = 0;
  const float firstVolume_, fadeInSeconds_;
  float fadeOutSeconds_;
  const bool isPositional_;
  float nearest_ = 1, farthest_ = 500;
  const std::int64_t startFrame_ = Clock::Frame();
  bool playing_ = true, paused_ = false, stopping_ = false, activated_ = false;
  const bool beganAway_ = !Engine::Focused();
};

class AudioManager : public Manager<AudioManager> {
 public:
  float globalVolume = 1, globalMusicVolume = 1, globalSoundsVolume = 1;
  bool ignoreDuplicateMusic = false, ignoreDuplicateSounds = false;  // a clip that plays already isn't started again

  bool MusicClose() const { return musicClose_; }
  void SetMusicClose(bool close);
  bool SoundClose() const { return soundClose_; }
  void SetSoundClose(bool close);

  // The id of the audio; -1 for a sound while sounds are off. A missing clip is logged and ends at once.
  // A sound that several ask for in one frame plays once, or it would be so many times as loud.
  int PlayMusic(std::shared_ptr<AudioClip> clip, const MusicOptions& options = {});
  int PlaySound(std::shared_ptr<AudioClip> clip, const SoundOptions& options = {});

  void StopAll(float musicFadeOutSeconds = -1);
  void PauseAll();
  void ResumeAll();
  void StopAllMusic(float fadeOutSeconds = -1);
  void StopAllSounds();
  void StopSoundById(int id);
  void PauseAllMusic();
  void PauseAllSounds();
  void ResumeAllMusic();  // stays silent while music is off, or somebody holds a MusicRest
  void ResumeAllSounds();

  Audio* GetAudio(int id) const;                 // none when it has ended
  Audio* GetAudio(const AudioClip& clip) const;  // the first that plays it; music comes before sounds
  bool AnyMusicPlaying() const;
  int GetNativeAudioId() { return nativeAudioId_--; }  // for a sound of the phone's own player; no audio has it

 protected:
  void Awake() override;
  void Update() override;

 private:
  friend class MusicRest;
  template <class... A> void Each(Audio::AudioType type, void (Audio::*action)(A...), A... args);
  Audio* Find(Audio::AudioType type, const AudioClip* clip) const;
  void SceneChanged();

  std::vector<std::unique_ptr<Audio>> audios_;  // by rising id
  std::map<std::string, double> lastHeard_;     // the position of each piece of music, by its name
  int audioCounter_ = 0, nativeAudioId_ = -100;
  bool musicClose_ = false, soundClose_ = false;
  int rests_ = 0;  // MusicRests that are held
};

// Music rests while anybody holds a MusicRest. Keep it in whatever needs the silence.
class MusicRest {
 public:
  MusicRest();
  MusicRest(const MusicRest&) = delete;
  ~MusicRest();

 private:
  const Ref<AudioManager> player_ = &AudioManager::Instance();
};

}  // namespace Audio
