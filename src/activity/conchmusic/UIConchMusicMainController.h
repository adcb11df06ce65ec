#pragma once
// The main window of conch music: a boardwalk up a dune with a shell for each stage, Biscuit as high as he has come,
// and the bar of the stage at hand. It also tells that the last stage is reached, or, as DogMainShowType::Failed, that
// the time was too short.

#include "activity/conchmusic/ConchMusicModel.h"
#include "activity/kit/Ladder.h"
#include "app/localisation/LocalizeText.h"
#include "engine/animation/Skeleton.h"
#include "ui/UIWindow.h"

class UIConchMusicMainController : public UIWindowController {
  Part<Button> close{this, "Root/ButtonClose"}, start{this, "Root/Button"};
  Part<Node> panel{this, "Root"};
  Part<Text> timeLeft{this, "Root/TimeGroup/TimeText"};
  Part<LocalizeTextMeshProUGUI> line{this, "Root/Text1"};
  Part<ScrollArea> area{this, "Root/ScrollView"};
  Cells<Node> dunes{this, "Root/ScrollView/Viewport/Content/Dunes/Dune"};
  Cells<LadderStep> shells{this, "Root/ScrollView/Viewport/Content/RewardGroup/Stage"};
  Part<Skeleton> dog{this, "Root/ScrollView/Viewport/Content/Dog"};
  Part<LevelBar> bar{this, "Root/Slider"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void OnStartBtn();
  void UpdateTime();
  void ShowDune(bool hasFailed);

  ConchMusicModel& model_ = ConchMusicModel::Instance();
};
