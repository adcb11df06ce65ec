/*
 * Shows the shop's list as a ladder that may lag one step behind the model. Take asks the model to
 * sell; when a taking ends, or a tick finds the list replaced, FollowModel closes the window or
 * runs UnLockNext, which animates the step and then moves shownIndex_ on. entries_, shownIndex_
 * and listOpenedAt_ are a snapshot from the opening, and a different ListOpenedAt in the model
 * means that the snapshot is out of date. Cells are drawn by their distance from shownIndex_.
 */
#include "daily/UIDailyRVController.h"

#include "app/UserData.h"
#include "config/ad/ADConstDefine.h"
#include "config/tables/MergeConfigManager.h"
#include "economy/AdHooks.h"
#include "economy/bar/BarLift.h"
#include "framework/helpers/CommonUtils.h"
#include "merge/info/MergeInfoView.h"
#include "ui/UIManager.h"
#include "ui/popups/UIPopupNoticeController.h"

namespace {

constexpr int kEntriesInSight = 3;
constexpr float kSingleRewardScale = 1.12f;

DailyRVModel& Model() { return DailyRVModel::Instance(); }

}  // namespace

// --- An entry ---

void UIDailyRVItemController::Show(const DailyRVModel::Entry& entry, int distance, Callback<void()> take) {
  const auto goods = UserData::Instance().AfterExchange(CommonUtils::FormatReward(entry.RewardID, entry.Amount));
  rewards.Show(goods, [this](Node& cell, const ResData& reward) { ShowReward(cell, reward); });
  ShowPrice(entry);
  Bind(button, std::move(take));

  constexpr std::string_view kBackgrounds[kEntriesInSight] = {"NormalBG2", "NormalBG1", "NormalBG3"};
  // Distances past the end share the last background: 5 becomes 2, NormalBG3, on a card that is
  // hidden anyway. A negative distance would read before the array; OnItemRender leaves such
  // entries out.
  background->Play(kBackgrounds[std::min(distance, kEntriesInSight - 1)]);
  card->Play(distance < kEntriesInSight ? "normal" : "hide");
  lock->GetNode()->SetActive(distance > 0);
  lock->Play("normal");
  offersVideo_ = distance == 0 && entry.ConsumeType == DailyRVModel::Video;
  RefreshButton();
}

void UIDailyRVItemController::RefreshButton() {
  // While a taking runs the button stays as it is, even if no further video can be played. Entries
  // that are locked or cost something else don't wait for videos.
  const bool waits = offersVideo_ && !Model().IsTaking() && !AdHooks::Instance().canPlay(ADConstDefine::RV_TV_REWARD);
  button->GetNode()->SetActive(!waits);
  waiting->GetNode()->SetActive(waits);
}

void UIDailyRVItemController::ToDone() {
  // Tick keeps refreshing this cell until shownIndex_ moves on. With the flag down, that can't
  // bring up the waiting button on a card that is leaving.
  offersVideo_ = false;
  card->Play("disappear");
}

void UIDailyRVItemController::ToUnLock(int distance) {
  // The distance is the one after the step: 0 loses its lock, 1 changes its background, and 2
  // appears from hiding. The button's state follows later, when the list is rendered again.
  switch (distance) {
    case 0:
      background->Play("BG2");
      Run(CommonUtils::PlayAnimation(lock, "disappear", "", {}, true));
      break;
    case 1: background->Play("BG1"); break;
    default: card->Play("appear");
  }
}

void UIDailyRVItemController::PrivateAwake() {
  Bind(waiting, [] { CommonUtils::OpenCommonConfirmWindow({.DescString = "&key.UI_button_loading_ADS"}); });
  AdHooks::Instance().monitor(*button->GetNode(), ADConstDefine::RV_TV_REWARD, {this, [this] { return offersVideo_; }});
}

void UIDailyRVItemController::ShowReward(Node& cell, const ResData& reward) {
  const auto icon = cell.Find("RewardIcon"), tips = cell.Find("TipsBtn");
  icon->Get<Image>()->SetSprite(UserData::GetResourceIcon(reward.id, UserData::Reward));
  icon->SetLocalScale(rewards.size() == 1 ? kSingleRewardScale : 1);
  cell.Find("Text")->Get<Text>()->SetText(reward.count);

  // Resources have no item row to look up. A null item hides the tips button, as does any type but
  // a box.
  const auto* item =
      UserData::IsResource(reward.id) ? nullptr : MergeConfigManager::Instance().GetItemConfig(reward.id);
  tips->SetActive(item && item->Type == MergeItemType::box);
  Bind(tips->Get<Button>(),
       [reward] { MergeInfoView::Instance().OpenMergeInfo(reward.id, {.isShowGetResource = false}); });
}

