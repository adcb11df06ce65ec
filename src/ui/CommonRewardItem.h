#pragma once
// CommonRewardItem is the cell that shows one reward: its picture, its count and, for items of the board, a button that
// tells about them. It shows what the player would get: energy where a full album takes no envelope.
//   Cells<CommonRewardItem> rewards{this, "Root/Rewards/Item"};
//   rewards.Show(row.Rewards);

#include "engine/ui/Controls.h"
#include "framework/ResData.h"
#include "ui/View.h"

class CommonRewardItem : public View {
 public:
  // With the big picture and always with its count.
  void Show(const ResData& reward);
  // The same, but the count is shown from 2 on.
  void Init(const ResData& reward);
  // With the small picture, which fills its box also for a small item. `isShowNum` shows a count of 1 too.
  void Init2(const ResData& reward, bool isShowNum);

  // What Cells show of a list: what comes for an envelope is added to what is there already.
  static std::vector<ResData> Listed(std::span<const ResData> rewards);

  const ResData& Reward() const { return reward_; }  // as it is shown
  Vec3 IconPosition() const { return icon_->GetNode()->Position(); }
  // Unlimited energy reads as its time, "2h"; the end of the ads has no count.
  static std::string CountText(const ResData& reward);

 private:
  Part<Image> icon_{this, "Icon"};
  Part<Node> materialMark_{this, "Icon/TipIcon", Optional};
  Part<Text> count_{this, "Text", Optional};
  Part<Button> tips_{this, "TipsBtn", Optional};

  void PrivateAwake() override;
  void Fill(const ResData& reward, int size, bool showsCountOfOne);

  ResData reward_;
};
