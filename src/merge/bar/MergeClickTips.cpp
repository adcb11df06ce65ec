/*
 * Runs the bar below the merge board that describes the selected item and offers what can be done
 * with it: start, speed up, open, sell, discard, undo. A selection event sets index_ and id_, and
 * Refresh() derives the rest from them: it asks MergeDeals for the current deal and redraws
 * buttons, foods and texts. It runs again each second and after each deed, so the state shown can
 * lag behind the board by a moment. Deeds therefore check the item or the deal afresh, and
 * HasJustActed() swallows the second half of a double tap.
 */
#include "merge/bar/MergeClickTips.h"

#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "app/localisation/LocalizationManager.h"
#include "config/ad/ADConstDefine.h"
#include "economy/AdHooks.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/level/ExperenceModel.h"
#include "economy/shortage/BuyResourceManager.h"
#include "engine/scene/Template.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/time/TimeUtils.h"
#include "merge/MergeConfirm.h"
#include "merge/MergeMainController.h"
#include "merge/info/ItemFacts.h"
#include "merge/info/MergeInfoView.h"
#include "ui/UINameConst.h"
#include "ui/guide/Guide.h"
#include "ui/popups/UIPopupNoticeController.h"

namespace {

constexpr int kSoundSell = 19, kSoundPaid = 17, kSoundShort = 32, kSoundDiscard = 33;

std::string Say(std::string_view key, const Args& values = {}) {
  return LocalizationManager::Instance().GetLocalizedStringWithFormats(key, values);
}

void Show(const Ref<Component>& part, bool isShown) { part->GetNode()->SetActive(isShown); }

// While one of these tutorial steps is on, a speed-up costs nothing. Webs and bubbles keep their
// price even then.
bool IsOnTheHouse(const Deal& deal) {
  using enum GuideTargetType;
  return deal.kind != Deal::Web && deal.kind != Deal::Bubble &&
         std::ranges::any_of(std::array{BoxSpeedUp, CdProductSpeedUp, ChoseCdProduct},
                             [](auto step) { return Tutorial().IsTargetTypeGuide(step); });
}

// For the shop's analytics.
std::string_view ShortageOf(Deal::Kind kind) {
  // The default takes in bubbles as well as the waits of producers.
  switch (kind) {
    case Deal::Web: return "diamond_lack_spider";
    case Deal::Opening: return "diamond_lack_box_cd";
    default: return "diamond_lack_building_cd";
  }
}

}  // namespace

// Pays for a video from the subject that BindVideo() described, when the callback of that time is
// no longer there. Objects can't be compared any more, so the id has to match: if another kind of
// item lies in the cell, or none, nothing is paid.
void MergeClickTips::PayVideoLate(const Json& subject) {
  const int cell = subject["cell"].Get<int>(-1);
  const auto item = MergeManager::Instance().GetBoardItem(cell, kBoard);
  if (item && item->id == subject["item"].Get<int>()) MergeDeals(kBoard).WatchedVideo(cell);
}

void MergeClickTips::PrivateAwake() {
  Bind(tips, &MergeClickTips::OnClickTipsBtn);
  Bind(speed, &MergeClickTips::OnClickSpeed);
  // The double tap is checked here and not in OnClickTime(), which OnSelectGrid() also calls for a
  // second tap on the board.
  Bind(start, [this] {
    if (!HasJustActed()) OnClickTime();
  });
  Bind(thumbtack, [this] { Ask(UINameConst::UIPopupThumbtack, &MergeClickTips::Thumbtack); });
  Bind(sell, &MergeClickTips::OnClickSell);
  Bind(discard, &MergeClickTips::OnClickSell);
  Bind(undo, &MergeClickTips::UndoOperate);
  BindVideo(clockVideo, ADConstDefine::RV_BULIDING_CD, false);
  BindVideo(bubbleVideo, ADConstDefine::RV_BUBBLE_OPEN, true);
  RegisterGuideTargets();
  EventDispatcher::Instance().AddEventListener(EventEnum::MERGE_BORAD_SELECTED_GRID,
                                               {this, &MergeClickTips::OnSelectGrid});
  Every(1, &MergeClickTips::Refresh, 1);
  Refresh();
}

// The game may have ended during a video.
void MergeClickTips::Start() { boards_.ResumAllCdTime(kBoard); }

