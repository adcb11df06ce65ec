/*
 * Paints the button from the point's state at the moment of the call and keeps nothing of it, so a
 * later change in money or ownership shows only after another Show.
 */
#include "decoration/views/NodePriceButton.h"

#include "app/UserData.h"
#include "decoration/DecoNode.h"
#include "engine/scene/Template.h"

void NodePriceButton::Show(const DecoNode& node) {
  ground->SetSprite(node.CanAfford() ? "CoomonAtlas/Common_Button_Green" : "CoomonAtlas/Common_Button_Gray");
  price->outline = Look::Color(node.CanAfford() ? "moss" : "slate");
  icon->GetNode()->SetActive(!node.IsOwned());
  icon->SetSprite(UserData::GetResourceIcon(node.Config().CostId, UserData::Big));
  if (node.IsOwned())
    price->SetTerm("UI_deco_choose");
  else
    price->SetText(node.Price());
}
