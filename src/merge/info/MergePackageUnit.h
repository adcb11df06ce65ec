#pragma once
// MergePackageUnit is the cell that shows one item, or one slot, in the bag and in the windows about items. Its type
// says how; its owner says what a tap does.
//   unit.SetItemInfomation(rose, MergePackageUnitType::bag);
//   unit.OnClick([this, slot] { TakeOut(slot); });

#include "engine/ui/Controls.h"
#include "framework/ResData.h"
#include "ui/View.h"

enum class MergePackageUnitType {
  bag,             // an item in the bag
  baglock,         // the slot that is for sale
  bagUnlock,       // a free slot
  bagMax,          // there are no more
  info,            // a level of a chain
  product,         // what an item gives or comes from; a tap tells more
  productExplain,  // a size of a box
  content,         // what a box may hold
  increasItem,     // before and after, in a question
};

class MergePackageUnit : public View {
 public:
  // Begins anew, with an item or a resource. `parentId` is the item that the list is about.
  void SetItemInfomation(int id, MergePackageUnitType type, int parentId = 0);
  void SetBagCost(const ResData& price);
  void SetCaption(std::string text);
  void OnClick(Callback<void()> action);
  void OnClickTips(Callback<void()> action);

 private:
  Part<Button> use{this, ""};
  Part<Node> selected{this, "SelectedBG"};
  Part<Image> icon{this, "Icon"};
  Part<Node> unseen{this, "IconNone"};
  Part<Node> plus{this, "Plus"};
  Part<Node> last{this, "Max"};
  Part<Text> level{this, "Level/LevelText"};
  Part<Text> caption{this, "TagGroup/Text"};
  Part<Image> priceTag{this, "Tip"};
  Part<Image> currency{this, "Tip/Currency"};
  Part<Text> price{this, "Tip/NumText"};
  Part<Button> tips{this, "TipsBtn"};
};