// A step of the tutorial may begin after the selection that led to it.
void MergeClickTips::Update() {
  // Compares with the isFree_ of the last Refresh(), so the bar is redrawn when the answer changes
  // and not in every frame.
  if (deal_.price > 0 && isFree_ != IsOnTheHouse(deal_)) Refresh();
}

// The timers are resumed first, as the grids and the bar are redrawn from them.
void MergeClickTips::OnPause(bool paused) {
  if (paused) return;
  boards_.ResumAllCdTime(kBoard);
  Board().RefreshGridsStatus();
  Refresh();
}

// No bubble bursts while the player watches, and the video counts whatever becomes of this bar meanwhile.
void MergeClickTips::BindVideo(const Ref<Button>& button, std::string_view placement, bool isForBubble) {
  // Both video buttons are bound to the same bar; the last condition gives bubbles to one and
  // timed items to the other, so they are never offered together.
  auto isOffered = [this, isForBubble] {
    return deal_.hasVideo && deal_.seconds > 0 && isForBubble == (deal_.kind == Deal::Bubble);
  };
  struct Subject {
    int cell = -1;
    MergeManager::ItemPtr item;
    Deal::Kind kind = {};
  };
  // Shared by the three callbacks and kept alive by them, so what was being sped up is still known
  // if the bar goes away during the video.
  const auto subject = std::make_shared<Subject>();
  auto begin = [this, subject] {
    *subject = {.cell = index_, .item = Selected(), .kind = deal_.kind};
    boards_.PauseAllCdTime(kBoard);
  };
  // Holds a Ref to the bar, which is tested before use, where the other callbacks are bound to
  // `this`.
  auto end = [bar = Ref<MergeClickTips>(this), subject](bool isWatched) {
    auto& boards = MergeManager::Instance();
    // Empties the subject, so that a second call would find no item and pay nothing.
    const auto [cell, item, kind] = std::exchange(*subject, {});
    // Compares the item itself, not its id: an equal item that has since come to the cell doesn't
    // get the reward.
    const bool counts = isWatched && item && item == boards.GetBoardItem(cell, kBoard);
    if (counts) MergeDeals(kBoard).WatchedVideo(cell);
    // Must run for a video that was broken off too, or the board's timers would stay paused. The
    // reward is booked before, while they still stand.
    boards.ResumAllCdTime(kBoard);
    if (counts && bar && bar->index_ == cell) bar->ShowDone(kind);
  };
  auto describe = [subject] {
    return Json(Json::Object{{"cell", subject->cell}, {"item", subject->item ? subject->item->id() : 0}});
  };
  RewardedButton::Create(button, {.placement = std::string(placement),
                                  .onResult = end,
                                  .check = {this, isOffered},
                                  .onClick = {this, begin},
                                  .outer_reward = true,
                                  .subject = describe});
}

void MergeClickTips::RegisterGuideTargets() {
  using enum GuideTargetType;
  // One button serves two steps: speeding up a box and speeding up a producer.
  for (auto [type, button] : {std::pair{BoxOpen, &start}, {BoxSpeedUp, &speed}, {CdProductSpeedUp, &speed}})
    Tutorial().RegisterTarget(type, (*button)->GetNode(), {.topLayers = {(*button)->GetNode()}});
  Tutorial().RegisterTarget(ClickInfoButton, tips->GetNode(), {.topLayers = {GetNode()}});
}

// Takes the cell and item id from the first datum and the board from the second; events of other
// boards are ignored. An id of 0 or less means that nothing is selected.
void MergeClickTips::OnSelectGrid(const BaseEvent& event) {
  constexpr int kStartsByTapFromLevel = 3;
  if (event.datas.Get<int>(1, -1) != kBoard) return;
  const auto [index, id] = event.datas.Get<std::pair<int, int>>(0);
  // Has to be worked out before index_ and id_ are overwritten below.
  const bool isAgain = index > 0 && index == index_ && id == id_;
  index_ = id > 0 ? index : -1;
  id_ = id;
  // Forgets the old deal, or Refresh() would take the change from an opening box to another item
  // for the end of that opening, and finish the tutorial step.
  deal_ = {};
  // A sale can be undone until the next selection.
  sale_.reset();
  if (isAgain && deals_.CanStart(index) && ExperenceModel::Instance().GetLevel() >= kStartsByTapFromLevel)
    return OnClickTime();
  Refresh();
  // Comes after Refresh(), which is what fills deal_ in for the new selection.
  if (deal_.kind == Deal::Bubble) GameBIManager::Instance().SendGameEvent(GameEventType::GameEventBubbleView);
  for (auto& food : foods) ScaleTo(food->Find("icon").get(), 1.4f, 0.2).SetLoops(2, Tween::Yoyo);
}

