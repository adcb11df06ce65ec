#pragma once
// GamePauseManager remembers why the game is about to go to the background, and what to do when it comes back.
//   GamePauseManager::Instance().RegisterPauseReason(GamePauseManager::Share);
//   GamePauseManager::Instance().AddCallback({this, &SharePopup::ThankPlayer});

#include "app/audio/AudioPlayer.h"
#include "framework/SubSystem.h"

class GamePauseManager : public GlobalSystem<GamePauseManager>, public IOnApplicationPause {
 public:
  enum PauseReasonMask { BindFacebook = 1, LikeUs = 2, RateUs = 4, Pay = 8, Share = 16, ShowOfferWall = 32 };

  void RegisterPauseReason(PauseReasonMask reason) { pauseReason_ |= reason; }
  void AddCallback(Callback<void()> callback) { pauseCallback_ += std::move(callback); }  // once, at the next return
  void OnApplicationPause(bool paused) override;

 private:
  int pauseReason_ = 0;
  Event<> pauseCallback_;
  double pauseTime_ = 0;  // real time
  std::optional<Audio::MusicRest> musicRest_;
};
