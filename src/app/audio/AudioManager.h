#pragma once
// AudioManager plays the game's music and sounds by their names, or by their ids in the sound table.
//   AudioManager::Instance().PlaySound("sfx_button_m");
//   float seconds = AudioManager::Instance().PlaySound(soundId).length;
// A name may carry its own folder: "Story/sfx_door". What can't be played gives -1 and leaves the rest as it is.

#include "engine/io/Assets.h"
#include "framework/Singleton.h"

struct PlayedAudio {
  int id = -1;        // stops it
  float length = -1;  // in seconds
};

class AudioManager : public Manager<AudioManager> {
 public:
  enum AudioType { MUSIC, SOUND, PATH };

  // Fades over from the music before, and goes on when the scene changes. A loop resumes where it was last heard.
  PlayedAudio PlayMusic(int soundId, bool loop);
  PlayedAudio PlayMusic(std::string_view musicName, bool loop);
  PlayedAudio PlayMusic(std::shared_ptr<AudioClip> clip, bool loop);

  PlayedAudio PlaySound(int soundId, bool loop = false);
  PlayedAudio PlaySound(std::string_view soundName, bool loop = false, float volume = 1, float pitch = 1);
  PlayedAudio PlaySoundByPath(std::string_view path, bool loop = false, float volume = 1, float pitch = 1);
  PlayedAudio PlaySound(std::shared_ptr<AudioClip> clip, bool loop = false, float volume = 1, float pitch = 1);

  void StopSoundById(int id);
  void StopAllMusic();
  void StopAllSound();
  void PauseAllMusic();
  void PauseAllSounds();
  void ResumeAllMusic();  // both stay silent while they are switched off
  void ResumeAllSounds();

  static std::string GetAudioPath(AudioType type, std::string_view name);
  static std::shared_ptr<AudioClip> LoadAudio(AudioType type, std::string_view name);
};
extern template class Manager<AudioManager>;

// Plays the pieces of the garden one after the other, with a pause between them.
class AudioMusicLogic : public Manager<AudioMusicLogic> {
 public:
  void PlayMusic(bool isRest);  // from the first piece again, or where it was
  void StopMusic();

 private:
  Task<> Rotate();
  std::size_t playIndex_ = 0;
};
