/*
 * Opens the windows around a mini game by the path of their template and turns what the player
 * does in them into events on the EventBus. The story closes through EventMiniGameStoryFinished,
 * whether its own timer or another sender raises it, so there is one way out. Winning opens no
 * window class of its own: it reports the win, hands the reward to CommonRewardManager and goes on
 * when that popup has closed. The path constants serve both for opening and for registering, so
 * the two can't drift apart.
 */
#include "minigame/handgames/ResultWindows.h"

#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/events/EventBus.h"
#include "minigame/MiniGameEvents.h"
#include "ui/ServeWindow.h"
#include "ui/WindowSamples.h"
#include "ui/guide/Guide.h"

namespace {

constexpr std::string_view kStory = "MiniGame/UIMiniGame/Prefab/UIEnter";
constexpr std::string_view kFail = "MiniGame/UIMiniGame/Prefab/UIFail";
constexpr std::string_view kUnlockTip = "UI/UIMiniGame/Prefab/UIPopupUnlock";
constexpr std::string_view kSuccess = "MiniGame/UIMiniGame/Prefab/UIGameSuccess";
constexpr char kHelpKey[] = "MiniGame_ButtonHelp", kBackHomeKey[] = "Click_BackHome";  // of the tutorial

// Runs once the reward popup has closed. The tutorial and EventMiniGameLevelWinClaimed wait inside
// the callback, so neither comes before CheckLevelUp calls back.
void ClaimAfterLevelUps() {
  CurrencyGroupManager::Instance().CheckLevelUp([] {
    Tutorial().Trigger(GuideTriggerPosition::MiniGame_Button, kBackHomeKey, kBackHomeKey);
    EventBus::Send(EventMiniGameLevelWinClaimed{});
  });
}

}  // namespace

// --- The story ---

UIMiniGameStory* UIMiniGameStory::Open(int chapterId) {
  return UIManager::Instance().OpenWindow<UIMiniGameStory>(kStory, {chapterId});
}

void UIMiniGameStory::SetEndTime(double seconds) {
  // The old timer goes first, so two calls don't leave two endings behind. SetEndTime(3) and, a
  // second later, SetEndTime(5) end the story 6 seconds after the first call; 0 or less just
  // cancels.
  ending_.Stop();
  if (seconds > 0) ending_ = Run(EndAfter(seconds));
}

void UIMiniGameStory::PrivateAwake() {
  Bind(help, &UIMiniGameStory::OnBtnHelpClicked);
  Tutorial().RegisterTarget(GuideTargetType::MiniGame_Button, help->GetNode(),
                            {.param = kHelpKey, .topLayers = {GetNode()}});
  EventBus::Register<EventMiniGameStoryFinished>({this, &UIMiniGameStory::OnEventMiniGameStoryFinished});
}

void UIMiniGameStory::OnOpenWindow(const Args& args) {
  chapterId_ = args.Get<int>(0);
  help->GetNode()->SetActive(false);
  Run(ShowButtonAtTheSignal());
}

Task<> UIMiniGameStory::ShowButtonAtTheSignal() {
  auto& clip = director->clips->clips.at(0);
  // With marks at 2.5 and 4 in a clip of 6 seconds the button comes at 2.5; without marks it comes
  // at 6.
  co_await Seconds(clip.marks.empty() ? clip.length : clip.marks.front().time);
  help->GetNode()->SetActive(true);
  Tutorial().Trigger(GuideTriggerPosition::MiniGame_Button, kHelpKey, kHelpKey);
}

Task<> UIMiniGameStory::EndAfter(double seconds) {
  co_await Seconds(seconds);
  // Goes over the bus instead of closing directly, so other listeners hear of the end too.
  EventBus::Send(EventMiniGameStoryFinished{});
}

void UIMiniGameStory::OnBtnHelpClicked() {
  Tutorial().FinishCurrent(GuideTargetType::MiniGame_Button, kHelpKey);
  help->GetNode()->SetActive(false);
}

void UIMiniGameStory::OnEventMiniGameStoryFinished() {
  constexpr int kFirstChapter = 1;
  // Chapter 1 leaves the home UI as it is; from chapter 2 on it slides in before the window
  // closes.
  if (chapterId_ > kFirstChapter) SceneHooks::Instance().home.ShowUI(HomeMove::Slide);
  CloseWindowWithinUIMgr(true);
}

// --- Winning, failing and unlocking ---

void UIMiniGameWin::Open(int chapterId, int levelId, const ResData& reward) {
  EventBus::Send(EventMiniGameLevelWin{});
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventMinigameFinish, std::to_string(chapterId),
                                          std::to_string(levelId));
  CommonRewardManager::Instance().PopReward({.rewards = {reward}, .closed = &ClaimAfterLevelUps});
}

void UIMiniGameFail::Open() { UIManager::Instance().OpenWindow(kFail); }

void UIMiniGameFail::PrivateAwake() {
  Bind(retry, [this] {
    EventBus::Send(EventMiniGameLevelFailRetryClicked{});
    AnimCloseWindow();
  });
}

void UIMiniGameUnlockTip::Open() { UIManager::Instance().OpenWindow(kUnlockTip); }

void UIMiniGameUnlockTip::PrivateAwake() {
  BindClose(go);
  BindClose(close);
}

// --- Success ---

void UIGameSuccess::Open(const std::vector<ResData>& rewardData) {
  if (auto* window = UIManager::Instance().OpenWindow<UIGameSuccess>(kSuccess)) window->rewards.Show(rewardData);
}

void UIGameSuccess::PrivateAwake() {
  Bind(proceed, &UIGameSuccess::OnClickOk);
  Bind(close, &UIGameSuccess::OnClickOk);
}

void UIGameSuccess::OnClickOk() {
  // The button's flag is the latch for three ways in: continue, close and a touch on the mask. The
  // first one clears it, so the event goes out once, however often the player taps during the
  // wait.
  if (!proceed->interactable) return;
  proceed->interactable = false;
  Run(FlyCallback());
}

Task<> UIGameSuccess::FlyCallback() {
  co_await Seconds(1.5);
  EventBus::Send(EventASMRLevelFinished{});
}

void RegisterResultWindows() {
  ServeWindow<UIMiniGameStory>(kStory, {});
  ServeWindow<UIMiniGameFail>(kFail);
  ServeWindow<UIMiniGameUnlockTip>(kUnlockTip);
  ServeWindow<UIGameSuccess>(kSuccess);
  WindowSamples::Instance().Add(kSuccess, [] {
    UIGameSuccess::Open({{ResourceId::Coin, 1000}, {ResourceId::Energy, 100}});
  });
}