// --- Showing ---

const MergeItem* MergeClickTips::Row() const {
  // Gives no row once the item in the cell is gone or has another id than the one selected, nor
  // for a box as IsBox() tells it. Callers take null as nothing selected.
  auto item = Selected();
  return item && item->id == id_ && !boards_.IsBox(*item) ? boards_.Row(*item) : nullptr;
}

MergeBoard& MergeClickTips::Board() const { return GetNode()->GetInParents<MergeMainController>()->Board(); }

Ref<MergeBoardItem> MergeClickTips::SelectedView() const { return Board().GetGridByIndex(index_)->board; }

// Drops a selection that no longer holds, then fetches the deal and redraws. The texts come last
// because ShowTitle() looks at which buttons and foods are visible.
void MergeClickTips::Refresh() {
  auto* row = Row();
  if (!row) index_ = id_ = -1;
  // Keeps the kind from the last time, so that an opening which ran out while the box stayed
  // selected is noticed below and moves the tutorial on.
  const bool wasOpening = std::exchange(deal_, deals_.DealAt(index_)).kind == Deal::Opening;
  isFree_ = IsOnTheHouse(deal_);
  RefreshButtons(row);
  RefreshFoods(row);
  RefreshTexts(row);
  if (row && wasOpening && deal_.kind != Deal::Opening) {
    Tutorial().FinishCurrent(GuideTargetType::BoxSpeedUp);
    Tutorial().CheckBoard();
  }
}

void MergeClickTips::RefreshTexts(const MergeItem* row) {
  // A bubble keeps the clock even when its seconds have run out; the time beside the label is then
  // blank.
  const bool isTimed = deal_.seconds > 0 || deal_.kind == Deal::Bubble;
  const bool isFrenzy = row && row->Energy_frenzy && EnergyTorrentModel::Instance().IsOpen();
  frenzy->SetActive(isFrenzy);
  title->GetNode()->Parent()->SetActive(row);
  Show(content, !isTimed);
  clock->SetActive(isTimed);
  if (row) ShowTitle(*row);
  content->color = Look::Color(isFrenzy ? "plum" : "bark");
  const auto* nothingSelected = sale_ ? "&key.UI_info_text2" : "&key.UI_info_text1";
  content->SetText(row ? Hint(*row) : nothingSelected);
  clockLabel->SetText(deal_.kind == Deal::Bubble ? "&key.item_note_text45" : "&key.item_note_text31");
  clockTime->SetText(deal_.seconds > 0 ? TimeUtils::GetTimeString(deal_.seconds) : "");

  const bool isTool = row && MergeRules::IsTool(row->Type);
  uses->SetActive(isTool);
  if (isTool) usesCount->SetText(std::max(1, Selected()->boosterFactor()));
}

// Beside several buttons there is room for the name alone, and so it is for a long name beside one.
void MergeClickTips::ShowTitle(const MergeItem& row) {
  constexpr float kWidestBesideButton = 360;  // it then shrinks to four fifths
  // The long form is set first, since its width can only be measured once it is in the label.
  title->SetText(Say(row.Name_key) + " <size=24>· " + Say("UI_item_level_value", {row.Level}) + "</size>");
  const auto isShown = [](const Part<Button>* button) { return (*button)->GetNode()->Active(); };
  const bool isCrowded = foodGroup->Active() || isShown(&clockVideo) || isShown(&bubbleVideo);
  const bool hasButton = std::ranges::any_of(std::array{&sell, &discard, &start, &speed}, isShown);
  if (isCrowded || (hasButton && title->PreferredSize().x > kWidestBesideButton)) title->SetText(Say(row.Name_key));
}

