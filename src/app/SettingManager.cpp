/*
 * Each switch is an integer preference in which 1 means closed, and the getters read it afresh on
 * every call. A change of music or sound is stored first and then passed to the audio manager,
 * which otherwise learns the stored values through Init. Vibration has nobody to tell: Shake asks
 * the switch before each pulse.
 */
#include "app/SettingManager.h"

#include "app/audio/AudioPlayer.h"
#include "engine/io/Device.h"
#include "engine/io/Preferences.h"
#include "platform/Haptics.h"

namespace {

constexpr std::string_view kMusicClose = "SettingManager_kMusicClose", kSoundClose = "SettingManager_kSoundClose",
                           kShakeClose = "SettingManager_kShakeClose";

void Store(std::string_view key, bool close) {
  Preferences::SetInt(key, close);
  Preferences::Flush();
}

void Shake(HapticTypes type) {
  if (!SettingManager::Instance().ShakeClose()) HapticsManager::Haptics(type);
}

}  // namespace

void SettingManager::Init() {
  Audio::AudioManager::Instance().SetMusicClose(MusicClose());
  Audio::AudioManager::Instance().SetSoundClose(SoundClose());
}

bool SettingManager::MusicClose() const { return Preferences::GetInt(kMusicClose) > 0; }
void SettingManager::SetMusicClose(bool close) {
  Store(kMusicClose, close);
  Audio::AudioManager::Instance().SetMusicClose(close);
}

bool SettingManager::SoundClose() const { return Preferences::GetInt(kSoundClose) > 0; }
void SettingManager::SetSoundClose(bool close) {
  Store(kSoundClose, close);
  Audio::AudioManager::Instance().SetSoundClose(close);
}

bool SettingManager::ShakeClose() const {
  // This is the default for a player who hasn't chosen: true turns into 1, and 1 > 0 means closed.
  // Once SetShakeClose has stored 0 or 1, the device no longer matters.
  const bool android = Device::Get().operatingSystem.starts_with("Android");
  return Preferences::GetInt(kShakeClose, android || !HapticsManager::IsHapticsSupported()) > 0;
}
void SettingManager::SetShakeClose(bool close) { Store(kShakeClose, close); }

void ShakeManager::ShakeLight() { Shake(HapticTypes::Light); }
void ShakeManager::ShakeSelection() { Shake(HapticTypes::Selection); }
void ShakeManager::ShakeMedium() { Shake(HapticTypes::Medium); }
