#pragma once
// UIActivityPosterController shows every window of a live event that is nothing but picture, text and time: start,
// preview, help and end. The event's template is an "Activity/Poster" or "Activity/EndPoster" with its own picture and
// words, and its row says whether the window lets the player join. During the preheat a count-down stands in the
// button's place.

#include "activity/ActivityEntityBase.h"
#include "ui/UIWindow.h"

// Takes the cloth off a poster's panel on which no prize hangs, and shortens the panel by as much.
void FoldPosterCloth(Node& panel);

class UIActivityPosterController : public UIWindowController {
 public:
  bool OnBack() override;
  void ClickUIMask() override;

 private:
  Part<Button> close{this, "Root/CloseButton"}, play{this, "Root/Start/Button"};
  Part<Node> start{this, "Root/Start"}, remind{this, "Root/Remind"};
  Part<Text> endsIn{this, "Root/Start/TimeGroup/TimeText"}, beginsIn{this, "Root/Remind/TimeGroup/TimeText"};
  Part<Node> prizes{this, "Root/Prizes", Optional};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override;
  void Refresh();
  void ShowPrizes();
  void Leave(bool byButton);

  ActivityEntityBase* event_ = nullptr;
  const ActivityInfo::Poster* row_ = nullptr;
};
