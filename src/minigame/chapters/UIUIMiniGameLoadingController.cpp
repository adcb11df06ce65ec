/*
 * Cover waits until no earlier curtain is open, opens a window of its own and runs ShutAndOpen on
 * it. That task plays the shutting, calls the change, holds for half a second and plays the
 * opening before it closes the window.
 */
#include "minigame/chapters/UIUIMiniGameLoadingController.h"

#include "app/audio/AudioManager.h"
#include "engine/core/Log.h"
#include "engine/scene/Input.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/UIManager.h"

namespace {

constexpr double kShutSeconds = 0.5;

}  // namespace

Task<> UIUIMiniGameLoadingController::Cover(Callback<void()> change) {
  auto& windows = UIManager::Instance();
  while (windows.GetOpenedWindowByPath(UINameConst::UIMiniGameLoading)) co_await NextFrame();
  auto* curtain = windows.OpenWindow<UIUIMiniGameLoadingController>(UINameConst::UIMiniGameLoading);
  if (!curtain) co_return change();
  const auto passing = curtain->Run(curtain->ShutAndOpen(change));  // it opens again, whatever becomes of the caller
  co_await passing;
}

Task<> UIUIMiniGameLoadingController::ShutAndOpen(Callback<void()> change) {
  // Lives as long as this coroutine, so input stays blocked through both animations and the pause
  // between them.
  const InputBlock block;
  AudioManager::Instance().PlaySound("sfx_curtain");
  co_await CommonUtils::PlayAnimationAsync(animator, std::string(UIAnimationConst::Appear));
  Guarded("behind the curtain", change);
  co_await Seconds(kShutSeconds);
  AudioManager::Instance().PlaySound("sfx_ui_inferface_open_close");
  co_await CommonUtils::PlayAnimationAsync(animator, std::string(UIAnimationConst::DisAppear));
  CloseWindowWithinUIMgr(true);
}
