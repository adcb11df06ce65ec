#pragma once
// DayStrip shows the day's building points as steps: which are done, which comes next and which pay a reward.

#include "app/localisation/LocalizeText.h"
#include "engine/ui/Image.h"
#include "ui/Cells.h"

namespace Decoration {
struct Days;
}

class UITask_DayItem : public View {
 public:
  void UpdateUI(const Decoration::Days& day, int step);

 private:
  Part<Image> progress{this, "Progress"};
  Part<Image> finish{this, "Finish"};
  Part<Node> reward{this, "Reward"};
  Part<Image> rewardIcon{this, "Reward/Icon"};
};

class DayStrip : public View {
 public:
  void Refresh();  // after the last day it hides

 private:
  Part<LocalizeTextMeshProUGUI> number{this, "Icon/Num"};
  Cells<UITask_DayItem> steps{this, "RewardGroup/Step"};
};
