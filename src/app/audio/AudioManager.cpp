/*
 * Turns sound ids, names and paths into clips and hands them to Audio::AudioManager, which does
 * the playing. An id becomes a name, the name a path and the path a clip; a missing clip ends the
 * chain with an empty PlayedAudio. AudioMusicLogic sits on top and plays a fixed row of pieces
 * from a task.
 */
#include "app/audio/AudioManager.h"

#include "app/audio/AudioPlayer.h"
#include "config/tables/GlobalConfigManager.h"
#include "framework/text/StringUtils.h"

namespace {

auto& Player() { return Audio::AudioManager::Instance(); }

std::string NameOf(int soundId) { return GlobalConfigManager::Instance().GetSoundName(soundId); }

}  // namespace

std::string AudioManager::GetAudioPath(AudioType type, std::string_view name) {
  if (type == PATH) return std::string(name);
  // Two parts at most are used: "Story/sfx_door" becomes "Audios/Story/sfx_door", while a bare
  // "pop" goes under Audios/Sounds or, as music, Audios/BGM.
  const auto parts = StringUtils::Split(name, '/');
  if (parts.size() > 1) return Format("Audios/{0}/{1}", {parts[0], parts[1]});
  return Format("Audios/{0}/{1}", {type == MUSIC ? "BGM" : "Sounds", name});
}

std::shared_ptr<AudioClip> AudioManager::LoadAudio(AudioType type, std::string_view name) {
  return name.empty() ? nullptr : LoadAsset<AudioClip>(GetAudioPath(type, name));
}

PlayedAudio AudioManager::PlayMusic(int soundId, bool loop) { return PlayMusic(NameOf(soundId), loop); }
PlayedAudio AudioManager::PlayMusic(std::string_view musicName, bool loop) {
  return PlayMusic(LoadAudio(MUSIC, musicName), loop);
}
PlayedAudio AudioManager::PlayMusic(std::shared_ptr<AudioClip> clip, bool loop) {
  if (!clip) return {};
  // Only a loop resumes; a piece played once begins at 0. The clip's length is given even when the
  // music has to wait for its switch.
  return {Player().PlayMusic(clip, {.loop = loop, .persist = true, .resume = loop}),
          static_cast<float>(clip->Length())};
}

PlayedAudio AudioManager::PlaySound(int soundId, bool loop) { return PlaySound(NameOf(soundId), loop); }
PlayedAudio AudioManager::PlaySound(std::string_view soundName, bool loop, float volume, float pitch) {
  return PlaySound(LoadAudio(SOUND, soundName), loop, volume, pitch);
}
PlayedAudio AudioManager::PlaySoundByPath(std::string_view path, bool loop, float volume, float pitch) {
  return PlaySound(LoadAudio(PATH, path), loop, volume, pitch);
}
PlayedAudio AudioManager::PlaySound(std::shared_ptr<AudioClip> clip, bool loop, float volume, float pitch) {
  if (!clip) return {};
  const int id = Player().PlaySound(clip, {.volume = volume, .loop = loop, .pitch = pitch});
  return {id, id > 0 ? static_cast<float>(clip->Length()) : -1};
}

void AudioManager::StopSoundById(int id) { Player().StopSoundById(id); }
void AudioManager::StopAllMusic() { Player().StopAllMusic(); }
void AudioManager::StopAllSound() { Player().StopAllSounds(); }
void AudioManager::PauseAllMusic() { Player().PauseAllMusic(); }
void AudioManager::PauseAllSounds() { Player().PauseAllSounds(); }
void AudioManager::ResumeAllMusic() { Player().ResumeAllMusic(); }
void AudioManager::ResumeAllSounds() {
  // The player checks the switch itself when music resumes, but not for sounds, so that is done
  // here.
  if (!Player().SoundClose()) Player().ResumeAllSounds();
}

// --- The garden's music ---

void AudioMusicLogic::PlayMusic(bool isRest) {
  StopTasks();
  if (isRest) playIndex_ = 0;
  Run(Rotate());
}

void AudioMusicLogic::StopMusic() {
  // With the music alone stopped, the task would still start the next piece. playIndex_ stays, so
  // PlayMusic(false) begins the interrupted piece again from its start.
  StopTasks();
  AudioManager::Instance().StopAllMusic();
}

Task<> AudioMusicLogic::Rotate() {
  static constexpr int kMusicIds[] = {22, 23, 24, 25, 26};
  static constexpr int kPause = 4;  // seconds
  while (true) {
    const float length = AudioManager::Instance().PlayMusic(kMusicIds[playIndex_], false).length;
    // A length of 60.95 gives 4 + 61 = 65 seconds. A piece that can't be played has length -1,
    // which truncates to 0 here: the loop still waits 4 seconds before it tries the next.
    co_await Seconds(kPause + static_cast<int>(length + 0.1f));
    playIndex_ = (playIndex_ + 1) % std::size(kMusicIds);
  }
}

template class Manager<AudioManager>;
