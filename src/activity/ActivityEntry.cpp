/*
 * Redraws one event's way in from a fresh EntryState, while comparing it with the previous one to
 * see what has moved. UpdateUI fetches the state, then draws texts, pictures and progress from it.
 * The bar has a second value, shown_, which may trail state_ while a tween counts up; claim button
 * and mood follow shown_, so that they change when the player sees the bar full. PrivateAwake has
 * to find event_ and row_ first, as the other methods use both unchecked.
 */
#include "activity/ActivityEntry.h"

#include "activity/ActivityManager.h"
#include "app/UserData.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/guide/Guide.h"

namespace {
constexpr int kLargestNumber = 99;             // that a red point has room for
constexpr float kPoint = 32, kWidePoint = 44;  // on a tile of the order strip; two digits need the wide one
}  // namespace

EntryState ActivityEntry::StateOf(const ActivityEntityBase& event, const ActivityInfo::Entry& row) {
  return event.IsOpenForPlayer() ? event.Entry(row) : EntryState{.isShown = false};
}

void ActivityEntry::UpdateUI() {
  const auto before = std::exchange(state_, StateOf(*event_, *row_));
  // The exchanged id goes into state_ itself, so that ShowPictures compares two exchanged ids the
  // next time.
  if (state_.reward != 0) state_.reward = UserData::Instance().InPlaceOf({state_.reward, 1}).id;
  GetNode()->SetActive(state_.isShown);
  if (!state_.isShown) {
    state_ = {.isShown = false};  // so that all is shown anew when it returns
    counting_.Kill();
    return;
  }
  ShowTexts();
  ShowPictures(before);

  // An unchanged bar leaves a running count alone, or the refresh of each second would cut it
  // short.
  if (state_.bar != before.bar || !before.isShown) {
    counting_.Kill();
    const auto now = state_.bar.value_or(Progress());
    // Only growth within one stage is counted, from what is seen: at 3 of 10 with 7 reached it
    // runs from 3 to 7. A new stage, a loss or a first showing jumps.
    if (before.bar && Running() && now.stage == shown_.stage && now.have > shown_.have)
      CountUp(now);
    else
      shown_ = now;
  }
  ShowProgress();
  OnShown(state_);
}

void ActivityEntry::PrivateAwake() {
  // The node's name is the entry's key; OwnerOfEntry throws if no event has it.
  std::tie(event_, row_) = ActivityManager::Instance().OwnerOfEntry(GetNode()->Name());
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

void ActivityEntry::OnBarFull() {
  if (row_->place == EntryPlace::Strip) ActivityEntityBase::ScrollTo(row_->key);
}

void ActivityEntry::FinishGuide() const {
  if (row_->guide != GuideTargetType::None) Tutorial().FinishCurrent(row_->guide);
}

void ActivityEntry::ShowTexts() {
  auto time = event_->CountDown();
  if (state_.endsAt)
    time = CommonUtils::FormatLongToTimeStr(std::max<std::int64_t>(0, *state_.endsAt - Clock::ServerMs()));
  for (auto* text : {tag.get(), timeLeft.get()})
    if (text) text->SetText(state_.text.empty() ? time : state_.text);

  if (redPoint) redPoint->SetActive(HasRedPoint());
  if (number) {
    number->GetNode()->SetActive(state_.number > 0);
    number->SetText(std::min(state_.number, kLargestNumber));
    // The label lies beneath RedPoint, so where there is a number there is a red point too.
    if (row_->place == EntryPlace::Strip) redPoint->SetSize({state_.number > 9 ? kWidePoint : kPoint, kPoint});
  }
  if (held) {
    held->GetNode()->Parent()->SetActive(state_.held.has_value());
    held->SetText(state_.held.value_or(0));
  }
  if (mark) {
    mark->GetNode()->SetActive(!state_.mark.empty());
    mark->SetText(state_.mark);
  }
}

void ActivityEntry::ShowPictures(const EntryState& before) {
  if (hero && !state_.picture.empty() && state_.picture != before.picture) hero->SetSprite(state_.picture);
  if (!reward) return;
  reward->GetNode()->SetActive(state_.reward != 0);
  if (state_.reward != 0 && state_.reward != before.reward) reward->SetSprite(UserData::GetResourceIcon(state_.reward));
}

void ActivityEntry::CountUp(Progress to) {
  shown_.need = to.need;
  // Fractions are cut off: from 3 to 7, half way shows 5, and 7 comes only at part 1.
  counting_ = Tween::Run(this, row_->countSeconds, [this, from = shown_.have, to](float part) {
    ShowCount(from + static_cast<int>(static_cast<double>(part) * (to.have - from)));
  });
}

void ActivityEntry::ShowCount(int have) {
  // Read before the change, so that OnBarFull comes once, at the step that fills the bar.
  const bool wasFull = shown_.IsFull();
  shown_.have = have;
  ShowProgress();
  if (!wasFull && shown_.IsFull()) OnBarFull();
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
  const auto mood = isDue || HasRedPoint() ? "happy" : "idle";
  // Set only when the mood differs, or each refresh would start the animation again.
  if (host && !(host->Current() && host->Current()->name == mood)) host->Set(mood, true);
}
