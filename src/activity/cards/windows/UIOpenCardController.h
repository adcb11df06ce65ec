#pragma once
// UIOpenCardController stages the opening of a package, whose cards are in the save already: the envelope opens, the
// cards pop out one after the other into rows of three, and then a tap sends them into the album. Its argument is an
// OpenedCardPackage.

#include "activity/cards/CardBookModel.h"
#include "activity/cards/windows/CardViews.h"
#include "engine/animation/Skeleton.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/UIWindow.h"

// One card in its row.
class CardItemNode : public View {
 public:
  void Show(const OpenedCardPackage::Card& card);  // hidden until it pops
  Task<> PlayPopAnimation(Vec3 from);
  Task<> PlayCollectAnimation(Vec3 to);  // it draws back, turns an edge to its goal and darts there

 private:
  Part<Animator> animator{this, ""};
  Part<Node> moving{this, "Card"}, face{this, "Card/Content"}, shine{this, "Card/Shine"};
};

class CardRowNode : public View {
 public:
  Cells<CardItemNode> cards{this, "Container"};
};

// The album as a goal for collected cards where its tile isn't seen, with the number of those that are new.
class CardBookCollectGroup : public View {
 public:
  void Show();
  void OnCardFlyIn() { animator->Play("collect"); }
  Task<> Hide() { return CommonUtils::PlayAnimationAsync(animator, std::string(UIAnimationConst::DisAppear)); }

 private:
  Part<Animator> animator{this, ""};
  Part<Node> redPoint{this, "RedPoint"};
};

class UIOpenCardController : public UIWindowController {
 public:
  // Opens the newest package of that id and shows it; the rewards that have become due follow. A full album has no use
  // for its cards, and the package is exchanged instead. False, and no change, when there is none, or while another is
  // being shown.
  static bool TryOpenSingleCardPackage(int packageId);
  static bool IsOpening();

 private:
  Part<Animator> animator{this, ""}, tapText{this, "Root/CloseButton/Text"};
  Part<Skeleton> envelope{this, "Root/cardholdeSpine"};
  Part<Node> mouth{this, "Root/CardBox"};
  Cells<CardRowNode> rows{this, "Root/RewardGroup/Row"};
  Part<Button> close{this, "Root/CloseButton"};
  Part<Node> album{this, "Root/CollectGroup"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void LayOutCards();
  CardItemNode& NodeOfCard(std::size_t index) const;
  Task<> Play();
  Task<> PopSeal();
  Task<> PopCard(std::size_t index);
  void OnClickCloseButton();
  Task<> PutCardsAway();
  Task<> PutCardAway(std::size_t index, Ref<Node> tile);

  OpenedCardPackage opened_;
  bool enableClick_ = false;
};
