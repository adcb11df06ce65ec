#pragma once
// The windows of the coin rush: the list of its tasks, and the card that shows one as it gets done.

#include "activity/coincollect/CoinCollectModel.h"
#include "app/localisation/LocalizeText.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "engine/ui/Scroll.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"

// The card of a task.
class CoinCollectTaskItem : public View {
 public:
  void Show(const CoinCollect::TaskConfig& task, int count, bool isDone);
  Vec3 RewardPosition() const { return reward->GetOrAdd<CommonRewardItem>()->IconPosition(); }

 private:
  Part<Node> normal{this, "Normal"}, complete{this, "Complete"}, reward{this, "Normal/item"};
  Part<Image> icon{this, "Icon"};
  Part<LocalizeTextMeshProUGUI> label{this, "Text"};
  Part<Slider> bar{this, "Slider"};
  Part<Text> barText{this, "Slider/Text"};
};

// The tasks, those first that are still to do. It closes when the event does.
class UICoinCollectController : public UIWindowController {
  Part<Button> close{this, "Root/CloseButton"};
  Part<Image> tin{this, "Root/BG/Tin"}, lastReward{this, "Root/Slider/Icon"};
  Part<Slider> bar{this, "Root/Slider"};
  Part<Text> barText{this, "Root/Slider/Text"}, timeLeft{this, "Root/TimeGroup/TimeText"};
  Cells<CoinCollectTaskItem> cards{this, "Root/Scroll View/Viewport/Content/Task"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override { Refresh(); }
  void Refresh();

  CoinCollectModel& model_ = CoinCollectModel::Instance();
};

// It only shows what the model has settled, task after task, and takes no touch.
class UICoinCollectTaskCompletedController : public UIWindowController {
 public:
  static void PushCompletedTask(const CoinCollect::TaskConfig& task, int countBefore);

 private:
  struct Completed {
    const CoinCollect::TaskConfig* task = nullptr;
    int countBefore = 0;
    CurrencyGroupManager::Hold rewards;  // the bar shows them when they have flown
  };

  Part<Node> root{this, "Root"};

  static void Open(const Completed& completed);
  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  Task<> PlayAll();
  Task<> Play(Completed completed);

  std::deque<Completed> waiting_;
  bool hasBegun_ = false;
};
