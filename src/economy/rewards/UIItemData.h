#pragma once
// UIItemData shows an amount on a node that has an icon, a name and a number, or some of them.
//   UIItemData price(GetNode(), "Price/Icon", "", "Price/Text");
//   price.SetData(cost, UIItemData::OnlyNumber, true, true);      red while the player can't pay it

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/ResData.h"

class UIItemData {
 public:
  enum ValueTextFormat { OnlyNumber, PlusNumber, MultiNumber };  // "5", "+ 5", "x 5"

  // Paths from the node; an empty one is left out.
  UIItemData(Ref<Node> node, std::string_view image, std::string_view name, std::string_view value);

  void SetData(const ResData& data, ValueTextFormat format = OnlyNumber, bool setPic = true, bool redIfLack = false);
  void DirectlySetText(const std::string& text);
  const ResData& ItemData() const { return data_; }

 private:
  ResData data_;
  Ref<Image> image_;
  Ref<Text> name_, value_;
  Color valueColor_;
};
