#pragma once
// BaseOrderArea is the card of one order: the villager, what they ask for and how much of it is there, what they pay,
// and the button that hands it in. The strip fills it, and fills it again for a later order.

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "orders/Order.h"
#include "ui/Cells.h"

struct OrderCardInfo;

// One item that an order asks for. A tap tells about it.
class BaseOrderCell : public View {
 public:
  int id() const { return id_; }
  void Show(const OrderProgress::Need& need);
  void SetWarningStatus(bool isShown) { warning->SetActive(isShown); }
  void PlayShake() { animator->Play("shake"); }

 protected:
  void PrivateAwake() override { Bind(button, &BaseOrderCell::ShowTips); }

 private:
  void ShowTips();

  Part<Button> button{this, ""};
  Part<Animator> animator{this, ""};
  Part<Image> icon{this, "Icon"};
  Part<Text> count{this, "Num"};
  Part<Node> done{this, "Done"};
  Part<Node> lit{this, "Lit"};
  Part<Node> warning{this, "Mark"};
  Part<Node> shopTip{this, "Shop"};
  int id_ = -1;
};

// Something that an order pays.
class OrderRewardInfo : public View {
 public:
  void Show(const ResData& reward, float factor = 1);
  int id() const { return id_; }
  Vec3 Place() const { return icon->GetNode()->Position(); }

 private:
  Part<Image> icon{this, "Icon"};
  Part<Text> count{this, "Text"};
  Part<Text> multiple{this, "Double", Optional};
  int id_ = 0;
};

class BaseOrderArea : public View {
 public:
  enum class State { Arriving, Waiting, HandingIn, Leaving };  // only a waiting card can be handed in

  void Init(OrderPtr order);
  void Complete();  // is done with its order
  const OrderPtr& Order() const { return order_; }
  std::string OrderOrgId() const { return order_ ? order_->orgId() : ""; }
  int GetFirstNeedItemId() const { return progress_.needs.empty() ? -1 : progress_.needs.front().id; }
  const OrderProgress& Progress() const { return progress_; }  // as of the last refresh
  bool IsComplteTask() const { return progress_.isComplete; }

  State GetState() const { return state_; }
  void SetState(State state);
  void RefreshView();          // looks at the board again, unless the order is on its way out
  void RefreshMarks();         // asks the live events again
  void RefreshWaringStatus();  // marks the items that nothing on the board leads to
  void CheckTaskGuide();
  void SetArrowActive(bool isActive) { arrow->SetActive(isActive); }
  void SetButtonEnabled(bool isEnabled) { button->interactable = isEnabled; }
  Task<> Play(std::string state);
  void PlayShake() { animator->Play("shake"); }

  // --- Places ---
  Ref<Node> Guide() const { return guide; }  // what the tutorial points at
  const Cells<BaseOrderCell>& OrderCells() const { return cells; }
  Vec3 ButtonPlace() const { return button->GetNode()->Position(); }
  Vec3 PlaceOf(int reward) const;  // where the card shows it, or else the first reward

  Callback<void(BaseOrderArea*)> onComplete;  // the button was pressed

 protected:
  void PrivateAwake() override;

 private:
  void FitWidth();
  void ShowKind(const OrderCardInfo& info);
  void ShowPortrait();
  void ShowMood();
  void OpenSeries();
  Task<> GuideToFirstNeed();

  Part<Animator> animator{this, ""};
  Part<Node> tray{this, "BG"};
  Part<Image> back{this, "Back"};  // of a live event's order
  Part<Node> glow{this, "vfx_BG_soft_clip"};
  Part<Node> sparkles{this, "VFX_Hint_01"};
  Part<Node> person{this, "Person/PortraitSpine"};
  Cells<BaseOrderCell> cells{this, "RewardList/MergeTaskRewardItem"};
  Cells<OrderRewardInfo> rewards{this, "StartGroup/Start"};
  Cells<OrderRewardInfo> marks{this, "StartActivity/Mark"};
  Part<Button> button{this, "Button"};
  Part<Node> guide{this, "guide"};
  Part<Node> arrow{this, "Arrow"};
  Part<Node> time{this, "TimeGroup"};
  Part<Text> timeText{this, "TimeGroup/TimeText"};
  Part<Button> series{this, "Person/Series"};
  Part<Slider> seriesBar{this, "Person/Series/Slider"};
  Part<Text> seriesText{this, "Person/Series/Slider/Text"};
  Part<Image> seriesIcon{this, "Person/Series/RewardIcon"};
  Part<Text> seriesCount{this, "Person/Series/NumText"};
  Part<Text> testersNote{this, "DebugInfo"};

  OrderPtr order_;
  OrderProgress progress_;
  State state_ = State::Arriving;
  Ref<Skeleton> portrait_;
  std::string portraitPool_;
  std::string_view seriesWindow_;
};
