#pragma once
// ActivityEntry is every live event's way in, at home and in the order strip. It shows the EntryState of its event and
// the time that is left, and hides while there is nothing to show. The template decides which parts there are: it is a
// "Home/SideButton" or an "Activity/StripEntry".

#include "activity/ActivityEntityBase.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/Tween.h"
#include "home/Aux_ItemBase.h"

class ActivityEntry : public Aux_ItemBase {
 public:
  static EntryState StateOf(const ActivityEntityBase& event, const ActivityInfo::Entry& row);
  void UpdateUI() override;

 private:
  Part<Text> tag{this, "FreeTag/Text", Optional};
  Part<Node> redPoint{this, "RedPoint", Optional};
  Part<Text> timeLeft{this, "TimeGroup/TimeText", Optional};
  Part<Slider> bar{this, "Slider", Optional};
  Part<Text> barText{this, "Slider/Text", Optional};
  Part<Image> reward{this, "Reward", Optional};
  Part<Button> claim{this, "Button", Optional};
  Part<Skeleton> host{this, "Person", Optional};

  void PrivateAwake() override;
  void OnButtonClick() override;
  void FinishGuide() const;
  void CountUp(Progress to);
  void ShowCount(int have);
  void ShowProgress();

  ActivityEntityBase* event_ = nullptr;
  const ActivityInfo::Entry* row_ = nullptr;
  EntryState state_{.isShown = false};
  Progress shown_;  // lags behind the state's while it counts
  Tween counting_;
};
