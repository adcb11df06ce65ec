#pragma once
// PlotStoryUIView tells a dialogue of a chapter, a letter a frame, while the camera comes a little closer. A tap
// anywhere brings the next sentence.

#include "app/localisation/LocalizeText.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Controls.h"
#include "minigame/chapters/PlotView.h"

class PlotStoryUIView : public PlotView {
 public:
  // The rows of one group, which the save notes when the last is passed or the rest is skipped.
  Task<> StartStory(std::vector<const MiniGame::Plot*> plots);
  void Hide();

 private:
  Named<Button> mask{this, "Mask"}, skip{this, "SkipButton"};
  Named<LocalizeTextMeshProUGUI> nameText{this, "NameText"}, contentText{this, "ContentText"};
  Named<Node> portrait{this, "Portrait", Optional};

  void AfterBind() override;
  void ShowSpeaker(const std::string& nameKey);
  Task<> ShowText(std::string sentence);
  void FocusCamera(float size);

  Signal goOn_;
  bool isSkipped_ = false;
  Ref<Camera> camera_;
  float sizeBefore_ = 0;
};
