/*
 * Rests the music while the game is in the background, and on its return clears the reasons and
 * runs the callbacks.
 */
#include "app/GamePauseManager.h"

void GamePauseManager::OnApplicationPause(bool paused) {
  Log::Note("OnApplicationPause, pause = {0}", paused);
  if (paused) {
    pauseTime_ = Clock::RealTime();
    musicRest_.emplace();
    return;
  }
  Log::Note("pause time : {0},  pause reason = {1}", Clock::RealTime() - pauseTime_, pauseReason_);
  pauseReason_ = 0;
  musicRest_.reset();
  // The list is emptied before it runs, so a callback that adds another leaves it for the next
  // return.
  std::exchange(pauseCallback_, {})();
}
