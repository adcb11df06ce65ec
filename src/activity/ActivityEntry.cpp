#include "activity/ActivityEntry.h"

#include "activity/ActivityManager.h"
#include "app/UserData.h"
#include "orders/BaseOrderController.h"
#include "ui/guide/Guide.h"

namespace {
constexpr float kInView = 220;  // from the strip's left edge
}

EntryState ActivityEntry::StateOf(const ActivityEntityBase& event, const ActivityInfo::Entry& row) {
  return event.IsOpenForPlayer() ? event.Entry(row) : EntryState{.isShown = false};
}

void ActivityEntry::UpdateUI() {
  const auto before = std::exchange(state_, StateOf(*event_, *row_));
  GetNode()->SetActive(state_.isShown);
  if (!state_.isShown) return;
  for (auto* text : {tag.get(), timeLeft.get()})
    if (text) text->SetText(event_->CountDown());
  if (redPoint) redPoint->SetActive(state_.hasRedPoint);
  if (reward) reward->GetNode()->SetActive(state_.reward != 0);
  if (reward && state_.reward != 0 && state_.reward != before.reward)
    reward->SetSprite(UserData::GetResourceIcon(state_.reward));

  if (state_.bar != before.bar) {
    counting_.Kill();
    const auto now = state_.bar.value_or(Progress());
    if (before.bar && Running() && now.stage == shown_.stage && now.have > shown_.have)
      CountUp(now);
    else
      shown_ = now;
  }
  ShowProgress();
}

void ActivityEntry::PrivateAwake() {
  std::tie(event_, row_) =
      ActivityManager::Instance().Owner(&ActivityInfo::entries, &ActivityInfo::Entry::key, GetNode()->Name());
  event_->onChanged += {this, &ActivityEntry::UpdateUI};
  Bind(claim, [this] {
    FinishGuide();
    event_->OnEntryClaim();
  });
  if (row_->guide != GuideTargetType::None)
    Tutorial().RegisterTarget(row_->guide, GetNode(), {.topLayers = {GetNode()}});
}

void ActivityEntry::OnButtonClick() {
  FinishGuide();
  if (event_->IsOpenForPlayer()) event_->OnEntryTap(*row_);
}

void ActivityEntry::FinishGuide() const {
  if (row_->guide != GuideTargetType::None) Tutorial().FinishCurrent(row_->guide);
}

void ActivityEntry::CountUp(Progress to) {
  shown_.need = to.need;
  counting_ = Tween::Run(this, row_->countSeconds, [this, from = shown_.have, to](float part) {
    ShowCount(from + static_cast<int>(static_cast<double>(part) * (to.have - from)));
  });
}

// The moment in which the bar gets full is worth a look.
void ActivityEntry::ShowCount(int have) {
  const bool wasFull = shown_.IsFull();
  shown_.have = have;
  ShowProgress();
  auto* strip = BaseOrderController::Instance();
  if (!wasFull && shown_.IsFull() && strip && row_->place == EntryPlace::Strip) strip->ScrollTo(GetNode(), kInView);
}

void ActivityEntry::ShowProgress() {
  const bool isDue = state_.canClaim && shown_.IsFull();
  if (bar) {
    bar->GetNode()->SetActive(state_.bar.has_value());
    bar->SetValue(shown_.Part());
    barText->SetText(shown_.Text());
  }
  if (claim) claim->GetNode()->SetActive(isDue);
  if (timeLeft) timeLeft->GetNode()->Parent()->SetActive(!isDue);
  const auto mood = isDue ? "happy" : "idle";
  if (host && !(host->Current() && host->Current()->name == mood)) host->Set(mood, true);
}
