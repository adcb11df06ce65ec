/*
 * Celebrates completed books and themes one after another. DoAllUndoAction takes the next reward
 * from the model and opens its window; when that closes, it is called again, until nothing is due
 * and the held wild cards get their turn. While the window is open, hold_ keeps the paid amounts
 * back, and claiming or closing releases them.
 */
#include "activity/cards/windows/UICardRewardController.h"

#include "activity/cards/CardBookModel.h"
#include "activity/cards/CardUIName.h"
#include "activity/cards/windows/CardViews.h"
#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/events/EventDispatcher.h"
#include "ui/UIManager.h"

namespace {

constexpr double kLockSeconds = 1.5;
constexpr int kFanfareSound = 303;

bool IsCelebrating() {
  auto* window = UIManager::Instance().GetUIWindow<UICardRewardController>();
  return window && window->IsWindowOpened();
}

}  // namespace

// When the visit ends, what is still due waits in the save for the next.
bool UICardRewardController::DoAllUndoAction() {
  // A call during a celebration can be dropped, because closing the window looks for the next
  // reward anyway.
  if (IsCelebrating() || SceneFsm::Instance().GetCurrSceneType() == StatusType::BackLogin) return false;
  const auto completed = CardBookModel::Instance().CollectNextReward();
  if (!completed) return CardBookModel::Instance().ExchangeHeldWildCards();
  auto& windows = UIManager::Instance();
  // The result holds either a theme or a book, and each has its own window template, chosen by the
  // theme.
  if (auto* theme = std::get_if<CardBookThemeState>(&*completed))
    return windows.OpenWindow(theme->GetCardUIName(CardUIName::UICardRewardTheme), {*theme}) != nullptr;
  const auto book = std::get<CardBookCardBookState>(*completed);
  return windows.OpenWindow(book.Theme().GetCardUIName(CardUIName::UICardRewardBook), {book}) != nullptr;
}

void UICardRewardController::PrivateAwake() {
  isPlayDefaultAudio = false;
  Bind(claim, &UICardRewardController::Claim);
}

void UICardRewardController::OnOpenWindow(const Args& args) {
  // The order matters: the hold is released before others are told to update, and the next reward
  // comes last, as it may take a new hold.
  WhenClosed({this, [this] {
                hold_ = nullptr;
                EventDispatcher::DispatchEvent(EventEnum::UserDataUpdate);
                DoAllUndoAction();
              }});
  if (args.at(0).Is<CardBookThemeState>())
    Show(args.Get<CardBookThemeState>(0));
  else
    Show(args.Get<CardBookCardBookState>(0));
  AudioManager::Instance().PlaySound(kFanfareSound);
  Run(AllowClaim());
}

template <class BookOrTheme> void UICardRewardController::Show(BookOrTheme completed) {
  cover->SetSprite(completed.GetIconSprite());
  name->SetText(TermOf(completed.Config().Name));
  // The icons and the hold use the same list after the exchange, so the amounts held back are
  // those shown.
  const auto paid = UserData::Instance().AfterExchange(completed.CompletedReward());
  rewards.Show(paid, [](CommonRewardItem& item, const ResData& reward) { item.Init(reward); });
  hold_ = CurrencyGroupManager::Instance().HoldBack(paid);
}

Task<> UICardRewardController::AllowClaim() {
  // Claiming is locked for the first 1.5 seconds, so a tap meant for the previous window doesn't
  // skip this one.
  co_await Seconds(kLockSeconds);
  canClaim_ = true;
}

void UICardRewardController::Claim() {
  if (!canClaim_) return;
  // Cleared at once, so that a second tap during the closing animation can't send the rewards
  // flying again.
  canClaim_ = false;
  claim->GetNode()->SetActive(false);
  hold_ = nullptr;
  // Refreshing the rewards and showing cached ones is left to the callback handed to the flight,
  // not done at the tap.
  FlyGameObjectManager::Instance().FlyObject(std::vector(rewards.begin(), rewards.end()), [] {
    EventDispatcher::Instance().DispatchEventImmediately(EventEnum::MERGE_REWARD_REFRESH);
    CommonRewardManager::Instance().PopupCacheReward();
  });
  AnimCloseWindow();
}
