#pragma once
// MilestoneBar is a progress bar with marks along it, "Common/MilestoneBar". The marks stand evenly apart however far
// apart their goals are, and each may show a reward.
//   Part<MilestoneBar> bar{this, "Root/Progress"};
//   bar->Show(points, {{10, coins}, {50, diamonds}, {200, chest}});

#include "engine/ui/Controls.h"
#include "framework/ResData.h"
#include "ui/Cells.h"

class MilestoneBar : public View {
 public:
  struct Milestone {
    int goal = 0;  // rising from one to the next
    ResData reward = {};
  };
  void Show(int progress, const std::vector<Milestone>& milestones);

 private:
  Part<Slider> slider{this, ""};
  Cells<Node> marks{this, "Marks/Mark"};
};
