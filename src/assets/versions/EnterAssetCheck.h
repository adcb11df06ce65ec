#pragma once
// EnterAssetCheck opens the asset check when somebody presses two hidden buttons equally often, several times over.

#include "engine/ui/Controls.h"

class EnterAssetCheck : public Component {
 public:
  static constexpr int kTaps = 5;  // on each button
  static constexpr int kPasses = 2;

  Ref<Button> left, right;
  FIELDS(EnterAssetCheck, left, right)

  void LeftOnClick() {
    ++left_;
    Enter();
  }
  void RightOnClick() {
    ++right_;
    Enter();
  }

 private:
  void Awake() override;
  void Enter();

  int left_ = 0, right_ = 0;
  int passesLeft_ = kPasses;
};
