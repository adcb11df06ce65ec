#pragma once
// MainDecorationController is the decoration's part of the home screen: the panels that slide up from below to tell a
// building point's price, its lock or its designs. It follows the world's events, and trades places with the home
// screen's own buttons.

#include "decoration/views/DecoBuyNodeView.h"
#include "decoration/views/DecoChoseNodeView.h"
#include "framework/events/EventDispatcher.h"

class MainDecorationController : public View {
 protected:
  void PrivateAwake() override;
  void Start() override;
  void OnDestroy() override;

 private:
  Part<DecoBuyNodeView> buy{this, "RenovationTask"};
  Part<DecoLockNodeView> lock{this, "RenovationTaskLock"};
  Part<DecoChoseNodeView> choice{this, "SelectUI"};
  Part<Button> fullClose{this, "FullScreenClose"};
  Part<Button> closeBuy{this, "RenovationTask/CloseButton"};
  Part<Button> closeLock{this, "RenovationTaskLock/CloseButton"};

  void OnShowNodeBuy();
  void OnSelectNode(const BaseEvent& event);
  void OnNodePreView(const BaseEvent& event);
  void OnHideNodeBuy(const BaseEvent& event);
  void OnFocusOnSuggestNode(const BaseEvent& event);
  void OnLongPressArrowEvent(const BaseEvent& event);

  void OnClose();
  void ClosePanels(int builtNodeId = -1, bool isLeaving = false);
  void MakeRoomForChoice();
  void HidePanels(bool isImmediately);
  Task<> SlideInChoice();
  Task<> Preview(Ref<DecoNode> first, std::vector<int> itemIds, Callback<void()> closed);
  Task<> EndPreview();
  Task<> BringHomeBack(int nodeId);

  TaskHandle homecoming_;
};
