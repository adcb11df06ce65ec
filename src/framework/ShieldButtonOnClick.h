#pragma once
// ShieldButtonOnClick switches the button of its node off for a moment of real time after each click.

#include "engine/ui/Controls.h"

class ShieldButtonOnClick : public Component {
 public:
  float shieldButTime = 1;  // seconds
  bool isUse = true;
  FIELDS(ShieldButtonOnClick, shieldButTime, isUse)

 protected:
  void Start() override;
  void Update() override;

 private:
  void OnClick();
  Ref<Button> button_;
  bool isOnClick_ = false;
  double curTime_ = 0;
};
