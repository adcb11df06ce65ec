#pragma once
// The two panels of a building point that isn't the player's yet: what it costs and brings, or why it has to wait.

#include "decoration/views/DayStrip.h"
#include "decoration/views/NodePriceButton.h"
#include "ui/CommonRewardItem.h"

class DecoBuyNodeView : public View {
 public:
  void SetNodeData(DecoNode& node);
  // A payment flies from one place to another, and sparkles there for a moment before the callback comes.
  static void FlyEffectTail(Vec3 from, Vec3 to, double seconds, int resId, Callback<void()> callback);

 private:
  Part<LocalizeTextMeshProUGUI> title{this, "Title"};
  Part<Node> rewardGroup{this, "ItemGroup"};
  Cells<CommonRewardItem> rewards{this, "ItemGroup/Item"};
  Part<Button> buy{this, "ButtonGroup/StartButton"};
  Part<NodePriceButton> price{this, "ButtonGroup/StartButton"};
  Part<DayStrip> days{this, "Slider"};

  void PrivateAwake() override;
  void RefreshPrice();
  void OnBuyNode();
  Task<> ShowPayment(Ref<DecoNode> node);

  Ref<DecoNode> node_;
};

class DecoLockNodeView : public View {
 public:
  void SetNodeData(DecoNode& node);

 private:
  Part<LocalizeTextMeshProUGUI> title{this, "Title"};
  Part<LocalizeTextMeshProUGUI> description{this, "DescribeText"};
  Part<LocalizeTextMeshProUGUI> hint{this, "Hint"};
  Part<Image> picture{this, "Icon"};
  Part<Button> info{this, "InfoButton"};

  void PrivateAwake() override { Bind(info, &DecoLockNodeView::OnInfoButton); }
  void OnInfoButton();

  Ref<DecoNode> node_;
};

// "Finish Rose Cottage first", under the name of a locked area.
void ShowWhatUnlocks(LocalizeTextMeshProUGUI& hint, int areaId);
