/*
 * Turns the money recorded as spent into a single gift of diamonds and then plays the opening
 * story. Welcome opens the window and waits first for the saved flag, which OnConfirm sets, and
 * then for a signal that both share, passed as the window's first argument. OnConfirm completes it
 * when the diamonds have landed, or at once if there are none.
 */
#include "daily/UIPopupWelcomeBackController.h"

#include "app/UserData.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"
#include "ui/guide/StoryHooks.h"

namespace {

auto& IsSettled() { return StorageManager::Instance().GetStorage<StorageHome>().getAdaptReward; }
std::uint64_t CentsSpent() { return StorageManager::Instance().GetStorage<StorageCommon>().revenueUSDCents; }

}  // namespace

Task<bool> UIPopupWelcomeBackController::Welcome() {
  // Without spending the matter is settled for good, and no window opens.
  if (CentsSpent() == 0) IsSettled() = true;
  if (IsSettled()) co_return false;
  const Signal landed;
  if (!UIManager::Instance().OpenWindow(UINameConst::UIPopupWelcomeBack, {landed})) co_return false;
  auto confirmed = Until([] { return IsSettled()(); });
  co_await confirmed;
  {
    // Keeps input out between the confirmation and the landing.
    const InputBlock block;
    co_await landed;
  }
  co_await PlayMovie(StoryMovieTrigger::FirstEnterGame);
  co_await PlayStory(StoryTrigger::StoryMovieEnd, "10001");
  Tutorial().Trigger(GuideTriggerPosition::StoryEnd, "10100100000");
  co_return true;
}

int UIPopupWelcomeBackController::ExtraDiamonds() {
  auto& numbers = GlobalConfigManager::Instance();
  const float dollars = static_cast<float>(CentsSpent()) / 100;
  // Rounded up, then capped: 99 cents at 10 diamonds a dollar make 9.9, so 10, unless the limit is
  // lower.
  const float earned = std::ceil(dollars * static_cast<float>(numbers.GetNumValue("adaptDiamondValue")));
  return static_cast<int>(std::min(earned, static_cast<float>(numbers.GetNumValue("adaptDiamondLimitMax"))));
}

void UIPopupWelcomeBackController::PrivateAwake() {
  Bind(confirm, &UIPopupWelcomeBackController::OnConfirm);
  if (const int diamonds = ExtraDiamonds(); diamonds > 0)
    cards.Show(std::array{ResData{ResourceId::Diamond, diamonds}});
}

void UIPopupWelcomeBackController::OnConfirm() {
  // Read before the flag is set; on a second tap it is false, and nothing is paid again.
  const bool isDue = !IsSettled() && cards.size() > 0;
  IsSettled() = true;
  if (isDue) {
    const auto gift = cards[0].Reward();
    UserData::Instance().AddRes(gift, ItemChangeReason::RecallReward);
    // The lambda holds its own copy of the signal, since the window is closed below while the
    // diamonds may still be flying.
    FlyGameObjectManager::Instance().FlyCurrency(gift.id, gift.count, cards[0].IconPosition(),
                                                 [landed = landed_] { landed.Complete(); });
  } else {
    landed_.Complete();
  }
  // Saved after both changes, so the flag and the diamonds are written together.
  StorageManager::Instance().SaveToLocal();
  CloseWindowWithinUIMgr(true);
}
