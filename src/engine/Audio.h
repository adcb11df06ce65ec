#pragma once
// AudioSource plays a clip. Without a sound device time passes all the same: a clip ends when its length is over.

#include <memory>

#include "engine/Assets.h"
#include "engine/Component.h"

namespace engine {

class AudioSource : public Component {
 public:
  std::shared_ptr<AudioClip> clip;
  bool loop = false;
  FIELDS(AudioSource, clip, loop)

  void Play();
  void Stop();
  void Pause();
  void Resume();
  bool Playing() const;
  double Position() const;  // seconds into the clip
  float Volume() const;
  void SetVolume(float volume);
  float Pitch() const;
  void SetPitch(float pitch);
  // 0 plays everywhere alike; 1 lets it fade with its distance, from `near` to `far`.
  void SetSpace(float blend, float near, float far);

 protected:
  void OnDisable() override;

 private:
  struct Voice;
  std::shared_ptr<Voice> voice_;
};

class AudioDevice {
 public:
  // Opens the device; without one the game is silent, which is said once.
  static void Open();
  static void Close();
  static void SetPaused(bool paused);
};

}  // namespace engine
