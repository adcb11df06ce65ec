#pragma once
// The top bar of a chapter: how many of its nodes are finished, and the player's coins.

#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/events/EventDispatcher.h"
#include "minigame/chapters/PlotView.h"
#include "ui/Cells.h"

// Counts down what is spent. What is gained shows at the next refresh.
class CloverWidget : public PlotView {
 public:
  void OnRefreshData();
  Vec3 GetColverIcon() const { return icon->GetNode()->Position(); }

 private:
  Named<Text> countText{this, "CountText"};
  Named<Image> icon{this, "Icon"};

  void AfterBind() override;
  void OnConsumed(const BaseEvent& event);
  void ShowCount(int count);
};

// A bar with a mark for each node: its number, and a clover once it is finished.
class PlotProgressBar : public PlotView {
 public:
  static float PartOf(int finished, int nodes);
  void OnRefreshData();
  Task<> UpdateProgressBar();  // grows to what the save has

 private:
  Named<Slider> slider{this, "Slider"};
  Cells<Node> marks{this, "Nodes/Mark"};

  void AfterBind() override { OnRefreshData(); }
  int Finished() const { return static_cast<int>(Context().record->finishNodes.size()); }
  int Nodes() const { return static_cast<int>(Context().sceneNodes.size()); }
};

class PlotSceneTopView : public PlotView {
 public:
  void OnRefreshData();

  Ref<PlotProgressBar> progressBar;
  Ref<CloverWidget> cloverWidget;

 private:
  void AfterBind() override;
};
