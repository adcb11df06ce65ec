#pragma once
// The windows of the treasure hunt: the plot on which the player digs, and the offer of hammers.

#include <deque>

#include "activity/treasurehunt/TreasureHuntModel.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "engine/ui/Groups.h"
#include "store/OfferWindow.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"

struct BaseEvent;

// One cell of a level: a mound, and after the blow a hole.
class TreasureHuntMound : public View {
 public:
  void Show(bool isBroken, Callback<void()> onTap);
  void Break();
  void ShowJunk(int kind);  // what Biscuit has buried in place of a reward

 private:
  Part<Button> button{this, ""};
  Part<Node> mound{this, "Normal"}, hole{this, "Hole"}, dust{this, "Dust"};
  Part<Image> junk{this, "Null"};
};

// The model has paid a blow before this window tells of it. Until that is told, the window keeps the level as it was
// and takes no other blow.
class UITreasureHuntMainController : public UIWindowController {
  Part<Button> close{this, "Root/CloseButton"}, help{this, "Root/HelpButton"};
  Part<Text> timeLeft{this, "Root/TimeGroup/TimeText"};
  Part<Node> key{this, "Root/TopGroup/Icon"}, foundKey{this, "Root/FoundKey"};
  Part<Slider> bar{this, "Root/TopGroup/Slider"};
  Part<Text> barText{this, "Root/TopGroup/Slider/Text"};
  Part<Button> chest{this, "Root/TopGroup/TipsBtn"};
  Cells<Node> flowers{this, "Root/flowers/Flower"};
  Part<Animator> plot{this, "Root/Content"};
  Part<GridGroup> grid{this, "Root/Content/Level"};
  Cells<TreasureHuntMound> mounds{this, "Root/Content/Level/Mound"};
  Part<Node> swing{this, "Root/HammerAnim"}, finish{this, "Root/Finish"};
  Cells<CommonRewardItem> rewards{this, "Root/RewardGroup/Item"};
  Part<Node> purse{this, "Root/Hammer"};
  Part<Text> hammers{this, "Root/Hammer/NumText"};
  Part<Button> buy{this, "Root/Hammer/Add"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override;
  void OnCloseWindow(bool) override;

  void Refresh();
  void CloseAtEnd();
  void ShowLevel();
  void ShowKeys();
  void OnRewardTip();
  void OnMound(int index);
  void OfferHammers();

  void OnBreak(const BaseEvent& event);
  Task<> ShowBlow(int index, bool isFindKey, ResData found);
  Task<> FlyKey(Vec3 from);
  void KeepPrize(const std::vector<ResData>& paid);
  Task<> ShowPrizes();
  void ShowUntoldPrizes();
  Task<> ChangeLevel();

  TreasureHuntModel& model_ = TreasureHuntModel::Instance();
  const TreasureHuntModel::Level* level_ = nullptr;  // that is shown
  int brokenShown_ = 0;
  bool canBreak_ = true;
  // What a key has brought, until it is shown. The bar counts it from then on.
  std::deque<CurrencyGroupManager::Hold> prizes_;
};

class UIPopupTreasureHuntGiftController : public OfferWindow {
  std::vector<Pack> Packs() const override;
  std::int64_t TimeLeft() const override { return model_.GetActivityLeftTime(); }
  void Take(std::size_t, const Pack& pack) override { model_.Buy(pack.shopId); }
  bool IsOver() const override { return !model_.IsRunning(); }

  TreasureHuntModel& model_ = TreasureHuntModel::Instance();
};
