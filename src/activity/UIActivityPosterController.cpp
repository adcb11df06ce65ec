/*
 * Runs the poster windows of live events: opening finds the event and the poster's row by the
 * window's name, and from then on the window follows the event's state every second. Every way out
 * ends in Leave, which joins the event if the row allows it and lets the event act once the window
 * has closed.
 */
#include "activity/UIActivityPosterController.h"

#include "activity/ActivityManager.h"
#include "ui/CommonRewardItem.h"

namespace {
constexpr std::size_t kPrizes = 3;
}

void FoldPosterCloth(Node& panel) {
  constexpr float kHeight = 120;
  const auto cloth = panel.Find("Cloth"), text = panel.Find("Text");
  // An inactive cloth means that the panel is already folded. Without this check each further call
  // would shorten it again.
  if (!cloth->Active()) return;
  cloth->SetActive(false);
  text->SetAnchoredPosition(text->AnchoredPosition() + Vec2(0, kHeight));
  panel.SetSize(panel.Size() - Vec2(0, kHeight));
}

bool UIActivityPosterController::OnBack() {
  close->Click();
  return true;
}

void UIActivityPosterController::ClickUIMask() {
  // Cleared at the first tap, so that tapping on while the window closes doesn't leave twice.
  if (!canClickMask) return;
  canClickMask = false;
  Leave(/*byButton=*/false);
}

void UIActivityPosterController::PrivateAwake() {
  Bind(close, [this] { Leave(/*byButton=*/false); });
  Bind(play, [this] { Leave(/*byButton=*/true); });
  Every(1, &UIActivityPosterController::Refresh, 1);
}

void UIActivityPosterController::OnOpenWindow(const Args&) {
  std::tie(event_, row_) = ActivityManager::Instance().OwnerOfPoster(WindowName());
  ShowPrizes();
  Refresh();
}

void UIActivityPosterController::Refresh() {
  const bool tellsOfRun = !row_->isEnd && event_->IsOpenForPlayer();
  remind->SetActive(tellsOfRun && event_->IsPreheating());
  start->SetActive(!remind->Active());
  endsIn->GetNode()->Parent()->SetActive(tellsOfRun);
  for (auto* text : {endsIn.get(), beginsIn.get()}) text->SetText(event_->CountDown());
  // A poster of a run that can no longer be played closes by itself, unless it tells of the end or
  // its row never lets the player join.
  if (tellsOfRun || row_->isEnd)
    event_->OnPosterSeen(*row_);
  else if (row_->joins != ActivityInfo::Poster::Never)
    AnimCloseWindow();
}

void UIActivityPosterController::ShowPrizes() {
  const auto rewards = event_->PrizesOf(*row_);
  // No list of prizes leaves the panel as designed; only an empty list folds the cloth below.
  if (!rewards || !prizes) return;
  for (std::size_t i = 0; i < kPrizes; ++i) {
    const auto prize = prizes->Find(std::to_string(i + 1));
    prize->SetActive(i < rewards->size());
    if (prize->Active()) prize->GetOrAdd<CommonRewardItem>()->Init((*rewards)[i]);
  }
  if (rewards->empty()) FoldPosterCloth(*prizes->Parent());
}

void UIActivityPosterController::Leave(bool byButton) {
  if (event_->LetsJoin(*row_, byButton) && !event_->IsJoined()) event_->Join();
  // The callback holds its own copies and not the window, so it doesn't depend on the window's
  // fields once that has closed.
  AnimCloseWindow({event_, [event = event_, row = row_, byButton] { event->AfterPoster(*row, byButton); }});
}
