#pragma once
// NodeUIItem is the button of one node: a ticket that hangs at its place on the stage and shows the price, that the
// node is paid, or that its hand game has to be downloaded. While a node of the first chapter is offered from the
// village, its "NodeMap" stands on the screen instead. The template puts the button at its place on the stage, in
// hundredths of a unit.

#include "engine/animation/Animator.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/events/EventDispatcher.h"
#include "minigame/chapters/PlotView.h"

class NodeUIItem : public PlotView {
 public:
  Callback<void()> onTap;  // of a node that can be played

  const ChapterNode& Row() const { return *node_; }
  Vec3 PricePosition() const;
  void RefreshUI();
  void PlayAppear();
  void PlayPay();
  void PlayClose();

 private:
  Part<Button> button{this, ""};
  Part<Animator> animator{this, ""};
  Named<Node> upGroup{this, "UpGroup"};
  Named<Node> bar{this, "Bar"}, helpBar{this, "HelpBar"}, downloadBar{this, "DownloadBar"};
  Named<Text> needCount{this, "NeedCount"};
  Named<Image> cloverIcon{this, "Colver"};
  Named<Node> title{this, "txt_title"};  // in the icon's place while the price can be paid
  Named<Node> downloadProgress{this, "DownloadProgress"};
  Named<Image> progress{this, "Progress"};
  Named<Text> progressText{this, "ProgressText"};
  Named<Node> nodeMap{this, "NodeMap", Optional};
  Part<Node> mapBubble{this, "NodeMap/Root", Optional};
  Part<Text> mapPrice{this, "NodeMap/Root/Bg/coinText", Optional};

  void AfterBind() override;
  void LateUpdate() override;
  bool CanShowUI() const { return PlotSys::IsOffered(*node_, *Context().record); }
  std::string GuideKey() const;
  void UseNodeMap(bool isUsed);
  void OnChangeNodeStatus(const BaseEvent& event);
  void OnAutoEnter();
  void OnButtonClicked();
  void RefreshNodeBar();
  Task<> Download();
  void OnDownloadProgress(float part);
  Task<> TriggerGuide();

  const ChapterNode* node_ = nullptr;
  Vec2 stagePlace_;
  bool showNodeMap_ = false;
  bool needDownload_ = false;
  TaskHandle download_;
};
