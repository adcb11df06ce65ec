#pragma once
// The windows of the pond cleanup: the pond with its cells, and the question before a cell is cleared.

#include "activity/fishpond/FishPondCleanupModel.h"
#include "app/localisation/LocalizeText.h"
#include "engine/animation/Tween.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIWindow.h"

struct BaseEvent;

// One cell: under a leaf, asking for its item, or clean with somebody who has moved in. While one of its clips plays it
// keeps its look, and shows the model again afterwards.
class FishPondCleanupBoardItem : public View {
 public:
  void SetData(int level, int index);
  bool IsAtHand() const { return possess->ActiveInScene(); }

  void Uncover();
  TaskHandle Clear();
  void Cheer();  // for having been cleared, or for lying on a line that is complete

 private:
  Part<Button> button{this, ""};
  Part<Animator> animator{this, ""};
  Part<Node> leaf{this, "QuestionMark"}, asked{this, "Asked"};
  Part<Node> green{this, "Asked/BGGreen"}, possess{this, "Asked/Possess"}, coupons{this, "Asked/Coupons"};
  Part<Image> icon{this, "Asked/Icon"}, finish{this, "Finish"};
  Part<Text> price{this, "Asked/Coupons/Text"};

  void PrivateAwake() override;
  void UpdateStatus();
  void OnItemClick();
  void Play(std::string_view clip);
  Task<> PlayAni(std::string clip);

  FishPondCleanupModel& model_ = FishPondCleanupModel::Instance();
  int level_ = -1, index_ = 0;
  TaskHandle playing_;
};

class UIFishPondCleanupMainController : public UIWindowController {
  Part<Button> close{this, "Root/CloseButton"}, help{this, "Root/HelpButton"};
  Part<Text> timeLeft{this, "Root/TimeGroup/TimeText"};
  Part<Text> number{this, "Root/ActivityNumber"}, tokens{this, "Root/Coupons/Text"};
  Part<Node> lastLabel{this, "Root/Label"};
  Part<Image> pond{this, "Root/Pond"};
  Cells<FishPondCleanupBoardItem> cells{this, "Root/Grid/Cell"};
  Part<Node> hand{this, "Root/Hand"}, banner{this, "Root/Finish"};
  // Below the pond stands one of these three.
  Part<Node> hidden{this, "Root/Hidden"}, locked{this, "Root/Locked"}, playable{this, "Root/Playable"};
  Part<Button> reveal{this, "Root/Hidden/ShowButton"};
  Part<Button> unlock{this, "Root/Locked/StartButton"};
  Part<Text> unlockPrice{this, "Root/Locked/StartButton/Text"};
  Part<Button> play{this, "Root/Playable/PlayButton"};
  Part<Slider> bar{this, "Root/Playable/Slider"};
  Part<Text> barText{this, "Root/Playable/Slider/Text"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override { Refresh(); }

  void Refresh();
  void CloseAtEnd();
  void ShowBoard();
  void ShowReward(std::string_view path, const std::vector<ResData>& rewards);
  void ShowProgress();
  void ShowHand();

  Task<> Reveal();
  void OnBtnStart();
  void OnBtnPlay();
  void OnTurnIn(const BaseEvent& event);
  Task<> ShowCleared(int index, std::vector<FishPondCleanupModel::Line> lines);
  Task<> Celebrate();
  FishPondCleanupBoardItem& CellAt(int index) const { return cells[static_cast<std::size_t>(index)]; }

  FishPondCleanupModel& model_ = FishPondCleanupModel::Instance();
  int level_ = -1;          // that is shown
  bool isTelling_ = false;  // of a reveal or a cleared board; meanwhile the window doesn't follow the model
  Tween growing_;
};

// Opens with the cell, and whether tokens pay for it.
class UIPopupFishPondCleanupSubmitController : public UIWindowController {
  Part<Node> panel{this, "Root"}, item{this, "Root/Item"};
  Part<Button> close{this, "Root/CloseButton"}, turnIn{this, "Root/Button"};
  Part<LocalizeTextMeshProUGUI> label{this, "Root/Button/Text"};
  Cells<CommonRewardItem> rewards{this, "Root/RewardGroup/Item"};

  void PrivateAwake() override { BindClose(close); }
  void OnOpenWindow(const Args& args) override;
};
