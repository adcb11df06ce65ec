/*
 * Draws level and experience as a numbered ring and leads the player through the levels that are
 * due. A refresh event either lets the ring rise to its share or, after a level-up, runs it full
 * before the new number appears. filling_ and isRising_ keep these animations from cutting each
 * other short. Separately, a task opens one window after another until no level is due.
 */
#include "economy/level/ExperienceProgress.h"

#include "economy/bar/CurrencyGroupManager.h"
#include "economy/level/ExperenceModel.h"
#include "framework/events/EventDispatcher.h"
#include "ui/UIManager.h"

namespace {
ExperenceModel& Model() { return ExperenceModel::Instance(); }
}  // namespace

void ExperienceProgress::PrivateAwake() {
  Bind(button, [this] {
    if (Model().IsCanLevelUp()) return CheckLevelUp({});
    UIManager::Instance().OpenWindow(UINameConst::UIPopupMergeLevelTips);
  });
  EventDispatcher::Instance().AddEventListener(EventEnum::DO_REFRESH_EXPERENCE,
                                               {this, &ExperienceProgress::OnRefreshExp});
}

void ExperienceProgress::OnRefreshExp(const BaseEvent& event) {
  const bool isLevelUp = event.datas.Get<bool>(0);
  if (isLevelUp)
    ShowLevelUp();
  else
    CountUp(0, 0);
}

// --- The ring ---

float ExperienceProgress::Fraction() const {
  const int total = Model().GetCurrentLevelTotalExp();
  return total > 0 ? std::min(1.f, static_cast<float>(Landed()) / static_cast<float>(total)) : 0;
}

// Within a level the ring never falls: experience is spent on a level-up alone, which ShowLevelUp tells.
void ExperienceProgress::Refresh() {
  // A running animation sets the ring itself, so a refresh must not jump ahead of it.
  if (filling_.Running()) return;
  const bool isSameLevel = level->text == std::to_string(Model().GetLevel());
  // With the ring at 0.6 and a share of 0.4, it stays at 0.6 on the same level but drops to 0.4
  // when the level shown is another.
  ring->amount = std::max(Fraction(), isSameLevel ? ring->amount : 0);
  level->SetText(Model().GetLevel());
}

// During a level-up the caller gets the running tween to wait for, since a new one would kill the
// run to full and its completion.
Tween ExperienceProgress::CountUp(int, double) { return isRising_ ? filling_ : FillTo(Fraction()); }

Tween ExperienceProgress::FillTo(float part) {
  filling_.Kill();
  // From 0.35 to 0.4 takes half a second, a tenth or more takes one. A fall takes no time.
  const double seconds = std::clamp((part - ring->amount) / 0.1, 0.0, 1.0);
  return filling_ = TweenFloat(this, ring->amount, part, seconds, [this](float amount) { ring->amount = amount; });
}

void ExperienceProgress::ShowLevelUp() {
  isRising_ = true;
  FillTo(1).OnComplete([this] {
    isRising_ = false;
    star->Play("appear");
    level->SetText(Model().GetLevel());
    // FillTo starts from the present amount, so the ring is emptied first to rise from zero to the
    // new share.
    ring->amount = 0;
    FillTo(Fraction());
  });
}

// --- Levels that are due ---

void ExperienceProgress::CheckLevelUp(Callback<void()> done) {
  // A newer call ends the earlier wait together with its callback, so just the latest caller is
  // told.
  StopTasks();
  if (GetNode()->ActiveInScene())
    Run(WaitLevelUp(done));
  else
    done();  // the bar looks for itself when it returns
}

Task<> ExperienceProgress::WaitLevelUp(Callback<void()> done) {
  auto isOpen = [] { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIPopupMergeLevelTipsShow); };
  if (!CurrencyGroupManager::IsGainingLevel()) co_return done();
  do {
    // Each round opens a window if none is open and waits until it has closed. A window that can't
    // be opened ends the loop, which would otherwise try again in every frame.
    co_await NextFrame();
    if (!isOpen() && Model().IsCanLevelUp() &&
        !UIManager::Instance().OpenWindow(UINameConst::UIPopupMergeLevelTipsShow))
      break;
    while (isOpen()) co_await NextFrame();
  } while (Model().IsCanLevelUp());
  co_await Seconds(1);
  done();
}
