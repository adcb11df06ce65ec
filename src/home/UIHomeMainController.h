#pragma once
// UIHomeMainController is the home screen over the decoration world: the way to the board and the tasks below, the bars
// of entries around. There is at most one; without it everything but ShowUI does nothing.
//   UIHomeMainController::HideUI(HomeMove::Slide, [] { ... });

#include "app/SceneHooks.h"
#include "framework/events/EventDispatcher.h"
#include "ui/UIWindow.h"

class UIHomeMainController : public UIWindowController {
 public:
  static UIHomeMainController* Instance();

  // `endCall` runs when the move is over.
  static void ShowUI(HomeMove move, Callback<void()> endCall = {});
  static void HideUI(HomeMove move, Callback<void()> endCall = {});
  static void AnimShowMainUI(bool isShow, bool isImmediately = false, Callback<void()> endCall = {});
  static bool IsMainUIShow();
  static void UpdateAuixControllers();  // the bars look at their entries now
  static void PlayUnLockRoomEffect(float delay);

  Ref<Node> FlyPoint() const { return flyPos; }
  Ref<Node> MainPlayTransform() const { return play->GetNode(); }

 private:
  Part<Node> root{this, "Root"};
  Part<Node> flyPos{this, "Root/FlyPos"};
  Part<Node> mainGroup{this, "Root/Views/MainGroup"};
  Part<Node> bottomGroup{this, "Root/BottomGroup"};
  Part<Button> play{this, "Root/BottomGroup/Middle/Play"};
  Part<Button> decorate{this, "Root/BottomGroup/Middle/Decoration"};
  Part<Node> decoratePoint{this, "Root/BottomGroup/Middle/Decoration/RedPoint"};
  Part<Button> miniGame{this, "Root/BottomGroup/Middle/MiniGame"};
  Part<Node> miniGamePoint{this, "Root/BottomGroup/Middle/MiniGame/RedPoint"};
  Part<Image> miniGameFill{this, "Root/BottomGroup/Middle/MiniGame/Slider/Fill"};
  Part<Text> miniGameProgress{this, "Root/BottomGroup/Middle/MiniGame/Slider/Text"};
  Part<Node> miniGameIcon{this, "Root/BottomGroup/Middle/MiniGame/SpineRoot"};

  void PrivateAwake() override;
  void OnEnable() override;
  void RegisterGuideTargets();

  void UpdateUI();
  void UpdateMiniGame();
  void LoadMiniGameIcon(int chapterId);
  void RefreshMiniGameStatus(const BaseEvent& event);

  void OnButtonPlay();
  void OpenTasks(const std::string& guideKey, const Args& args);
  Task<> ShowUnlockEffect(float delay);

  std::string guideKey_;  // of the decorate button
  int chapterId_ = -1;    // whose icon is shown
};
