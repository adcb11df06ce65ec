#pragma once
// UIASMRLevel lies over a hand game: a cell for each of its parts, the percent, a bar for the work at hand, and the
// buttons to quit and to skip. Only the buttons take touches.

#include "minigame/handgames/HandGames.h"
#include "ui/Cells.h"
#include "ui/UIWindow.h"

namespace engine {
class Image;
}

class LevelCell : public View {
 public:
  enum State { Normal, Actvie, Finished };
  void SetState(State state);
  void SetProgress(int stepCount, int totalStepCount);

 private:
  Part<Node> finished{this, "Image1"}, active{this, "Image2"}, normal{this, "Image3"};
  Part<Text> activeText{this, "Image2/Title1"}, normalText{this, "Image3/Title"};
};

class UIASMRLevel : public UIWindow {
 public:
  static UIASMRLevel* Open(HandGames::Options options);
  static UIASMRLevel* Opened();       // or none
  static TaskHandle PlayDisappear();  // the lights go down
  static void CloseUI();

  // --- A level of steps has a cell for each group ---
  void ShowGroups(const std::vector<int>& stepCounts);
  void SetCellsProgress(int groupIndex, int stepCount, int total);
  void SetGroupProgressUI(int index, int complete);  // that cell is done, and the next one active
  void ShowProgressBar(bool show);
  void OnProgressChanged(float value);

  // --- A level of time lines has one for each step ---
  void ShowSteps(int count);
  // Marks the cell before `index`, and goes on after a moment.
  void GoToNextStep(int index, int complete, Callback<void()> startNextStep);

  void SetFinishLevel();  // all is done, and the buttons go
  void OnClickClose();

 private:
  void PrivateAwake() override;
  void FinishCell(int index, int complete);
  LevelCell& Cell(int index) const { return cells[static_cast<std::size_t>(index)]; }
  Task<> AutoGoToNextStep(int index, Callback<void()> startNextStep);
  void OnClickSkip1();

  Part<Animator> animator{this, ""};
  Part<Node> root{this, "Root"}, content{this, "Root/Content"};
  Cells<LevelCell> cells{this, "Root/Content/Cell"};
  Part<Image> progress{this, "Root/Content/Progress"};
  Part<Text> percent{this, "Root/ScheduleBG/Title"};
  Part<Slider> progressBar{this, "Root/Scrollbar"};
  Part<Button> close{this, "Root/CloseButton"}, skip1{this, "Root/Skip1Button"}, skip2{this, "Root/Skip2Button"};
};
