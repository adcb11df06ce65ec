#pragma once
// The parts of the currency bar. A ResourceView shows one resource of the wallet, less what is still on its way, and
// is where its icons land. CurrencyBar shows it as a number; EnergyBar adds the time to the next refill and the time
// left of unlimited energy.

#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/ui/Controls.h"
#include "ui/View.h"

class ResourceView : public View {
 public:
  int resource = 0;
  FIELDS(ResourceView, resource)

  virtual Ref<Node> Icon() const = 0;
  virtual void Refresh() = 0;
  virtual Tween CountUp(int arrived, double seconds) = 0;
  void Shake() { animator->Play("shake"); }

 protected:
  int Landed() const;  // what the wallet has and no longer flies

 private:
  Part<Animator> animator{this, ""};
};

class CurrencyBar : public ResourceView {
 public:
  Ref<Node> Icon() const override { return icon->GetNode(); }
  void Refresh() override;
  // A count that is still running goes on from where it is, together with the new one.
  Tween CountUp(int arrived, double seconds) override;

 protected:
  Part<Image> icon{this, "Icon"};
  Part<Text> number{this, "Text"};

 private:
  Tween count_;
  int uncounted_ = 0;
};

class EnergyBar : public CurrencyBar {
 public:
  void Refresh() override;

 private:
  Part<Node> plus{this, "ButtonAdd/Icon"};
  Part<Node> timeBG{this, "TimeBG"};
  Part<Text> timeText{this, "TimeBG/TimeText"};
  Part<Node> infinity{this, "Infinity"};

  void PrivateAwake() override { Every(1, &EnergyBar::ShowTimes); }
  void ShowTimes();

  bool isUnlimited_ = false;
};