void UIDailyRVItemController::ShowPrice(const DailyRVModel::Entry& entry) {
  const bool isVideo = entry.ConsumeType == DailyRVModel::Video;
  const auto price = DailyRVModel::PriceOf(entry);
  buttonColor->SetSprite(isVideo ? "UI/ButtonBlue" : "CoomonAtlas/Common_Button_Green");
  videoIcon->SetActive(isVideo);
  watchText->SetActive(isVideo);
  priceText->GetNode()->SetActive(!isVideo);
  priceIcon->GetNode()->Parent()->SetActive(price.id != 0);
  if (price.id != 0) {
    priceIcon->SetSprite(UserData::GetResourceIcon(price.id, UserData::Small));
    priceText->SetText(price.count);
  } else if (entry.ConsumeType == DailyRVModel::Money) {
    // For money, ConsumeAmount is not a sum but the id of a shop row, whose price the store tells.
    priceText->SetText(StoreHooks::Instance().price(entry.ConsumeAmount));
  } else {
    priceText->SetText("&key.button_free");
  }
}

// --- The window ---

void UIDailyRVController::Open(std::string_view source) {
  UIManager::Instance().OpenWindow(UINameConst::UIDailyRV, {source});
}

bool UIDailyRVController::CanShowUI() {
  // A true answer also starts the cool-down, so ask when the window can open right away.
  if (!Model().Time2PopUpRVShop()) return false;
  Open("Auto");
  return true;
}

void UIDailyRVController::PrivateAwake() {
  BindClose(close);
  list->onItemRender = {this, &UIDailyRVController::OnItemRender};
  Model().onTakeEnded += {this, &UIDailyRVController::FollowModel};
  Every(1, &UIDailyRVController::Tick);
  BarLift::WhileShown(*this, {.hidesPlusButtons = true});  // the player sees what they can pay with
}

void UIDailyRVController::OnOpenWindow(const Args&) {
  // The snapshot comes before SetCount, because OnItemRender indexes entries_ and measures from
  // shownIndex_.
  entries_ = Model().GetCurRVShopList();
  shownIndex_ = Model().CurRvShopElementIdx();
  listOpenedAt_ = Model().ListOpenedAt();
  if (entries_.empty()) return AnimCloseWindow();
  list->SetCount(static_cast<int>(entries_.size()));
  list->ScrollTo(shownIndex_, 0);
  Tick();
}

void UIDailyRVController::Tick() {
  // FollowModel may decline to close during a taking or an unlocking; the next tick then tries
  // again.
  if (IsListOver()) return FollowModel();
  timeLeft->SetText(Model().GetCurRVShopListRestTimeString());
  if (const auto cell = CellAt(shownIndex_)) cell->RefreshButton();
}

void UIDailyRVController::OnItemRender(int index, Node* cell) {
  cell->SetActive(index >= shownIndex_);
  if (!cell->Active()) return;
  cell->GetOrAdd<UIDailyRVItemController>()->Show(*entries_[index], index - shownIndex_,
                                                  {this, [this, index] { Take(index); }});
}

void UIDailyRVController::Take(int index) {
  // Locked entries are bound to Take too, so this check is what stops them from selling. It also
  // refuses a tap while the model is ahead of the ladder or has a new list.
  const bool isOnOffer = index == shownIndex_ && index == Model().CurRvShopElementIdx() && !IsListOver();
  if (isOnOffer && !unlocking_.Running()) Model().TakeOffer();
}

void UIDailyRVController::FollowModel() {
  // This comes before the check for the end, so that the window doesn't close under a running
  // video or animation.
  if (Model().IsTaking() || unlocking_.Running()) return;
  if (IsListOver()) return AnimCloseWindow();
  if (Model().CurRvShopElementIdx() > shownIndex_) unlocking_ = Run(UnLockNext());
}

Task<> UIDailyRVController::UnLockNext() {
  auto comeNearer = [this](int distance) {
    // shownIndex_ still means the entry just taken. If that is 4, distance 0 is entry 5, distance
    // 1 is 6 and distance 2 is 7.
    if (const auto cell = CellAt(shownIndex_ + 1 + distance)) cell->ToUnLock(distance);
  };
  if (const auto taken = CellAt(shownIndex_)) taken->ToDone();
  co_await Seconds(0.5);
  comeNearer(0);
  comeNearer(1);
  if (Model().IsRVShopOpen()) list->ScrollTo(shownIndex_ + 1, 1);
  co_await Seconds(0.3);
  comeNearer(2);
  co_await Seconds(0.25);
  // The waits add up to about a second, in which the list may have been replaced. It is also over
  // when the entry taken was the last.
  if (IsListOver() || !Model().IsRVShopOpen()) co_return AnimCloseWindow();
  // Moved after the animation, so that Refresh hides the taken entry and gives the others their
  // new distances and buttons.
  shownIndex_ = Model().CurRvShopElementIdx();
  list->Refresh();
}

Ref<UIDailyRVItemController> UIDailyRVController::CellAt(int index) const {
  auto* cell = list->CellAt(index);
  // The list may have no cell for an index, so callers check for null.
  return cell ? cell->Get<UIDailyRVItemController>() : nullptr;
}
