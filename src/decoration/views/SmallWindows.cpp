/*
 * Each window hands control on as it goes: the preview and the day's announcement give the
 * callback from their opening arguments to WhenClosed, and the room's button runs onCloseAction
 * itself.
 */
#include "decoration/views/SmallWindows.h"

#include "app/audio/AudioManager.h"
#include "decoration/DaysManager.h"
#include "framework/events/EventDispatcher.h"

void UIDecorationPreviewController::OnOpenWindow(const Args& args) {
  WhenClosed([then = args.Get<Callback<void()>>(0)] {
    EventDispatcher::Instance().DispatchEvent(EventEnum::NODE_PREVIEW_END);
    then();
  });
}

void CloseRoomViewController::PrivateAwake() {
  isPlayDefaultAudio = false;
  Bind(close, &CloseRoomViewController::OnButtonCloseClick);
}

void CloseRoomViewController::OnButtonCloseClick() {
  AudioManager::Instance().StopAllSound();
  AudioManager::Instance().PlaySound("sfx_button_m");
  // Copied first, since closing may destroy this window and the member with it.
  const auto then = onCloseAction;
  CloseWindowWithinUIMgr(true);
  then();
}

void UIPopupTaskNewDayController::OnOpenWindow(const Args& args) {
  AudioManager::Instance().PlaySound("sfx_page");
  auto& days = DaysManager::Instance();
  // The player counts from one: a DayNum() of 4 is announced as 5.
  day->SetTerm(days.GetDayConfig() ? "UI_task_day" : "UI_task_all_days", {days.DayNum() + 1});
  WhenClosed(args.Get<Callback<void()>>(0));
  Run(CloseWhenRead());
}

Task<> UIPopupTaskNewDayController::CloseWhenRead() {
  co_await Seconds(animator->Length(UIAnimationConst::Appear));
  AnimCloseWindow();
}
