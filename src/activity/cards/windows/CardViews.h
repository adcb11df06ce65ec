#pragma once
// The pieces that several windows of the album show. Their templates lie in "CardMain/".

#include "activity/cards/CardBookStates.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"

inline std::string TermOf(const std::string& key) { return "&key." + key; }
std::string StarsOf(CardBookItemState card);  // the picture of its stars

// A red point with a number; hidden at 0.
class CardRedPoint : public View {
 public:
  void Show(int count);

 private:
  Part<Text> label{this, "Label"};
};

// The picture side of a postcard.
class CardFace : public View {
 public:
  void Show(CardBookItemState card);              // as it lies in the album: new, or with its spare copies
  void Show(CardBookItemState card, bool isNew);  // as it comes out of a package

 private:
  Part<Image> frame{this, ""}, icon{this, "Icon"}, stars{this, "Stars"};
  Part<Text> name{this, "Name"}, spareCount{this, "Num/Text"};
  Part<Node> newFlag{this, "New"}, spare{this, "Num"};
};

// A book: its picture and name on the colour of its level, and how full it is.
class BookCover : public View {
 public:
  void Show(CardBookCardBookState book);
  void HideMarks();  // "New" and the stamp, where the page shows them itself

 private:
  Part<Node> colors{this, "BGGroup"}, completed{this, "Completed"}, newFlag{this, "New"};
  Part<Image> icon{this, "Icon"};
  Part<Text> name{this, "Labels/NameText"}, progressText{this, "Labels/Slider/Text"};
  Part<Slider> progress{this, "Labels/Slider"};
};

// What a book or a theme pays; a stamp once it has.
class CardPrizes : public View {
 public:
  void Show(const std::vector<ResData>& rewards, bool isCompleted);

 private:
  Cells<CommonRewardItem> items{this, "Item"};
  Part<Node> completed{this, "Completed"};
};

// Lifts something small out of its window to the middle of the screen, and takes it back at a tap.
class CardEnlargement : public View {
 public:
  void Dismiss();  // at once

 protected:
  bool IsBusy() const { return GetNode()->Active(); }
  void Enlarge(Ref<Node> small);  // which is unseen meanwhile
  void PrivateAwake() override;

 private:
  Part<Animator> animator{this, ""};
  Part<Node> large{this, "Root/Have"};
  Part<Button> close{this, "Root/CloseButton"};

  void GoBack();
  void Pose(float part);

  Ref<Node> small_;
  Vec3 restPosition_;
  float restScale_ = 1;
  float part_ = 0;  // of the way to the middle
  Tween moving_;
};

// An enlarged postcard, with the Captain's words. Looking at a new one makes it seen.
class CardItemView : public CardEnlargement {
 public:
  void ShowCardItemView(CardBookItemState card, Ref<Node> small);

 private:
  Part<Node> face{this, "Root/Have/Face"};
  Part<Image> back{this, "Root/Have/Back"};
  Part<Text> words{this, "Root/Have/Back/Text"};
};

class WildCardView : public CardEnlargement {
 public:
  void ShowCardItemView(const Cards::CardCollectionWildCard& wildCard, Ref<Node> small);

 private:
  Part<Image> icon{this, "Root/Have"};
  Part<Text> count{this, "Root/Have/Num"};
};

// The wild cards that the player holds. A tap enlarges one.
class WildCardStrip : public View {
 public:
  Ref<WildCardView> enlargement;
  void Refresh();
  // What shares the strip's line stands in the middle, or aside while the player holds wild cards.
  static void MakeRoom(Node& neighbour, float aside);

 private:
  Cells<Node> items{this, "UniversalCard"};

  void PrivateAwake() override;
  void ShowItem(Node& item, const Cards::CardCollectionWildCard& wildCard);
};

// The way to the star store. Its red point shows while the stars are more than one of the prices.
class ExchangeButton : public View {
  Part<Button> button{this, ""};
  Part<Node> redPoint{this, "RedPoint"};

  void PrivateAwake() override;
  void Refresh();
  void MakeRoom();
  void OpenStarStore();
};
