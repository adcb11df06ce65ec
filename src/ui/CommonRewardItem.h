#pragma once
// CommonRewardItem is the cell that shows one reward: its picture, its count and, for items of the board, a button that
// tells about them.

#include "engine/ui/Controls.h"
#include "framework/ResData.h"
#include "ui/View.h"

class CommonRewardItem : public View {
 public:
  // With the big picture. The count is written by the format, such as "x{0}", and shown from 2 on.
  void Init(const ResData& reward, std::string_view numFormat = {});
  // With the small picture. `isShowNum` shows a count of 1 too.
  void Init2(const ResData& reward, bool isShowNum);

 private:
  Part<Image> icon_{this, "Icon"};
  Part<Text> count_{this, "Text", Optional};
  Part<Button> tips_{this, "TipsBtn", Optional};

  void PrivateAwake() override;
  void Show(const ResData& reward, int size, std::string count, bool showCount);

  int item_ = 0;  // of the board
};