// The first case that fits wins, so the order matters: a web hides what the item underneath could
// do, and the plain description comes only when no state of the item has more to say.
std::string MergeClickTips::Hint(const MergeItem& row) const {
  const auto cost = MergeConfigManager::Instance().GetActiveCostType(row.Id);
  if (deal_.kind == Deal::Web) return "&key.item_note_text13";
  if (row.Type == MergeItemType::box && Selected()->productCount > 0) return "&key.item_note_text49";
  if (deal_.kind == Deal::Closed && cost == ActiveCostType::time_inactive && !deals_.CanStart(index_))
    return "&key.item_note_text32";
  if (deal_.kind != Deal::Closed && cost != ActiveCostType::none)
    return row.Next_level < 1 ? "&key.item_note_text12" : "&key.item_note_text11";
  const auto description = ItemFacts::Description(row);
  return description.empty() ? "&key.UI_info_text1" : description;
}

// Without a row Refresh() has set index_ to -1. The reads of `row` behind canSell and canStart
// rely on both being false for that index.
void MergeClickTips::RefreshButtons(const MergeItem* row) {
  const bool isBubble = deal_.kind == Deal::Bubble, isBursting = isBubble && deal_.seconds < 1;
  const bool canSell = deals_.CanSell(index_), canStart = deals_.CanStart(index_);
  Show(tips, row && !isBubble);
  Show(thumbtack, isBubble && !isBursting);
  Show(speed, deal_.price > 0 && !isBursting);
  Show(start, canStart);
  // An item worth coins is sold and one worth none is discarded, so at most one of these two
  // shows; both lead to OnClickSell().
  Show(sell, canSell && row->Sold_gold > 0);
  Show(discard, canSell && row->Sold_gold < 1);
  Show(undo, sale_.has_value());
  for (auto* video : {&clockVideo, &bubbleVideo}) (*video)->Get<RewardedButton>()->Refresh();

  const bool opens = isBubble || deal_.kind == Deal::Closed;
  const auto* deed = opens ? "&key.button_open" : "&key.button_speedup";
  speedLabel->SetText(deal_.kind == Deal::Web ? "&key.button_unlock" : deed);
  speedPrice->SetText(isFree_ ? 0 : deal_.price);
  if (canSell) sellPrice->SetText(row->Sold_gold);
  if (canStart) startTime->SetText(std::to_string(row->Active_cost[1]) + " " + Say("UI_common_time_min"));
  if (!deal_.hasVideo || isBubble) return;
  // Rounds the remaining time up to whole videos and adds those already watched. With 3000 seconds
  // left, 1800 a video and one watched, it is 1 + 2999 / 1800 + 1 = 3, shown as 1/3. Subtracting
  // one first keeps exactly 1800 seconds at one video.
  const int watched = Selected()->playRvNum, needed = watched + (deal_.seconds - 1) / deal_.videoSeconds + 1;
  Show(videoCount, needed > 1);
  videoIcon->SetAnchoredPosition({0, needed > 1 ? 20.0f : 7});
  videoCount->SetText(Format("{0}/{1}", {watched, needed}));
}

// Shows what the item still has to be fed, with a tick on foods it was given. Once it has eaten
// everything, or has no deal, the empty list hides the whole group.
void MergeClickTips::RefreshFoods(const MergeItem* row) {
  const bool isHungry = row && deal_.kind != Deal::None && !boards_.IsEatAllFood(*Selected());
  foods.Show(isHungry ? row->Produce_cost : ListColumn<int>(), [this](Node& cell, int food) {
    cell.Find("icon")->Get<Image>()->SetSprite(UserData::GetResourceIcon(food));
    cell.Find("Finish")->SetActive(boards_.IsBuildEat(*Selected(), food));
    // Captures the food's id by value, so the button doesn't depend on the row or the selection
    // later.
    Bind(cell.Get<Button>(), [food] { MergeInfoView::Instance().OpenMergeInfo(food); });
  });
  foodGroup->SetActive(foods.size() > 0);
}

// --- Doing ---

// After a deed another button stands under the finger: a double tap must not press that one too.
bool MergeClickTips::HasJustActed() const { return Clock::Time() - actedAt_ < 0.8; }

void MergeClickTips::OnClickTipsBtn() {
  auto* row = Row();
  if (!row) return;
  Tutorial().FinishCurrent(GuideTargetType::ClickInfoButton);
  const bool hasSource = row->Produce_cost.size() < 2 && row->SubType != SubType::Matreshkas;
  MergeInfoView::Instance().OpenMergeInfo(row->Id, {.isShowGetResource = hasSource});
}

