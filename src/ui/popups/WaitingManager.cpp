/*
 * Blocks the screen with a spinner until the caller closes it or time runs out. Opening passes
 * both times as window arguments, and Update turns the spinner and counts towards the time-out,
 * the only path here that runs FinishAction.
 */
#include "ui/popups/WaitingManager.h"

#include "framework/events/EventDispatcher.h"
#include "ui/UIManager.h"

namespace {
constexpr float kTurn = -200;  // degrees a second
}

void WaitingManager::OpenWindow(float timeOut, float delayTime, Callback<void()> onTimeout) {
  if (auto* window = UIManager::Instance().OpenWindow<WaitingController>(UINameConst::UIWaiting, {timeOut, delayTime}))
    window->FinishAction = std::move(onTimeout);
}

void WaitingManager::CloseWindow() { UIManager::Instance().CloseWindow(UINameConst::UIWaiting, true); }

void WaitingController::PrivateAwake() {
  isPlayDefaultAudio = false;
  EventDispatcher::Instance().DispatchEvent(EventEnum::NOTICE_POPUP);
}

void WaitingController::OnOpenWindow(const Args& args) {
  // The count starts at the opening, not when the spinner appears: with 30 and 0.5 the spinner is
  // seen for about 29.5 seconds.
  tick_ = 0;
  timeOut_ = args.Get<float>(0, 30);
  const auto delay = args.Get<float>(1, 0);
  spinner_->SetActive(false);
  shade_->SetActive(delay <= 0);
  Run(ShowCircle(delay));
}

Task<> WaitingController::ShowCircle(float delay) {
  co_await RealSeconds(delay);
  spinner_->SetActive(true);
  shade_->SetActive(true);
}

void WaitingController::Update() {
  spinner_->SetLocalRotation(spinner_->LocalRotation() * Quat::FromAxis({0, 0, 1}, kTurn * Clock::Delta()));
  tick_ += Clock::Delta();
  if (tick_ < timeOut_) return;
  // Taken out before closing, so that a callback set by a new opening isn't lost.
  const auto onTimeout = std::exchange(FinishAction, {});
  CloseWindowWithinUIMgr();
  onTimeout();  // may open the spinner again
}
