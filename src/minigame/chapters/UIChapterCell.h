#pragma once
// The list of chapters, a page of the list of repairs: a cell for each chapter, and one that says there are no more.

#include "app/localisation/LocalizeText.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/Scroll.h"
#include "minigame/chapters/PlotSys.h"
#include "ui/Cells.h"

// A chapter is locked, open or finished. A tap on the open one downloads what it lacks, or else enters it.
class UIChapterCell : public View {
 public:
  void Show(int index);  // in the order of the chapters; the one after the last is "coming soon"

 private:
  enum Status { Lock, Processing, Finished, ComingSoon };

  Part<Button> button{this, ""};
  Part<LocalizeTextMeshProUGUI> title{this, "TitleGroup/TextName"};
  Part<Node> finishMark{this, "ClearedTagGroup"};
  Part<Animator> lockGroup{this, "LockGroup"}, playGroup{this, "PlayGroup"};
  Part<Image> lockImage{this, "LockGroup/ImgIcon"}, playImage{this, "PlayGroup/ImgIcon"};
  Part<LocalizeTextMeshProUGUI> description{this, "PlayGroup/Text"};
  Part<Button> ok{this, "PlayGroup/ButtonOk"};
  Part<LocalizeTextMeshProUGUI> okText{this, "PlayGroup/ButtonOk/Text"};
  Part<Node> sliderGroup{this, "PlayGroup/SliderGroup"};
  Part<Slider> slider{this, "PlayGroup/SliderGroup/Slider"};
  Part<Text> sliderText{this, "PlayGroup/SliderGroup/Slider/Text"};

  Status GetCurrChapterStatus() const;
  void ShowLooks(Status status);
  void ShowButtonText();
  Task<> PlayUnlockAnim();
  void OnPlayBtnClicked();
  Task<> OnDownLoadChapter();
  void OnDownloadProgress(float part, const std::string& text);

  int index_ = 0;
  const MiniGame::Chapter* chapter_ = nullptr;
  TaskHandle download_;
};

class ChapterPage : public View {
 public:
  // Puts the page on the window's panel when it is asked for, when a chapter is on show, and when the player's coins
  // reach for a chapter's node alone. True when it has.
  static bool AddTo(Node& panel, bool isAsked);

 private:
  Part<ScrollArea> list{this, "List"};
  Cells<UIChapterCell> cells{this, "List/Viewport/Content/ChapterItem"};

  void PrivateAwake() override;
  Task<> InitLocation();
};
