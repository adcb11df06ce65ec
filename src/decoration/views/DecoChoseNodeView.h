#pragma once
// DecoChoseNodeView is the panel in which the player tries a building point's designs, each in its place on the map,
// and takes one. Where areas share a place, it offers those instead.

#include "engine/ui/Controls.h"
#include "ui/Cells.h"

class DecoArea;
class DecoNode;
namespace Decoration {
struct Areas;
}

class ChoseNodeItem : public View {
 public:
  void Show(std::shared_ptr<Sprite> picture, bool hasArrow, Callback<void()> onTap);
  void SetChosen(bool isChosen);

 private:
  Part<Button> button{this, ""};
  Part<Image> icon{this, "Icon"};
  Part<Node> arrow{this, "Arrow"};
  Part<Node> mark{this, "Selected"};
};

class DecoChoseNodeView : public View {
 public:
  void SetData(DecoNode& node);
  void SetData(DecoArea& area, const std::vector<const Decoration::Areas*>& versions);
  void RestLocalData();  // nothing is taken: what stood there before stays

 private:
  Part<Button> cancel{this, "SelectFurnituresGroup/Buttons/CloseSelectButton"};
  Part<Button> ok{this, "SelectFurnituresGroup/Buttons/SureSelectButton"};
  Part<Node> row{this, "SelectFurnituresGroup/FurnituresLayout"};
  Cells<ChoseNodeItem> cells{this, "SelectFurnituresGroup/FurnituresLayout/FurnitureItem"};

  void PrivateAwake() override;
  void ShowDesigns();
  std::size_t IndexOf(int itemId) const;  // 0, the first, for a design that isn't offered
  std::optional<int> ChoiceWithoutAsking() const;
  void ShowCells(std::size_t chosen);
  void SelectItem(std::size_t index);
  void SelectArea(std::size_t index);
  void OnClickOk();
  void OnClickCancel();

  Ref<DecoNode> node_;
  std::vector<int> itemIds_;
  std::vector<Ref<DecoArea>> areas_;
  Ref<DecoArea> areaBefore_;
  std::size_t chosen_ = 0;
};
