#pragma once
// NodeBubbleManager decides which building points carry a bubble: those at which the player can go on, and the first of
// the next area to open. All are hidden while a panel is open, but for those that are kept in sight.
//   events.DispatchEventImmediately(EventEnum::SHOW_BUILD_BUBBLE, {false});

#include "framework/events/EventDispatcher.h"

class DecoNode;
class NodeBubble;

class NodeBubbleManager : public Singleton<NodeBubbleManager>, public Object {
 public:
  enum BubbleType { Normal, Lock };

  void OnLoadBubble(DecoNode& node);  // those that it should have
  void UnLoadBubble(const DecoNode& node);
  void UnLoadBubble();  // all
  NodeBubble* GetBubble(BubbleType type, const DecoNode& node) const;

  void SetBubbleActive(bool isActive);
  void KeepLockInSight(DecoNode& node);  // until all are shown again

 private:
  friend Singleton;
  NodeBubbleManager();
  struct Entry {
    BubbleType type;
    const DecoNode* node;
    Ref<NodeBubble> view;
  };
  void OnShowBubble(const BaseEvent& event);
  bool IsDue(BubbleType type, const DecoNode& node) const;
  void Create(BubbleType type, DecoNode& node);
  void Refresh();
  template <class Test> void UnloadIf(Test test);

  std::vector<Entry> bubbles_;
  const DecoNode* keptLock_ = nullptr;
  bool isActive_ = true;
};
