#pragma once
// PlotAvatar is a chapter's character: a figure whose skins and animations the rows of the chapter name, and the
// effects around it. An animation that the figure lacks takes no time.

#include "engine/animation/Skeleton.h"
#include "minigame/chapters/PlotView.h"

class PlotAvatar : public PlotView {
 public:
  void TakePose();  // as the save has it
  Task<> PlayAvatarAnimation(std::string name);

  // The call for help that opens a chapter. It may have a figure of its own, which stands in until EndOpening.
  Task<> PlayOpening();
  void EndOpening();

  // What an option of a selection leads to; after the right one the character stays as it has come.
  Task<> PlayOption(std::string name, bool isRight);

  // --- A node is finished ---

  Task<> PlayAppearAnimation(const ChapterNode* node);  // into its skin
  Task<> PlayHappyAnimation(const ChapterNode* node);

 private:
  void AfterBind() override;
  void Loop(const std::string& name);
  void Wear(const std::string& skin);

  Ref<Skeleton> figure_, standIn_;
};
