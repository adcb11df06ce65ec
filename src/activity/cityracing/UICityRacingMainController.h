#pragma once
// The main window of the city race: the current round on its track. Each second the buses jump to where they have got,
// and when the player's has arrived, its box is paid. The player only hides the window, so that the next time the buses
// set out from where they were seen last.

#include "activity/cityracing/CityRacingModel.h"
#include "activity/cityracing/CityRacingTrack.h"
#include "app/localisation/LocalizeText.h"
#include "ui/UIWindow.h"

class UICityRacingMainController : public UIWindowController {
 public:
  void ClickUIMask() override;

 private:
  Part<Button> close{this, "Root/ButtonClose"}, start{this, "Root/Button"};
  Part<LocalizeTextMeshProUGUI> title{this, "Root/Title"}, bubbleText{this, "Root/Track/Guide/Text"};
  Part<Animator> bubble{this, "Root/Track/Guide"};
  Part<Text> timeLeft{this, "Root/TimeGroup/TimeText"};
  Part<CityRacingTrack> track{this, "Root/Track"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override;
  void OnCloseWindow(bool) override;
  void UpdateTime();
  void OnClickStartBtn();
  void Hide();
  Ref<Node> ShowTip(int rank);

  // --- What plays by itself ---
  Task<> Race();
  Task<> Introduce();
  Task<> PerformJumpPoint();
  Task<> ShowBubbleSoon();
  void SetPerforming(bool isPerforming);
  void ShowBubble(bool isShown);

  CityRacingModel& model_ = CityRacingModel::Instance();
  std::shared_ptr<StorageCityRacingRound> round_;  // the one on the track; only the model's current one is ever paid
  TaskHandle racing_;
  bool isPerforming_ = false, isBubbleShown_ = false;
};
