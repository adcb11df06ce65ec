#pragma once
// UICardBookController shows the books of one theme as pages, which a drag or the arrows turn. A tap on a postcard
// enlarges it; a tap on a missing one offers a wild card that fits. The window is kept when it closes.

#include "activity/cards/windows/CardViews.h"
#include "ui/UIWindow.h"
#include "ui/pages/PageScrollView.h"

// A card's place on a page.
class CardTile : public View {
 public:
  void Show(CardBookItemState card, Ref<CardItemView> enlargement);

 private:
  Part<Button> button{this, ""};
  Part<Node> have{this, "Have"}, notHave{this, "NotHave"}, effect{this, "Root"};
  Part<Image> outline{this, "NotHave/Icon"}, stars{this, "NotHave/Stars"}, wildCard{this, "NotHave/UniversalCard"};
  Part<Text> name{this, "NotHave/Name"};

  void PrivateAwake() override;
  void OnTap();
  void OfferWildCard(const Cards::CardCollectionWildCard& offered) const;
  void PlayNewCardEffect();

  CardBookItemState card_;
  Ref<CardItemView> enlargement_;
};

class CardBookPage : public View {
 public:
  void Show(CardBookCardBookState book, Ref<CardItemView> enlargement);
  Ref<Node> Header() const { return header; }

 private:
  Part<Node> header{this, "TopGroup"}, cover{this, "TopGroup/CardBook"};
  Part<Node> prizeHint{this, "TopGroup/Text"}, prizes{this, "TopGroup/RewardGroup"};
  Cells<CardTile> tiles{this, "Cards/Card"};
};

// A drag turns to the nearest page; a shorter one turns too when it ends with a flick away from the page.
class CardBookPager : public PageScrollView {
  void OnEndDrag(const PointerEvent& event) override;
};

class UICardBookController : public UIWindowController {
 public:
  static void Open(CardBookCardBookState book);

 private:
  Part<Button> close{this, "Root/ButtonClose"}, help{this, "Root/ButtonHelp"};
  Part<Button> left{this, "Root/Pager/LeftButton"}, right{this, "Root/Pager/RightButton"};
  Part<Text> title{this, "Root/Title"}, pageNumber{this, "Root/Pager/PageNum"};
  Part<ScrollArea> area{this, "Root/Scroll View"};
  Cells<CardBookPage> pages{this, "Root/Scroll View/Viewport/Content/Page"};
  Part<Node> wildCards{this, "Root/UniversalCardGroup"}, arrows{this, "Root/Pager"};
  Part<Node> cardView{this, "UICardView"}, wildCardView{this, "UIWildCardView"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void OnCloseWindow(bool destroy) override;
  void Refresh();
  void ShowArrows(int page);
  void ShowPageNumber();
  void StartTutorial();
  void Close();

  CardBookThemeState theme_;
  Ref<CardBookPager> pager_;
};
