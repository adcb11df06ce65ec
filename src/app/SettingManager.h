#pragma once
// SettingManager keeps the player's switches for music, sound and vibration on the device, apart from the save.
//   SettingManager::Instance().SetMusicClose(true);
// ShakeManager gives the game's haptic pulses, unless vibration is off.

#include "framework/Singleton.h"

class SettingManager : public Manager<SettingManager> {
 public:
  void Init();  // hands the stored switches to the players of music and sound

  bool MusicClose() const;
  void SetMusicClose(bool close);
  bool SoundClose() const;
  void SetSoundClose(bool close);
  bool ShakeClose() const;  // until the player chooses: off on Android and where there is no motor
  void SetShakeClose(bool close);
};

class ShakeManager : public Manager<ShakeManager> {
 public:
  void ShakeLight();      // something arrives
  void ShakeSelection();  // something is touched
  void ShakeMedium();     // a reward
};
