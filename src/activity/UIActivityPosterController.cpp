#include "activity/UIActivityPosterController.h"

#include "activity/ActivityManager.h"
#include "ui/guide/Guide.h"

using Poster = ActivityInfo::Poster;

bool UIActivityPosterController::OnBack() {
  close->Click();
  return true;
}

void UIActivityPosterController::ClickUIMask() {
  if (std::exchange(canClickMask, false)) Leave(Poster::AtEveryClosing);
}

void UIActivityPosterController::PrivateAwake() {
  Bind(close, [this] { Leave(Poster::AtEveryClosing); });
  Bind(play, [this] { Leave(Poster::AtItsButton); });
  Every(1, &UIActivityPosterController::Refresh, 1);
}

void UIActivityPosterController::OnOpenWindow(const Args&) {
  std::tie(event_, row_) = ActivityManager::Instance().Owner(&ActivityInfo::posters, &Poster::path, WindowName());
  Refresh();
}

void UIActivityPosterController::Refresh() {
  const bool isOpen = event_->IsOpenForPlayer();
  remind->SetActive(event_->IsPreheating());
  start->SetActive(!remind->Active());
  endsIn->GetNode()->Parent()->SetActive(isOpen);
  for (auto* text : {endsIn.get(), beginsIn.get()}) text->SetText(event_->CountDown());
  if (isOpen)
    event_->OnPosterSeen();
  else if (row_->joins != Poster::Never)
    AnimCloseWindow();
}

// The button joins wherever a closing would.
void UIActivityPosterController::Leave(Poster::Joins how) {
  if (row_->joins < how || !event_->IsRunning() || event_->IsJoined()) return AnimCloseWindow();
  event_->Join();
  AnimCloseWindow([event = event_, guide = row_->guide] {
    if (!guide || !Tutorial().Trigger(*guide)) event->OpenWindow();
  });
}