// Asks for the deal anew and compares it with the one on show. If the kind changed or there is no
// price left, the bar is brought up to date and nothing is charged.
void MergeClickTips::OnClickSpeed() {
  if (HasJustActed()) return;
  const auto deal = deals_.DealAt(index_);
  // The wait may have ended since the bar showed it.
  if (deal.kind != deal_.kind || deal.price < 1) return Refresh();
  const bool isPaid = deals_.Buy(index_, isFree_);
  if (isPaid)
    ShowDone(deal.kind);
  else
    BuyResourceManager::Instance().TryShowBuyResource(ResourceId::Diamond, deal.price, ShortageOf(deal.kind));
  AudioManager::Instance().PlaySound(isPaid ? kSoundPaid : kSoundShort);
}

// Common end of a paid deed and of a watched video. The animation is played before Refresh(),
// which may drop the selection and with it the view's index.
void MergeClickTips::ShowDone(Deal::Kind kind) {
  actedAt_ = Clock::Time();
  if (auto view = SelectedView()) {
    if (kind == Deal::Bubble) view->PlayBubbleOpened();
    kind == Deal::Web || kind == Deal::Bubble ? view->PlayAnimator("Lock_Open") : view->PlaySpeedUpAnimator();
  }
  for (auto step : {GuideTargetType::BoxSpeedUp, GuideTargetType::CdProductSpeedUp}) Tutorial().FinishCurrent(step);
  Tutorial().CheckBoard();
  Refresh();
}

void MergeClickTips::OnClickTime() {
  deals_.Start(index_);
  AudioManager::Instance().PlaySound("sfx_box_open");
  actedAt_ = Clock::Time();
  // Until the tutorial for opening is finished, the start completes its step and tries to lead on
  // to speeding up; the state is saved if that part was triggered.
  if (auto& tutorial = Tutorial(); !tutorial.isFinished(GuideTriggerPosition::BoxOpen)) {
    tutorial.FinishCurrent(GuideTargetType::BoxOpen);
    if (tutorial.Trigger(GuideTriggerPosition::BoxSpeedUp)) tutorial.SaveCurrentStorage();
  }
  Refresh();
}

// A yes counts for the item that was asked about, if that is still the selected one.
void MergeClickTips::Ask(std::string_view window, void (MergeClickTips::*deed)()) {
  // Remembers both item and id, because the same object could carry another id by the time the
  // player answers.
  auto confirmed = [this, deed, item = Selected(), id = id_] {
    if (item == Selected() && id == id_) (this->*deed)();
  };
  MergeConfirmController::Ask(window, id_, 0, {this, confirmed});
}

void MergeClickTips::Thumbtack() {
  if (auto view = SelectedView()) view->BubbleBreak();
}

void MergeClickTips::OnClickSell() {
  auto* row = Row();
  if (!row || HasJustActed()) return;
  row->Sold_confirm ? Ask(UINameConst::UIPopupMergeWarning, &MergeClickTips::SellItem) : SellItem();
}

// sale_ must be set before Refresh(), which shows the undo button by it. If nothing was sold, the
// bar is only redrawn, without a sound.
void MergeClickTips::SellItem() {
  sale_ = deals_.Sell(index_);
  Refresh();
  if (!sale_) return;
  actedAt_ = Clock::Time();
  AudioManager::Instance().PlaySound(sale_->coins > 0 ? kSoundSell : kSoundDiscard);
  // The coins start from the cell stored in the sale, as Refresh() may have cleared index_ by now.
  if (sale_->coins > 0)
    FlyGameObjectManager::Instance().FlyCurrency(ResourceId::Coin, sale_->coins, Board().IndexToPosition(sale_->index));
}

void MergeClickTips::UndoOperate() {
  if (!sale_ || HasJustActed()) return;
  // A copy, because sale_ is emptied before the index and the item are used below.
  const auto sale = *sale_;
  // When the coins to pay back are lacking, sale_ is kept and the player can try again. Otherwise
  // the item returns to its cell and is selected there, or it flies to the reward box.
  const auto undone = deals_.Undo(sale);
  if (undone == MergeDeals::Undone::NoCoins)
    return CommonUtils::OpenCommonConfirmWindow({.DescString = "&key.ui_sell_withdraw_desc"});
  sale_.reset();
  actedAt_ = Clock::Time();
  if (undone == MergeDeals::Undone::OnBoard) return Board().SelectFocus(sale.index);
  FlyGameObjectManager::Instance().FlyToRewardBox(sale.item->id, undo->GetNode()->Position(),
                                                  {.toScale = 0.7f, .trail = true});
  Refresh();
}
