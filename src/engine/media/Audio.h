#pragma once
// AudioSource plays a clip. Its time is that of the frames, with a sound device or without one: a clip ends when its
// length is over.

#include <memory>
#include <vector>

#include "engine/animation/Animators.h"
#include "engine/io/Assets.h"
#include "engine/scene/Component.h"

namespace engine {

class AudioSource : public Component, private Animated {
 public:
  std::shared_ptr<AudioClip> clip;
  bool loop = false;
  FIELDS(AudioSource, clip, loop)

  void Play(double from = 0);  // seconds into the clip
  void Stop();
  void Pause();
  void Resume();
  bool Playing() const { return playing_ && !paused_; }
  double Position() const { return position_; }  // seconds into the clip
  float Volume() const { return volume_; }
  void SetVolume(float volume);
  float Pitch() const { return pitch_; }
  void SetPitch(float pitch);
  // 0 plays everywhere alike; 1 lets it fade with its distance from the main camera, from `near` to `far` world units.
  void SetSpace(float blend, float near, float far);

 protected:
  void OnDisable() override { Stop(); }

 private:
  friend class SoundDevice;
  struct Voice;  // on the sound device
  bool Animate(double delta, double unscaledDelta) override;
  float Loudness() const;
  void Adjust();

  std::shared_ptr<Voice> voice_;
  std::shared_ptr<AudioClip> played_;
  bool playing_ = false, paused_ = false;
  double position_ = 0;
  float volume_ = 1, pitch_ = 1, blend_ = 0, near_ = 1, far_ = 500;
};

class SoundDevice {
 public:
  static void Open();  // without one the game is silent, which is said once
  // Instead, one that nobody hears: it mixes only when asked, left and right by turns, and lets what is too loud be so.
  static void OpenForRecording(int rate);
  static std::vector<float> Record(int frames);
  static void Close();
  static void SetPaused(bool paused);
};

}  // namespace engine
