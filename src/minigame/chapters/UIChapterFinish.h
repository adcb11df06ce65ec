#pragma once
// The window that ends a chapter, with stars by which the player may rate it. A tap anywhere else closes it, which
// pays the chapter's reward and leads home to the list of chapters.

#include "engine/ui/Image.h"
#include "minigame/Named.h"
#include "ui/elements/UIView.h"

class UIChapterFinish : public Framework::UI::UIView {
 public:
  static void Open(int chapterId);
  void OnClose() override;

 private:
  Named<Image> chapterIcon{this, "ChapterIcon"};
  Named<Node> starGroup{this, "StarGroup"};

  void OnCreate() override;
  void OnOpen(const Framework::UI::Data& data, Framework::UI::UIStateOpen::Next next) override;
  void OnRateStarClicked(int index);
};
