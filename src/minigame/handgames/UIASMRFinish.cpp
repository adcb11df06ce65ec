/*
 * Runs the curtain as one task: shut, wait, open, close the window; opening first closes a curtain
 * that still stands.
 */
#include "minigame/handgames/UIASMRFinish.h"

#include "framework/helpers/CommonUtils.h"
#include "minigame/handgames/HandGames.h"
#include "ui/UIManager.h"

UIASMRFinish* UIASMRFinish::Open() {
  Close();
  return UIManager::Instance().OpenWindow<UIASMRFinish>(UINameConst::UIASMRFinish);
}

void UIASMRFinish::Close() { UIManager::Instance().CloseWindow(UINameConst::UIASMRFinish, true); }

Task<> UIASMRFinish::ShutAndOpen() {
  HandGames::PlayCommonSound(HandGames::kSweepSound);
  co_await CommonUtils::PlayAnimationAsync(animator, "01");
  // Whoever changes the scene behind the curtain has this half second for it.
  co_await Seconds(kSecondsShut);
  co_await CommonUtils::PlayAnimationAsync(animator, "02");
  Close();
}
