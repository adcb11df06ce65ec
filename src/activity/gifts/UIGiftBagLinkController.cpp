/*
 * Shows the Gift Chain on a fixed set of cards that are used over and over. A tap goes to the
 * model, and the model's change comes back through Refresh, which compares the run and index on
 * show with the model's and then closes the window, moves the cards up or draws them anew. While
 * UnLockNext runs, isAdvancing_ holds back both taps and redraws.
 */
#include "activity/gifts/UIGiftBagLinkController.h"

#include "activity/gifts/GiftChainModel.h"
#include "app/audio/AudioManager.h"
#include "economy/PriceLabel.h"
#include "economy/bar/BarLift.h"
#include "engine/animation/Tween.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIManager.h"

namespace {

constexpr std::string_view kLooseSound = "sfx_gift_chain_loose";
// Moves overlap, as each starts 0.2 seconds after the one before and lasts 0.5. The wait after the
// last start is 0.2 + 0.5 seconds, enough for it to arrive.
constexpr double kLeaveSeconds = 1, kMoveSeconds = 0.5, kMovesApart = 0.2, kSettleSeconds = 0.5;

GiftChainModel& Model() { return GiftBagLinkModel::Instance(); }

}  // namespace

// One card. Show fills in its goods and its button; towel and lock are states of its animator.
class UIGiftBagLinkItem : public View {
 public:
  void OnTap(Callback<void()> action) {
    Bind(take, action);
    Bind(buy, action);
  }

  // Sets every part both ways, because the card may have shown another kind of pack before.
  void Show(const GiftBag::Resource& pack, bool isCurrent) {
    ShowGoods(pack.Goods());
    if (pack.IsPaid()) {
      PriceLabel::Show(price, pack.ConsumeAmount);
      PriceLabel::Show(lockedPrice, pack.ConsumeAmount);
    }
    lockedPrice->GetNode()->SetActive(pack.IsPaid());
    lockedFree->SetActive(pack.IsFree());
    take->GetNode()->SetActive(isCurrent && pack.IsFree());
    buy->GetNode()->SetActive(isCurrent && pack.IsPaid());
    // Reads the two buttons set just above, so it has to follow them.
    locked->SetActive(!take->GetNode()->Active() && !buy->GetNode()->Active());
    check->SetActive(false);
  }

  // With both buttons gone the card can't be tapped again before it leaves.
  void ShowTaken() {
    take->GetNode()->SetActive(false);
    buy->GetNode()->SetActive(false);
    check->SetActive(true);
  }

  void Play(std::string_view state) { animator->Play(state); }

 private:
  static constexpr std::array kScaleByCount{1.0f, 1.15f, 0.92f, 0.62f};  // more goods than three have no room

  Part<Animator> animator{this, ""};
  Part<Node> goodsRow{this, "Card/RewardGroup"};
  Cells<CommonRewardItem> goods{this, "Card/RewardGroup/Item"};
  Part<Button> take{this, "Card/ButtonFree"}, buy{this, "Card/Button"};
  Part<Text> price{this, "Card/Button/Text"}, lockedPrice{this, "Card/ButtonLock/Price"};
  Part<Node> locked{this, "Card/ButtonLock"}, lockedFree{this, "Card/ButtonLock/Free"};
  Part<Node> check{this, "Card/ButtonFinish"};

  void ShowGoods(std::vector<ResData> all) {
    // Keeps the count within the table of scales: four goods are cut to three, which gives 0.62.
    all.resize(std::min(all.size(), kScaleByCount.size() - 1));
    goods.Show(all);
    goodsRow->SetLocalScale(kScaleByCount[goods.size()]);
  }
};

void UIGiftBagLinkController::PrivateAwake() {
  BindClose(close);
  BarLift::WhileShown(*this, {.hidesPlusButtons = true, .hidesShopButton = true});
  // Cards are numbered from 1, and the first missing number ends the search. Their places are
  // noted before anything moves, since UnLockNext needs them later.
  while (auto node = Find(Format("Root/Scene/Picture/RewardItem{0}", {cards_.size() + 1}))) {
    cards_.push_back(node->Add<UIGiftBagLinkItem>());
    cards_.back()->OnTap({this, &UIGiftBagLinkController::Take});
    places_.push_back(node->LocalPosition());
  }
  Model().onChanged += {this, &UIGiftBagLinkController::Refresh};
  Every(1, &UIGiftBagLinkController::Refresh, 1);
}

void UIGiftBagLinkController::OnOpenWindow(const Args&) {
  countDown->SetText(Model().GetActivityLeftTimeString());
  ShowCards();
}

// The cards wait while the reward popup hides them, so that the player sees them move.
void UIGiftBagLinkController::Refresh() {
  countDown->SetText(Model().GetActivityLeftTimeString());
  if (!IsWindowOpened() || isAdvancing_) return;
  // Only a single step within the same run is played as a move, such as from 2 to 3. A jump or a
  // new run is drawn at once.
  const bool isTaken = Model().ActivityId() == shownRun_ && Model().GetCurIndex() - 1 == shownIndex_;
  if (isTaken) cards_.front()->ShowTaken();
  // Nothing is lost by leaving here, as the timer calls again every second and finds the same
  // difference.
  if (UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIPopupReward)) return;
  if (Model().IsOver())
    AnimCloseWindow();
  else if (isTaken)
    Run(UnLockNext());
  else
    ShowCards();
}

void UIGiftBagLinkController::ShowCards() {
  shownRun_ = Model().ActivityId();
  shownIndex_ = Model().GetCurIndex();
  for (std::size_t slot = 0; slot < cards_.size(); ++slot) {
    auto* pack = Model().PackAt(shownIndex_ + static_cast<int>(slot));
    // Slots past the end of the chain have no pack and are hidden.
    cards_[slot]->GetNode()->SetActive(pack);
    if (!pack) continue;
    cards_[slot]->Show(*pack, slot == 0);
    cards_[slot]->Play(slot == 0 ? "loose" : "locked");
  }
}

void UIGiftBagLinkController::Take() {
  // Sends the index on show and not the model's, so a late tap can't take the pack after it.
  if (!isAdvancing_) Model().GetReward(shownIndex_);
}

Task<> UIGiftBagLinkController::UnLockNext() {
  isAdvancing_ = true;
  const auto taken = cards_.front();
  std::rotate(cards_.begin(), cards_.begin() + 1, cards_.end());
  taken->Play("disappear");
  co_await Seconds(kLeaveSeconds);

  taken->GetNode()->SetActive(false);
  taken->GetNode()->SetLocalPosition(places_.back());
  cards_.front()->Play("unlock");
  AudioManager::Instance().PlaySound(kLooseSound);
  // Stops at the first hidden card, at the latest the taken one, now last. With three others the
  // whole move lasts 1 + 3 * 0.2 + 0.5 = 2.1 seconds.
  for (std::size_t slot = 0; slot < cards_.size() && cards_[slot]->GetNode()->Active(); ++slot) {
    MoveTo(cards_[slot]->GetNode(), places_[slot], kMoveSeconds);
    co_await Seconds(kMovesApart);
  }
  co_await Seconds(kSettleSeconds);

  isAdvancing_ = false;
  ShowCards();
  // ShowCards has hidden the card again if no pack is left for the last place.
  if (taken->GetNode()->Active()) taken->Play("appear");
}
