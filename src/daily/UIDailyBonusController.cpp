/*
 * Draws the daily bonus window from the model and claims the day that is due. RefreshUI reads the
 * state of the days and their total, and pushes both into the day and chest cells. A tap on a day
 * travels as an event, so the day, the claim button and the close button all end in OnGetReward,
 * which reads the model again before it starts Claim. Claim plays the flight first, then has the
 * model pay, and the window closes from the model's callback. PrivateAwake must collect the cells
 * before the first RefreshUI, which indexes them.
 */
#include "daily/UIDailyBonusController.h"

#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "config/ad/AdConfigHandle.h"
#include "engine/scene/Layout.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/UIManager.h"

namespace {
constexpr int kChests = 4;
constexpr float kBubbleSeconds = 3;
constexpr float kBubbleOverhang = 90;  // beyond the ends of the row of chests
}  // namespace

// --- A day ---

void DailyBonusItem::Show(int day, DailyBonusModel::BonusState state) {
  isLastDay_ = day == DailyBonusModel::DailyDays;
  dayNumber->SetText(day);
  // Without a row, or with one that lists no items, icon and count keep what they had. Of several
  // gifts the first is shown.
  if (auto* row = AdConfigHandle::GetDailyBonus(day); row && !row->ItemId.empty()) {
    const auto gifts = UserData::Instance().AfterExchange(CommonUtils::FormatReward(row->ItemId, row->ItemNum));
    icon->SetSprite(UserData::GetResourceIcon(gifts.at(0).id, UserData::Big));
    count->SetText(gifts.at(0).count);
  }
  ShowClaimed(state == DailyBonusModel::Claimed);
  today->SetActive(state == DailyBonusModel::CanClaim);
  current->interactable = state == DailyBonusModel::CanClaim;
  pigeon->Set(isLastDay_ ? "normal2" : "normal1", true);
}

Task<> DailyBonusItem::FlyOff() {
  dayWord->SetActive(false);
  dayNumber->GetNode()->SetActive(false);
  const auto* flight = isLastDay_ ? "work2" : "work1";
  pigeon->Set(flight, false);
  AudioManager::Instance().PlaySound("sfx_pigeon");
  // The pigeon sits under Current, which ShowClaimed switches off, so the wait has to cover the
  // whole flight or the bird would vanish midway.
  co_await Seconds(pigeon->Length(flight));
  ShowClaimed(true);
}

void DailyBonusItem::PrivateAwake() {
  // The event carries no day: the window claims the one it finds claimable itself.
  Bind(current, [] { EventDispatcher::Instance().DispatchEventImmediately(EventEnum::DAILY_BONUS_GET_REWARD); });
}

void DailyBonusItem::ShowClaimed(bool isClaimed) {
  finish->SetActive(isClaimed);
  current->GetNode()->SetActive(!isClaimed);
  dayWord->SetActive(!isClaimed);
  dayNumber->GetNode()->SetActive(!isClaimed);
}

// --- A chest ---

void DailyBonusBoxItem::Show(const DailyBonusModel::Chest& chest, bool isOpen) {
  day->SetText(chest.Day);
  closed->GetNode()->SetActive(!isOpen);
  opened->SetActive(isOpen);
  const auto contents = UserData::Instance().AfterExchange(CommonUtils::FormatReward(chest.ItemId, chest.ItemNum));
  rewards.Show(contents, [](Node& cell, const ResData& reward) {
    cell.Get<Image>()->SetSprite(UserData::GetResourceIcon(reward.id, UserData::Small));
    cell.Find("Text")->Get<Text>()->SetText(reward.count);
  });
}

Task<> DailyBonusBoxItem::ShowBubble() {
  bubble->SetActive(true);
  KeepBubbleOnTheSheet();
  if (closed->Running()) closed->Play("hint");
  co_await Seconds(kBubbleSeconds);
  bubble->SetActive(false);
  // Asked again, because a RefreshUI during the wait may have opened the chest and switched the
  // closed one off.
  if (closed->Running()) closed->Play("normal");
}

