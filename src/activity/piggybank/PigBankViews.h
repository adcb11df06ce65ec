#pragma once
// What shows the piggy bank, beside its two entries and the help: its window, its cell in the shop, and the pig that
// looks in on the board for each order.

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui/UIWindow.h"

class UIPopupPigBoxController : public UIWindowController {
  Part<Button> close{this, "Root/CloseButton"}, help{this, "Root/HelpButton"}, buy{this, "Root/ButtonBuy"};
  Part<Image> pig{this, "Root/StrongboxImage"};
  Part<Node> fullTag{this, "Root/StrongboxImage/TagGroup"}, notYet{this, "Root/ButtonGrey"};
  Part<Text> amount{this, "Root/BubbleGroup/Text"}, hint{this, "Root/Hint"}, time{this, "Root/TimeGroup/TimeText"};
  Part<Text> price{this, "Root/ButtonBuy/Text"}, greyPrice{this, "Root/ButtonGrey/Text"};
  Part<Slider> bar{this, "Root/Slider"};
  Part<Node> firstStage{this, "Root/Slider/RewardItem1"}, secondStage{this, "Root/Slider/RewardItem2"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override { Show(); }
  void Refresh();
  void Show();
};

// It leaves the shop when its bank is bought or its time is up.
class UIStorePigItem : public View {
 public:
  static void AddTo(Node& parent);

 private:
  Part<Button> buy{this, "BuyButton"}, help{this, "HelpButton"};
  Part<Text> price{this, "BuyButton/Text"}, amount{this, "RewardGroup/Text"}, time{this, "TimeGroup/TimeText"};
  Part<Image> pig{this, "Picture"};
  Part<Node> backgrounds{this, "BG"};

  void PrivateAwake() override;
  void Refresh();
  void OnClickBuy();
};

// It comes when an order is handed in, catches a diamond, tells how many that was, and goes.
class Game_PigBankAnim : public View {
  Part<Animator> animator{this, ""};
  Part<Image> pig{this, "Pig/PigIcon"};
  Part<Text> label{this, "Pig/Label"};

  void PrivateAwake() override;
  void OnDisable() override { feeding_ = 0; }
  void OnFed(const Vec3& from);
  Task<> Feed(Vec3 from);

  int feeding_ = 0;  // orders whose diamond flies, or is still told of
};
