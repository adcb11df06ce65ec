/*
 * Fills and closes three small windows. The hint hands its own closing to the end of its appear
 * animation, and the tip takes a term and a callback through the window manager. The welcome
 * window plays a sound as it wakes, and its button and its mask both end in GoOn.
 */
#include "daily/support/ShortMessages.h"

#include "app/SceneHooks.h"
#include "app/audio/AudioManager.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/time/CoroutineManager.h"
#include "ui/UIManager.h"

namespace {
constexpr int kWelcomeSound = 40;
}

void CommonHintController::OnOpenWindow(const Args& args) {
  // Opened without arguments, the window keeps the text it already has.
  if (!args.empty()) text->SetPlainText(args.Get<std::string>(0));
  const Callback<void()> close{this, [this] { CloseWindowWithinUIMgr(true); }};
  Run(CommonUtils::PlayAnimation(Get<Animator>(), std::string(UIAnimationConst::Appear), "", close));
}

void UICommonTpsController::OpenCommonTips(std::string_view key, Callback<void()> closeAction) {
  // OnOpenWindow reads these two by position, the key at 0 and the callback at 1.
  UIManager::Instance().OpenWindow(UINameConst::UICommonTps, {key, closeAction});
}

void UICommonTpsController::OnOpenWindow(const Args& args) {
  text->SetTerm(args.Get<std::string>(0));
  closeAction_ = args.Get<Callback<void()>>(1);
}

void UIPopupWelcomeController::ClickUIMask() {
  if (canClickMask) GoOn();
}

void UIPopupWelcomeController::PrivateAwake() {
  isPlayDefaultAudio = false;
  Bind(play, &UIPopupWelcomeController::GoOn);
  AudioManager::Instance().PlaySound(kWelcomeSound);
}

void UIPopupWelcomeController::GoOn() {
  CloseWindowWithinUIMgr(true);
  CoroutineManager::Instance().StartCoroutine(SceneHooks::Instance().popups.Guide());
}
