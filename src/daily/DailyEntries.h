#pragma once
// The ways into the daily bonus and the video shop: a button each at home, and the shop's tile in the order strip.

#include "home/Aux_ItemBase.h"

class Aux_DailyBonus : public Aux_ItemBase {
  void UpdateUI() override;
  void OnButtonClick() override;
};

class Aux_DailyRv : public Aux_ItemBase {
 protected:
  void UpdateUI() override;
  void OnButtonClick() override;
};

class Game_DailyRv : public Aux_DailyRv {
  Part<Text> timeLeft{this, "TimeGroup/TimeText"};

  void UpdateUI() override;
};
