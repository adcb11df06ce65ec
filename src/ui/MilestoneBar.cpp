/*
 * Spaces the marks evenly and gives each milestone an equal share of the slider, so that the fill
 * reaches a mark just when its goal is met.
 */
#include "ui/MilestoneBar.h"

#include "app/UserData.h"

void MilestoneBar::Show(int progress, const std::vector<Milestone>& milestones) {
  const auto count = static_cast<float>(milestones.size());
  float place = 0, filled = 0;
  int goalBefore = 0;
  marks.Show(milestones, [&](Node& mark, const Milestone& milestone) {
    // At least 1, since two equal goals would otherwise divide by zero.
    const auto way = static_cast<float>(std::max(1, milestone.goal - goalBefore));
    // For goals 10, 50 and 200 and a progress of 30 the shares are 1, 0.5 and 0, which sets the
    // slider to 1.5 / 3 = 0.5.
    filled += std::clamp(static_cast<float>(progress - goalBefore) / way, 0.f, 1.f);
    goalBefore = milestone.goal;
    const Vec2 anchor{++place / count, 0.5f};
    mark.SetAnchors(anchor, anchor);
    mark.Find("Reached")->SetActive(progress >= milestone.goal);
    mark.Find("Goal")->Get<Text>()->SetText(milestone.goal);
    const int reward = milestone.reward.id;
    mark.Find("Icon")->Get<Image>()->SetSprite(reward ? UserData::GetResourceIcon(reward) : nullptr);
  });
  slider->SetValue(count > 0 ? filled / count : 0);
}
