#pragma once
// PlotNodeUIView holds the buttons of a chapter's nodes, and carries out all that follows from a tap on one: the
// payment, the node's content, its reward and its story, and after the last node the end of the chapter.

#include "minigame/chapters/PlotView.h"

class NodeUIItem;

class PlotNodeUIView : public PlotView {
 public:
  void RefreshNodeUI();
  void ToggleNodeUI(bool visible);

 private:
  void AfterBind() override;
  Task<> PlayNode(Ref<NodeUIItem> button);
  Task<> PlayCostCloverAnimation(Ref<NodeUIItem> button);
  Task<> ShowStage(const ChapterNode* node);
  Task<bool> PlayContent(const ChapterNode* node);
  Task<> FinishNode(const ChapterNode* node);
  Task<> Celebrate(const ChapterNode* node);
  Task<> ShowNodeReward(const ChapterNode* node);

  std::vector<Ref<NodeUIItem>> buttons_;
};
