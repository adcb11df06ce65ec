/*
 * Joins the scene nodes of the screen with the handlers that act on them. Outside code reaches
 * nodes, animations and the guide mask through the public part, while the private handlers are
 * bound to clicks, events and timers in PrivateAwake. What the player owns lies behind boards_, so
 * the other fields hold only nodes, running effects and the look of the bag.
 */
#pragma once
// MergeMainController is the merge screen: the main board with the bag, the reward box and the way home around it. Much
// of the game finds the board and the places of its buttons here.
//   if (auto* screen = MergeMainController::Instance()) screen->Board().SelectFocus(31);

#include "merge/MergeBoard.h"
#include "ui/UIWindow.h"

class MergeMainBalloon;

class MergeMainController : public UIWindowController {
 public:
  static MergeMainController* Instance() { return instance_.get(); }  // the one made last, or none

  MergeBoard& Board() const { return *board; }
  MergeMainBalloon& Balloon() const;
  Ref<Node> bagTrans() const { return bag->GetNode(); }
  Ref<Node> backTrans() const { return back->GetNode(); }
  Ref<Node> rewardBtnTrans() const { return reward->GetNode(); }
  Ref<Node> FlyNode() const { return flyNode; }
  float RootScale() const { return root->LocalScale().x; }

  Task<> PlayAnimation(bool isAppear);
  void SetGuideMaskActive(bool isActive);
  // Both checks are needed: the box can be switched on while the whole screen is out of the scene.
  bool RewardItemIsShow() const { return GetNode()->ActiveInScene() && reward->GetNode()->Active(); }
  void PlayBagAnim(std::string_view state) { bagAnimator->Play(state); }

 protected:
  void PrivateAwake() override;
  void OnEnable() override;
  void OnDisable() override { balloonTimer_.Cancel(); }
  void Start() override;

 private:
  void RefreshRewards();
  void RefreshBag();
  void MakeEntries();
  void OnBoardChanged(const CellChange* change);
  void OnDragIn(const BaseEvent& event);
  void OnDrop(const BaseEvent& event);
  void ShowOverBag(bool isOver);
  Task<> ShowBagEffect();
  void OnClickRewardBtn();
  void OnClickBagBtn();
  void OnClickBackBtn();
  bool IsOverBag(const BaseEvent& event) const;

  Part<Node> root{this, "Root"};
  Part<MergeBoard> board{this, "Root/Board"};
  Part<Button> bag{this, "Root/BottomGroup/BagBtn"};
  Part<Animator> bagAnimator{this, "Root/BottomGroup/BagBtn/Icon"};
  // Shown while an item that may be stored is held over the bag.
  Part<Node> bagOpen{this, "Root/BottomGroup/BagBtn/vfx_mergeing"};
  // Shown for two seconds after an item has gone in.
  Part<Node> bagTaken{this, "Root/BottomGroup/BagBtn/vfx_merge"};
  Part<Button> reward{this, "Root/TaskList/Viewport/Content/LayoutVertical/RewardBtn"};
  Part<Text> rewardCount{this, "Root/TaskList/Viewport/Content/LayoutVertical/RewardBtn/Root/RedPoint/Label"};
  Part<Image> rewardIcon{this, "Root/TaskList/Viewport/Content/LayoutVertical/RewardBtn/Root/Icon"};
  Part<Button> back{this, "Root/BottomGroup/BackBtn"};
  Part<Node> balloon{this, "BoxWithBalloon"};
  Part<Node> flyNode{this, "Root/FlyNode"};
  Part<Node> boardEntries{this, "Root/PigBoxPoint"};
  // May be missing from the scene, so SetGuideMaskActive tests it first.
  Part<Node> guideMask{this, "Root/GuideMask", Optional};
  Part<Animator> screen{this, "", Optional};

  MergeManager& boards_ = MergeManager::Instance();
  TaskHandle bagEffect_;
  RepeatHandle balloonTimer_;
  // The highlight as last shown; ShowOverBag compares with it and is the one place that changes
  // it.
  bool isOverBag_ = false;

  inline static Ref<MergeMainController> instance_;
};
