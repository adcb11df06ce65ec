#pragma once
// PlotSelectionView lets the player choose among pictures until the right one is found. The character acts each choice
// out. Two taps on "Skip" choose the right one.

#include "engine/ui/Controls.h"
#include "minigame/chapters/PlotView.h"

class PlotSelectionView : public PlotView {
 public:
  Task<> DoSelectionTask(const ChapterNode* node);  // a node without its row of options is logged, and over at once

 private:
  Named<Node> question{this, "Question"}, selectGroup{this, "SelectGroup"};
  Named<Node> tryAgainGroup{this, "TryAgainGroup"};
  Named<Button> tryAgain{this, "TryAgainButton"};
  Named<Button> skip1{this, "Skip1Button"}, skip2{this, "Skip2Button"};

  void AfterBind() override;
  Task<int> Choose(const MiniGame::SelectNodeInfo* options);
  void ShowOptions(const MiniGame::SelectNodeInfo& options, const Callback<void(int option)>& choose);
  Task<> OfferAnotherTry();
};
