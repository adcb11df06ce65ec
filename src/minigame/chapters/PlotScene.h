#pragma once
// PlotScene is one loaded chapter: its stage in the world with a camera of its own, and its controls on a canvas below
// all windows. The controls work while the stage is hidden too, and then stand over the village.

#include "app/audio/AudioPlayer.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Controls.h"
#include "minigame/chapters/PlotView.h"

class PlotStoryUIView;

class PlotScene : public PlotView {
 public:
  static bool Exists(const MiniGame::Chapter& chapter);
  static Ref<PlotScene> Create(const MiniGame::Chapter& chapter);  // hidden; none without its template
  void Remove();

  // --- The stage ---

  void ShowByPosition();
  void HideByPosition();
  bool IsOnShow() const { return camera->Enabled(); }
  Vec2 ToScreen(Vec2 stagePlace) const { return camera->ToScreen(stagePlace); }
  static float GetCameraOrthographicSize(const MiniGame::Chapter& chapter, Vec2 screen);

  // --- Coming and going ---

  void OnEnterPlotScene();
  Task<> OnLeavePlotScene();
  Task<> UntilReady();                        // until the opening is over, and the nodes can be tapped
  Task<> TogglePlotUI(bool enter);            // slides the controls in, or out together with the nodes' buttons
  void MakeRoomForCurrencyBar(bool isShown);  // which comes in for rewards, where the controls are

  // --- Playing ---

  // Runs what follows from a tap, unless something does already. Meanwhile no button of the scene acts.
  void Block(Task<> action);
  bool IsBlocking() const { return action_.Running(); }
  Task<> TellPlot(int plotGroupId);  // with the controls out of the way; nothing for a group without rows
  Task<> FinishChapter();

 private:
  // A control that slides in from beyond the edge.
  struct Sliding {
    Ref<Node> node;
    Vec2 rest, away;
  };

  Named<Camera> camera{this, "Camera"};
  Named<Node> uiNode{this, "UINode"};
  Named<Node> safeArea{this, "SafeArea", Optional};
  Named<Node> envNodes{this, "EnvNodes", Optional};
  Named<Node> avatar{this, "Avatar"};
  Named<Node> indicatorNodes{this, "IndicatorNode"};
  Named<Node> topBar{this, "TopBar"};
  Named<Node> selection{this, "Selection", Optional};
  Named<Button> backButton{this, "BackButton"};
  Named<Button> extraLevelButton{this, "ExtraLevelButton"};
  Named<Button> helpButton{this, "HelpButton", Optional};

  void AfterBind() override;
  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;
  void SetUpCamera();
  bool Offers(const Ref<Node>& control) const;
  bool IsUntold(int plotGroupId) const;
  Task<> Open();
  Task<> AskForHelp();
  void OnBackButtonClicked();
  void OnExtraButtonClicked();

  Ref<PlotStoryUIView> story_;
  std::vector<Sliding> sliding_;
  Vec2 framedFor_;                             // the screen's size
  std::optional<Audio::MusicRest> musicRest_;  // while the chapter is entered, but for its hand games
  TaskHandle opening_, action_;
};
