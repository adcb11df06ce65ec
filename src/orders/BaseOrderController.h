#pragma once
// BaseOrderController is the strip above the board: the reward box and the entries of live events, then a card for each
// open order, those first that are nearest to being handed in. It follows the model, and stages the hand-in.
//   if (auto* strip = BaseOrderController::Instance()) strip->ScrollTo(entry);

#include "engine/ui/Scroll.h"
#include "orders/BaseOrderArea.h"
#include "orders/GlidingRow.h"

class BaseOrderManager;
struct CellChange;
struct OrderHandIn;

class BaseOrderController : public View {
 public:
  static BaseOrderController* Instance() { return instance_.get(); }  // the one made last, or none

  // --- Cards ---
  std::vector<BaseOrderArea*> Cards() const;  // as they stand, without those that are leaving
  BaseOrderArea* GetOrderAreaByIndex(int index) const;
  BaseOrderArea* GetTaskItem(std::string_view orderId) const;
  BaseOrderArea* GetTaskItemByType(int type) const;
  BaseOrderArea* CurrentArea() const { return current_.get(); }  // is being handed in; none otherwise

  Ref<Node> TaskButton() const { return taskButton->GetNode(); }  // shown while something can be built
  void ScrollTo(const Node* child, float x);  // at once, so that its middle stands this far from the left edge
  void LocationOrder(int type);               // to the first card of the type, if there is one
  void RefreshDebugModule() { Tick(); }

 protected:
  void PrivateAwake() override;
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;

 private:
  using State = BaseOrderArea::State;

  // --- Following the model ---
  void Tick();
  void OnCellChanged(const CellChange* change);
  void RefreshCards();
  void FollowOrders(bool isAnimated);
  BaseOrderArea* AddCard(const OrderPtr& order);
  Task<> Arrive(Ref<BaseOrderArea> card);
  Task<> Leave(Ref<BaseOrderArea> card, bool wasHandedIn);
  void Sort();
  void UpdateSibling();
  void GuideTipsLogic();
  Task<> ScrollIntoView(Ref<Node> child);

  // --- Handing in ---
  void OnCompleteButton(BaseOrderArea* card);
  Task<> HandIn(Ref<BaseOrderArea> card, OrderPtr order);
  Task<> FlyItems(Ref<BaseOrderArea> card, OrderHandIn handIn);
  Task<> FlyRewards(Ref<BaseOrderArea> card, OrderHandIn handIn);

  // --- Beside the cards ---
  void RefreshButtons();
  void OnClickTasks();
  void OnBtnEnergyTorrent();

  Part<ScrollArea> area{this, ""};
  Part<GlidingRow> row{this, "Viewport/Content"};
  Part<Node> boxes{this, "Viewport/Content/LayoutVertical"};
  Part<Button> taskButton{this, "Viewport/Content/LayoutVertical/TaskButton"};
  Part<Node> noOrders{this, "Viewport/Content/MergeHeroine"};
  Part<Button> frenzy{this, "EnergyTorrentBtn"};
  Part<Node> noCd{this, "NoCD"};
  Part<Text> noCdTime{this, "NoCD/TimeText"};

  Ref<BaseOrderManager> orders_;  // may end before the strip does
  std::vector<Ref<BaseOrderArea>> cards_, spare_;
  Ref<BaseOrderArea> current_;
  OrderList next_;            // made by a hand-in: they come when its card has gone
  bool isStale_ = false;      // the board has changed since the cards looked at it
  bool hasProduced_ = false;  // and something was added
  Tween scrolling_;

  inline static Ref<BaseOrderController> instance_;
};
