/*
 * Draws reward levels as a scrolling row, and the level at hand as a bar. Ladder::Show makes a
 * cell for each step and sizes the content to match, so ScrollTo needs a Show before it to have a
 * width to work with. The looks of a step follow from its State alone.
 */
#include "activity/kit/Ladder.h"

#include "engine/ui/Canvas.h"

namespace {
constexpr float kSingleRewardScale = 1.5f;
constexpr std::size_t kRewardsAtBar = 3;
constexpr float kRewardWidth = 68;  // with its gap
}  // namespace

// --- A step ---

void LadderStep::Show(const Step& step) {
  using enum State;
  normal->SetActive(step.state != Current && step.state != Done);
  current->SetActive(step.state == Current);
  finish->SetActive(step.state == Done);
  tick->SetActive(step.state == Done);
  if (lock) lock->SetActive(step.state == Locked);
  number->SetText(step.level);

  icons.Show(step.rewards, [](auto& icon, auto& reward) { icon.Init2(reward, /*isShowNum=*/false); });
  gifts->SetActive(step.state != Locked);
  gifts->SetLocalScale(icons.size() == 1 ? kSingleRewardScale : 1);
  gifts->GetOrAdd<GrayEffect>()->SetEnabled(step.state == Missed);
}

void LadderStep::ShakeOffLock() {
  if (animator) animator->Play("appear");
}

// --- The bar ---

void LevelBar::Show(const Progress& progress, std::vector<ResData> rewards) {
  rewards.resize(std::min(rewards.size(), kRewardsAtBar));
  icons.Show(rewards, [](auto& icon, auto& reward) { icon.Init2(reward, /*isShowNum=*/false); });
  // Starts from the size noted on awakening, so repeated calls don't shrink the bar further. Three
  // icons take 3 * 68 = 204 from it.
  GetNode()->SetSize({size_.x - kRewardWidth * static_cast<float>(icons.size()), size_.y});
  bar->SetValue(progress.Part());
  text->SetText(progress.Text());
}

// --- The row ---

void Ladder::Show(const Steps& steps) {
  cells.Show(steps);
  area->content->SetSize({StepWidth() * static_cast<float>(cells.size()), area->content->Size().y});
}

void Ladder::ScrollTo(int level) {
  // A row 1000 wide in a viewport of 400 scrolls by 600 at most; one that fits doesn't scroll at
  // all.
  const float furthest = std::max(0.0f, area->content->Size().x - area->Viewport()->Size().x);
  const float before = StepWidth() * static_cast<float>(level - 1);
  area->Stop();
  area->content->SetAnchoredPosition({-std::clamp(before, 0.0f, furthest), 0});
}

// With two levels done, 1 and 2 are Done, 3 is Current and 4 is Ahead. Locked and Missed never
// come from here.
LadderStep::State Ladder::StateOf(int level, int levelsDone) {
  if (level <= levelsDone) return LadderStep::State::Done;
  return level == levelsDone + 1 ? LadderStep::State::Current : LadderStep::State::Ahead;
}

float Ladder::StepWidth() const { return cells.size() > 0 ? cells[0].GetNode()->Size().x : 0; }
