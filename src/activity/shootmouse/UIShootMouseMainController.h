#pragma once
// UIShootMouseMainController shows the butterfly workshop: the cupboard with the mice, the points of the stage and the
// board. A shot is over in the save when its butterfly takes off; cupboard and points follow as it gets there.

#include "activity/kit/EventBoardWindow.h"
#include "activity/shootmouse/ShootMouseModel.h"
#include "app/localisation/LocalizeText.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"

// One place of the cupboard.
class MouseItem : public View {
 public:
  void Show(const ResData& prize, int colour, bool isClaimed);
  void Laugh() { motion->Play("out"); }  // drops the prize and leaves
  Vec3 Nose() const { return nose->Position(); }

 private:
  Part<Animator> motion{this, ""};
  Part<Node> nose{this, "Nose"}, prize{this, "Mouse/Item"};
  Part<Image> holding{this, "Mouse/Holding"}, laughing{this, "Mouse/Laughing"};
};

class UIShootMouseMainController : public EventBoardWindow {
 public:
  UIShootMouseMainController();
  void Shoot(int cell);
  void PointAtButterfly(int cell);

 private:
  Cells<MouseItem> mice{this, "Root/RewardGroup/Content/Slot"};
  Part<LocalizeTextMeshProUGUI> round{this, "Root/RewardGroup/Tab/Num"};
  Part<Node> stage{this, "Root/OtherReward"}, stageItem{this, "Root/OtherReward/Item"};
  Part<Node> stageSparks{this, "Root/OtherReward/Item/Sparks"};
  Cells<Node> points{this, "Root/OtherReward/Points/Point"};
  Part<Node> butterfly{this, "Root/Butterfly"};
  Part<Image> wings{this, "Root/Butterfly/Body/Wings"};
  Part<Animator> flutter{this, "Root/Butterfly"};
  Part<Button> buy{this, "Root/ButtonBuy"};
  Part<Text> buyTime{this, "Root/ButtonBuy/FreeTag/Text"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override;
  void Refresh() override;
  void OnPlay() override;

  void ShowMice();
  void ShowStage(const Progress& progress);
  Task<> ShowShot(ShootMouseModel::Shot shot, Vec3 from);
  Task<> FlyButterfly(Vec3 to, double seconds, float toScale);
  Task<> FlyOtherReward(int item);
  Task<> FinishRound();

  ShootMouseModel& model_ = ShootMouseModel::Instance();
};
