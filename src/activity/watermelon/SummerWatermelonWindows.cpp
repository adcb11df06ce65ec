/*
 * Fills the three windows that open over the melon field from SummerWatermelonModel and hands the
 * player's taps back to it. The book is redrawn whole on the model's onChanged, so its lines and
 * cells hold no progress of their own; a cell keeps just the id of its item. Claiming a cell pays
 * at once in the model, and the check for full lines follows when the currency has landed. The
 * parcel works its two packs out of the gift status each time it is asked.
 */
#include "activity/watermelon/SummerWatermelonWindows.h"

#include "app/audio/AudioManager.h"
#include "economy/flights/FlyGameObjectManager.h"

namespace {
constexpr int kNewLevelSound = 1827, kBookSound = 1837, kCartSound = 321;
}

// --- A new size of melon ---

void UISummerWatermelonRewardController::PrivateAwake() {
  BindClose(close);
  BindClose(goOn);
  // The name of the event isn't looked at, so every event in the stage's clips plays this sound.
  stage->onEvent += {this, [](const std::string&) { AudioManager::Instance().PlaySound(kNewLevelSound); }};
}

// Argument 0 is the melon's id, argument 1 the call for when the window has closed. The main
// window waits for that call before its telling goes on.
void UISummerWatermelonRewardController::OnOpenWindow(const Args& args) {
  WhenClosed(args.Get<Callback<void()>>(1));
  auto& item = MergeConfigManager::Instance().MergeItemList.Get(args.Get<int>(0));
  // A negative Next_level marks the end of the chain.
  const bool isLargest = item.Next_level < 0;
  // Pre_level serves as an item id here. The first melon has none (below 1) and the largest plays
  // another clip, so both take their own icon for the melon before.
  before->SetSprite(UserData::GetResourceIcon(isLargest || item.Pre_level < 1 ? item.Id : item.Pre_level));
  melon->SetSprite(UserData::GetResourceIcon(item.Id));
  name->SetTerm(item.Name_key);
  remark->SetTerm(isLargest ? "ui_melon_largest" : "ui_melon_larger");
  stage->Play(isLargest ? "outgrow" : "grow");
  if (isLargest) AudioManager::Instance().PlaySound(kCartSound);
}

// --- The book ---

void IllustratedItemCell::Show(const MergeItem* item) {
  item_ = item->Id;
  const bool isKnown = MergeManager::Instance().IsUnLockMergeItem(item_);
  icon->SetSprite(UserData::GetResourceIcon(item_));
  unknown->SetActive(!isKnown);
  reward->GetNode()->SetActive(SummerWatermelonModel::CanClaimItem(item_));
}

// An empty result means that nothing was paid, and the cell stays as it is. Otherwise
// CheckFinishRewards follows on both ways out: at once if there is nothing to fly, else when the
// flight lands, so that a line's reward doesn't cut in on the cell's.
void IllustratedItemCell::Claim() {
  auto& model = SummerWatermelonModel::Instance();
  const auto paid = model.ClaimItem(item_);
  if (!paid) return;
  AudioManager::Instance().PlaySound(kBookSound);
  motion->Play("claimed");
  const Callback<void()> landed{&model, &SummerWatermelonModel::CheckFinishRewards};
  if (paid->count < 1) return landed();
  const CurrencyFlight flight{.seconds = 0.7, .apart = 0.3, .showNum = false};
  FlyGameObjectManager::Instance().FlyCurrency(paid->id, paid->count, rewardIcon->GetNode()->Position(), flight,
                                               landed);
}

void IllustratedLine::Show(MelonLine line) {
  auto& model = SummerWatermelonModel::Instance();
  const bool isClaimed = model.IsLineClaimed(line);
  cells.Show(model.ItemsOf(line));
  rewards.Show(model.LineRewards(line), [isClaimed](CommonRewardItem& icon, const ResData& reward) {
    icon.Init(reward);
    icon.GetItem("Finish")->SetActive(isClaimed);
  });
  // Claimed is asked first, since a claimed line is full as well; the "full" title is for the time
  // between the two.
  if (isClaimed)
    title->SetTerm("ui_melon_line_claimed");
  else
    title->SetTerm(model.GetLineUnLockProgress(line).IsFull() ? "ui_melon_line_full" : "ui_melon_line");
}

void UIPopupSummerWatermelonlustratedController::PrivateAwake() {
  BindClose(close);
  Bind(tips, [this] {
    const auto below = tips->GetNode()->Find("TipPos")->Position();
    CommonRewardManager::Instance().ShowNormalBoxReward(below, model_.BookRewards());
  });
  model_.onChanged += {this, &UIPopupSummerWatermelonlustratedController::Refresh};
}

// A claim makes the same check only after its currency has landed, so opening the book gives it
// another chance. The cells are drawn first.
void UIPopupSummerWatermelonlustratedController::OnOpenWindow(const Args&) {
  Refresh();
  model_.CheckFinishRewards();
}

void UIPopupSummerWatermelonlustratedController::Refresh() {
  // Once the summer is over the window closes itself, before anything below asks for its lines.
  if (!model_.IsRunning()) return AnimCloseWindow();
  melons->GetOrAdd<IllustratedLine>()->Show(MelonLine::Main);
  treats->GetOrAdd<IllustratedLine>()->Show(MelonLine::Second);
  const auto progress = model_.GetIllustratedProgress();
  bar->SetValue(progress.Part());
  barText->SetText(progress.Text());
  claimed->SetActive(model_.Saved().haveCliamAllReward);
}

// --- The parcel ---

std::vector<Pack> UIPopupSummerWatermelonGiftController::Packs() const {
  auto* package = model_.GetCurrentPackage();
  if (!package) return {};
  // Both start as Bought, and the switch changes only what differs: Lock gives ForSale and Locked,
  // HaveBuy gives Bought and Free, Finish leaves both Bought.
  Pack parcel{.shopId = package->ShopId, .goods = RewardsOf(*package), .state = Pack::Bought};
  Pack gift{.goods = package->FreeGoods(), .state = Pack::Bought};
  switch (model_.GetGiftStatus()) {
    case SummerWatermelonTwoGiftStatus::Lock:
      parcel.state = Pack::ForSale;
      gift.state = Pack::Locked;
      break;
    case SummerWatermelonTwoGiftStatus::HaveBuy: gift.state = Pack::Free; break;
    case SummerWatermelonTwoGiftStatus::Finish: break;
  }
  return {parcel, gift};
}

// Goes by the pack's state, not its index: whatever isn't for sale counts as the free gift. A
// purchase leaves the window open, as the gift can be taken only after it.
void UIPopupSummerWatermelonGiftController::Take(std::size_t, const Pack& pack) {
  if (pack.state == Pack::ForSale) return model_.PurchasePackage();
  model_.TakeFreeGift();
  AnimCloseWindow();
}
