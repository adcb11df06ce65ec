#pragma once
// NodePriceButton shows what a building point costs: green when the player has it, gray when not. One that is paid for
// says so instead.

#include "app/localisation/LocalizeText.h"
#include "engine/ui/Controls.h"
#include "ui/View.h"

class DecoNode;

class NodePriceButton : public View {
 public:
  void Show(const DecoNode& node);
  Vec3 IconPosition() const { return icon->GetNode()->Position(); }

 private:
  Part<Image> ground{this, ""};
  Part<Image> icon{this, "Icon"};
  Part<LocalizeTextMeshProUGUI> price{this, "Text"};
};
