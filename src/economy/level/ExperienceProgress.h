#pragma once
// ExperienceProgress is the level star of the currency bar: its ring fills with experience, a tap opens the level
// windows, and whenever a level is due it opens the window that gains it.

#include "economy/bar/CurrencyBar.h"

struct BaseEvent;

class ExperienceProgress : public ResourceView {
 public:
  Ref<Node> Icon() const override { return icon; }
  void Refresh() override;
  Tween CountUp(int arrived, double seconds) override;  // takes its own time: a second for a tenth of the ring or more

  void CheckLevelUp(Callback<void()> done);

 protected:
  void OnEnable() override { CheckLevelUp({}); }

 private:
  Part<Animator> star{this, "StarNode"};
  Part<Image> ring{this, "StarNode/SliderImage"};
  Part<Text> level{this, "StarNode/Text"};
  Part<Node> icon{this, "StarNode/Icon"};
  Part<Button> button{this, "ButtonAdd"};

  void PrivateAwake() override;
  void OnRefreshExp(const BaseEvent& event);
  Task<> WaitLevelUp(Callback<void()> done);
  void ShowLevelUp();
  Tween FillTo(float part);
  float Fraction() const;

  Tween filling_;
  bool isRising_ = false;  // the ring runs full before it shows the new level
};
