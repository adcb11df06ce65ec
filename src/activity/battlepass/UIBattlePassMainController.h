#pragma once
// UIBattlePassMainController shows a running pass: what it offers, its levels with the box below the last, the bar of
// points and the day's tasks. Its argument is a BattlePassSource.
// Points are in the save before they are shown. So bar and levels show a score of their own, which follows the model's
// when the points have flown in.

#include "activity/battlepass/BattlePassViews.h"
#include "activity/battlepass/BattlePassWindow.h"
#include "engine/ui/Scroll.h"

class UIBattlePassMainController : public BattlePassWindow {
  Part<Button> close{this, "Root/CloseButton"};
  Part<Button> buy{this, "Root/TitleGroup/ButtonVip"}, upgrade{this, "Root/TitleGroup/ButtonVVip"};
  Part<Text> upgradeBonus{this, "Root/TitleGroup/ButtonVVip/Bonus/Text"};
  Part<Node> ticket{this, "Root/TitleGroup/SVip"}, bestTicket{this, "Root/TitleGroup/VVip"};
  Part<Node> bonus{this, "Root/TitleGroup/Attribute/LvUp"};
  Part<Text> bonusText{this, "Root/TitleGroup/Attribute/LvUp/UpgradeText"};
  Part<Text> timeLeft{this, "Root/TitleGroup/TimeGroup/TimeText"};

  Part<ScrollList> levels{this, "Root/Levels"};
  Part<Button> rewardsAbove{this, "Root/Levels/Above"};
  Part<Slider> rail{this, "Root/Levels/Viewport/Content/Slider"};
  Part<Node> box{this, "Root/Levels/Viewport/Content/Box"}, boxLock{this, "Root/Levels/Viewport/Content/Box/Lock"};
  Part<LocalizeTextMeshProUGUI> boxText{this, "Root/Levels/Viewport/Content/Box/Text"};
  Part<Button> openBox{this, "Root/Levels/Viewport/Content/Box/Button"};

  Part<Node> barNode{this, "Root/Slider"}, taskRow{this, "Root/Tasks/Viewport"};
  Part<Text> renewal{this, "Root/Renewal/TimeText"};
  Cells<BattlePassTaskView> tasks{this, "Root/Tasks/Viewport/Content/Task"};

  void Connect() override;
  void Show(const Args& args) override;
  void Update() override;
  void Tick();
  void Close();
  void OpenTiers();
  Task<> GuideLogic();
  bool HasPopup() const;

  void Refresh();
  void ShowTitle();
  void ShowLevels();
  void ShowLevel(int index, Node* cell);
  void ShowTasks();
  std::optional<int> FirstRewardAbove() const;

  void Snap();
  void OnScore(const BaseEvent& event);
  Task<> PlayGain(int gain);
  Task<> FlyPoints(int gain);
  void Climb(int toLevel);

  Ref<BattlePassBar> bar_;
  int shownScore_ = 0;
  int shownLevel_ = 0;
  TaskHandle gaining_;
  Tween climbing_;
};
