#pragma once
// ActivityEntry is every live event's way in, at home and in the order strip. It shows the EntryState of its event and
// the time that is left, and hides while there is nothing to show. The template decides which parts there are: it is an
// "Activity/SideEntry" or an "Activity/StripEntry". An event with more to show names an heir in its row.

#include "activity/ActivityEntityBase.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/Tween.h"
#include "home/Aux_ItemBase.h"

class ActivityEntry : public Aux_ItemBase {
 public:
  static EntryState StateOf(const ActivityEntityBase& event, const ActivityInfo::Entry& row);
  void UpdateUI() override;

 protected:
  ActivityEntityBase& Owner() const { return *event_; }
  const ActivityInfo::Entry& Row() const { return *row_; }
  const Progress& ShownProgress() const { return shown_; }  // lags behind the state's while the bar counts

  void PrivateAwake() override;
  void OnButtonClick() override;
  virtual void OnShown(const EntryState&) {}  // each second and at each change, after the common parts
  virtual void OnBarFull();                   // it has counted up to its end; scrolls the strip there

 private:
  Part<Text> tag{this, "FreeTag/Text", Optional};
  Part<Text> timeLeft{this, "TimeGroup/TimeText", Optional};
  Part<Node> redPoint{this, "RedPoint", Optional};
  Part<Text> number{this, "RedPoint/Label", Optional};
  Part<Text> held{this, "Number/Text", Optional};
  Part<Text> mark{this, "Mark", Optional};
  Part<Slider> bar{this, "Slider", Optional};
  Part<Text> barText{this, "Slider/Text", Optional};
  Part<Image> reward{this, "Reward", Optional};
  Part<Button> claim{this, "Button", Optional};
  Part<Skeleton> host{this, "Person", Optional};
  Part<Image> hero{this, "Person/Icon", Optional};

  void FinishGuide() const;
  bool HasRedPoint() const { return state_.hasRedPoint || state_.number > 0; }
  void ShowTexts();
  void ShowPictures(const EntryState& before);
  void CountUp(Progress to);
  void ShowCount(int have);
  void ShowProgress();

  ActivityEntityBase* event_ = nullptr;
  const ActivityInfo::Entry* row_ = nullptr;
  EntryState state_{.isShown = false};
  Progress shown_;
  Tween counting_;
};
