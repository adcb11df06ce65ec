#pragma once
// PlotNodeContentView keeps what the nodes stand for on the stage, each in its old or its finished form. Its child
// "Node1301" holds a copy of the template "Chapter_Node1301", or of "Chapter_Node1301_New".

#include "minigame/chapters/PlotView.h"

class PlotNodeContentView : public PlotView {
 public:
  // The old form plays "Close", and the finished one the node's animation. Nothing for a node without a child.
  Task<> DoEnvDecoration(const ChapterNode* node);

 private:
  enum Form { Old, Finished };

  void AfterBind() override;
  Ref<Node> Place(const ChapterNode& node, Form form) const;

  std::map<int, Ref<Node>> places_;  // by node
};
