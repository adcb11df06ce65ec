#pragma once
// MergeBoardItem shows the item of one cell: its picture, what covers it, and the marks of its clocks and products. The
// board takes it from a pool, tells it the cell, and has it refreshed when the cell changes. It never writes the save
// itself; what a tap on a special item does goes through the model.

#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "merge/MergeManager.h"
#include "ui/View.h"

class MergeBoardItem : public View {
 public:
  void Bind(int boardId, int index);  // to what the cell holds now
  int id() const { return item_ ? item_->id() : -1; }
  int Index() const { return index_; }
  const MergeItem* Row() const { return item_ ? MergeManager::Row(*item_) : nullptr; }
  const std::shared_ptr<StorageMergeItem>& Item() const { return item_; }

  // --- Look ---
  void UpdateData();                  // everything, after the cell has changed
  void UpdateIconImage(int id = -1);  // of another item for a while
  void RefreshAllStatus();            // products and clocks
  void RefreshBoardSide();            // the hedge's edge towards open cells
  void RefreshHamsterBubble();        // what a hungry one still wants, for two seconds
  void Reset();                       // before another item uses it
  bool IsInProductCD() const;
  void Debug_ShowIcon();  // shows a tester what the hedge hides

  void SetMergeStatus(bool isMerge) { merge->SetActive(isMerge); }
  void SetTapImageActive(bool isActive) { tap->SetActive(isActive); }
  void SetTaskStatus(bool isWanted, bool isComplete);
  void SetGarageCleanupStatus(bool isWanted);

  // --- Motion ---
  // A new motion ends the one before, at its goal.
  Vec3 orgLocalPosition;  // its place on the board
  void Land() { motion_.Kill(true); }
  void Lift(bool isHeld);  // under a finger it is larger
  void SlideTo(Vec3 place, double seconds);
  void PlayAnimator(std::string_view state);
  Task<> PlayToEnd(std::string state);
  void PlayBubbleAnimation(std::string_view state) { bubbleAnimator->Play(state); }
  // From a generator to the new cell, in an arc.
  void DoProductTween(Vec3 from, Vec3 to, bool hasTrail, Callback<void()> onLanded);
  // The old picture gives way to the new one.
  void PlayMerged(Callback<void()> onEnd) { Run(Merged(std::move(onEnd))); }
  void DrawInTwin(const Vec3& world);  // from where the finger has let it go
  // Nudges towards a partner, over and over.
  void PlayTweenAnim(Vec3 direction);
  void StopTweenAnim();
  void DoTimeSpeedUpTween(Vec3 source);  // in the wave of a time booster
  void PlaySpeedUpAnimator();
  void PlayBoxBreakAnimator();
  void PlayBubbleOpened();
  void PlayMergeEffect();
  void PlayEatMergeAni() { ShowFor(eat, 2); }
  void PlayHintEffect() { Restart(hint); }
  void PlaySmoke() { Restart(smoke); }

  // --- Use ---
  void DoUseItem();
  void BubbleBreak();
  Vec3 GetIconPosition() const { return icon->GetNode()->Position(); }

  Part<Image> icon{this, "Icon"};

 protected:
  void PrivateAwake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override { bounce_.Kill(); }

 private:
  MergeItemStatus State() const { return item_ ? MergeManager::GetMergeItemStatus(*item_) : MergeItemStatus::box; }
  bool IsCurrent() const { return item_ && MergeManager::Instance().GetBoardItem(index_, boardId_) == item_; }
  void InitImages();
  void ShowFigure();
  void InitStatus();
  void RefreshOutPutStatus();
  void SetOutputActive(bool isActive);
  void ShowCountdown(bool isActive);
  void RefreshCdStatus();
  void RefreshBubbleStatus();
  void RefreshSlider();
  Task<> Burst();
  Task<> Merged(Callback<void()> onEnd);

  static void Restart(const Ref<Node>& effect);
  void ShowFor(const Ref<Node>& effect, double seconds) { Run(HideLater(effect, seconds)); }
  static Task<> HideLater(Ref<Node> effect, double seconds);

  Part<Image> twin{this, "Twin"};
  Part<Image> box{this, "box"};
  Part<Animator> boxAnimator{this, "box"};
  Part<Node> side{this, "box/sideRoot", Optional};
  Part<Node> web{this, "Lock"};
  Part<Node> bubble{this, "bubble"};
  Part<Animator> bubbleAnimator{this, "bubble"};
  Part<Node> energy{this, "Energy"};
  Part<Node> energyTorrent{this, "EnergyTorrent", Optional};
  Part<Node> output{this, "vfx_Output"};
  Part<Node> outputSpecial{this, "vfx_Output_special", Optional};
  Part<Node> time{this, "Time"};
  Part<Animator> timeAnimator{this, "Time"};
  Part<Image> timeMask{this, "TimeMask"};
  Part<Node> merge{this, "vfx_merge"};
  Part<Node> glow{this, "vfx_Glow"};
  Part<Node> smoke{this, "vfx_Smoke"};
  Part<Node> ring{this, "vfx_Ring_001"};
  Part<Node> tap{this, "StyleTip"};
  Part<Node> hint{this, "vfx_BG_Hint"};
  Part<Node> openTips{this, "OpenTips"};
  Part<Node> task{this, "Task"};
  Part<Node> taskBg{this, "TaskBG", Optional};
  Part<Node> cleanup{this, "GarageCleanup", Optional};
  Part<Node> foods{this, "BubbleGroup"};
  Part<Node> eat{this, "vfx_boxZestrun"};
  Part<Node> trail{this, "vfx_trail"};
  Part<Node> star{this, "FullLevel", Optional};
  Part<Slider> eatSlider{this, "EatSlider", Optional};
  Part<Animator> animator{this, ""};

  int boardId_ = MergeBoardEnum::Main;
  int index_ = -1;
  std::shared_ptr<StorageMergeItem> item_;
  Ref<Node> figure_;
  RepeatHandle bubbleTimer_, cdTimer_;
  Tween motion_, bounce_, lift_;
  Vec3 bounceHome_;
  bool isLifted_ = false;
};