// A wide bubble moves aside, and its arrow stays over the chest.
void DailyBonusBoxItem::KeepBubbleOnTheSheet() {
  // The rewards can change the bubble's width, so the layout is settled before Size is read.
  Layout::RebuildNow(bubble.get());
  const float rightEdge = GetNode()->AnchoredPosition().x + bubble->Size().x / 2;
  // Both x values count from the row's left end. With a row of 600, a chest at 600 and a bubble of
  // 300, the right edge is 750 and the limit 690, so the bubble moves 60 left and its arrow 60
  // right. A bubble that fits gives 0, which also undoes an earlier shift.
  const float tooFar = std::max(0.0f, rightEdge - GetNode()->Parent()->Size().x - kBubbleOverhang);
  const auto arrow = bubble->Find("Arrow");
  bubble->SetAnchoredPosition({-tooFar, bubble->AnchoredPosition().y});
  arrow->SetAnchoredPosition({tooFar, arrow->AnchoredPosition().y});
}

// --- The window ---

bool UIDailyBonusController::CanShowUI() {
  // This opens the window as well as answering, so call it when the window may really appear.
  if (!DailyBonusModel::Instance().CheckIsHaveCanClaim()) return false;
  UIManager::Instance().OpenWindow(UINameConst::UIDailyBonus);
  return true;
}

void UIDailyBonusController::PrivateAwake() {
  Bind(close, &UIDailyBonusController::OnBtnClose);
  Bind(claim, &UIDailyBonusController::OnGetReward);
  EventDispatcher::Instance().AddEventListener(EventEnum::DAILY_BONUS_GET_REWARD,
                                               {this, &UIDailyBonusController::OnGetReward});
  for (int day = 1; day <= DailyBonusModel::DailyDays; ++day)
    days_.push_back(week->Find("Day" + std::to_string(day))->GetOrAdd<DailyBonusItem>());
  for (int id = 1; id <= kChests; ++id) {
    const auto chest = chestRow->Find("Reward" + std::to_string(id))->GetOrAdd<DailyBonusBoxItem>();
    chests_.push_back(chest);
    Bind(chest->Get<Button>(), [this, chest] {
      // One handle serves all chests: while a bubble is up, taps on any chest are ignored.
      if (!bubble_.Running()) bubble_ = Run(chest->ShowBubble());
    });
  }
  RefreshUI();
}

void UIDailyBonusController::RefreshUI() {
  auto& model = DailyBonusModel::Instance();
  claimableDay_ = 0;
  for (int day = 1; day <= DailyBonusModel::DailyDays; ++day) {
    const auto state = model.GetDailyBonusState(day);
    if (state == DailyBonusModel::CanClaim) claimableDay_ = day;
    days_[day - 1]->Show(day, state);
  }
  claim->GetNode()->SetActive(claimableDay_ != 0);

  // At least 1, since the length divides below and an empty configuration could give 0.
  const int length = std::max(DailyBonusModel::RoundLength(), 1);
  // The bar starts over with each round: with a length of 28 and 30 days in total, 2 are reached,
  // the bar stands at 2/28 and a chest of day 7 is closed.
  const int reached = model.TotalDays() % length;
  auto partOf = [length](int day) { return static_cast<float>(day) / static_cast<float>(length); };
  total->SetText(model.TotalDays());
  bar->SetValue(partOf(reached));
  for (int id = 1; id <= kChests; ++id) {
    const auto* row = AdConfigHandle::GetDailyBonusChest().Find(id);
    if (!row) continue;
    chests_[id - 1]->Show(*row, reached >= row->Day);
    chests_[id - 1]->GetNode()->SetAnchoredPosition({chestRow->Size().x * partOf(row->Day), 0});
  }
}

void UIDailyBonusController::OnBtnClose() {
  // With a reward due, this starts the claim and claimableDay_ stays set, so the window remains
  // until Claim closes it. With nothing due it closes at once.
  OnGetReward();
  if (claimableDay_ == 0) AnimCloseWindow();
}

void UIDailyBonusController::OnGetReward() {
  if (isClaiming_) return;
  RefreshUI();  // the server may have told another day meanwhile
  if (claimableDay_ == 0) return;
  // Set before the flight starts, so a second tap while the pigeon is in the air can't claim the
  // day twice.
  isClaiming_ = true;
  Run(Claim(claimableDay_));
}

Task<> UIDailyBonusController::Claim(int day) {
  co_await days_[day - 1]->FlyOff();
  DailyBonusModel::Instance().ClaimBonus(day, 1, {this, [this] { AnimCloseWindow(); }});
  RefreshUI();
}
