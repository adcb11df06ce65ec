#include "app/GamePauseManager.h"

#include "app/audio/AudioManager.h"

void GamePauseManager::OnApplicationPause(bool paused) {
  Log::Note("OnApplicationPause, pause = {0}", paused);
  if (paused) {
    pauseTime_ = Clock::RealTime();
    AudioManager::Instance().PauseAllMusic();
    return;
  }
  Log::Note("pause time : {0},  pause reason = {1}", Clock::RealTime() - pauseTime_, std::exchange(pauseReason_, 0));
  AudioManager::Instance().ResumeAllMusic();
  std::exchange(pauseCallback_, {})();
}
