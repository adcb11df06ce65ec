#pragma once
// UICardGiftController is the star store: it sells the packages of the theme in use for stars, and opens them at once.

#include "activity/cards/CardBookTables.h"
#include "ui/UIWindow.h"

class UICardGiftController : public UIWindowController {
  Part<Button> close{this, "Root/ButtonClose"};
  Part<Text> starCount{this, "Root/StarNum/Num"}, themeName{this, "Root/GiftGroup1/Title"};
  Part<Node> shelf{this, "Root/GiftGroup1"}, tooFewStars{this, "Root/TextTip"};

  void PrivateAwake() override { BindClose(close); }
  void OnOpenWindow(const Args&) override { Refresh(); }
  void Refresh();
  void ShowOffer(Node& slot, const Cards::CardCollectionCardPackage& offer);
  void Buy(const Cards::CardCollectionCardPackage& offer);
};
