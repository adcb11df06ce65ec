/*
 * Carries the player from loading through login and the home world to the board and back. Enter
 * does the immediate part and starts longer scripts as tasks; once loading, the world or an
 * animation is done, the state asks SceneFsm for the next one. The target travels as the first
 * argument and is kept in next_ until then. Features are reached through SceneHooks, so the order
 * of these calls is the order in which the player sees things come and go.
 */
#include "app/SceneStates.h"

#include "app/BackHomeControl.h"
#include "app/CoolingTimeManager.h"
#include "app/LoadingController.h"
#include "app/SceneHooks.h"
#include "app/audio/AudioManager.h"
#include "assets/ResourcesManager.h"
#include "assets/download/DownloadManager.h"
#include "config/ad/UserGroupManager.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Input.h"
#include "framework/scene/ShieldButtonManager.h"
#include "framework/time/CoroutineManager.h"
#include "net/GameBIManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageGlobal.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

auto& Ask() { return SceneHooks::Instance(); }
auto& Events() { return EventDispatcher::Instance(); }
auto& Flags() { return StorageManager::Instance().GetStorage<StorageGlobal>(); }

enum GameMode { DecoAndMerge = 1, MiniAndMerge };
enum CurrentGameMode { Deco = 1, MiniGame };

constexpr int kHomeMusic = 1, kBoardMusic = 23;

// On its own: the caller goes on.
TaskHandle Start(Task<> task) { return CoroutineManager::Instance().StartCoroutine(std::move(task)); }
// A listener that fails doesn't stop the script.
void Tell(std::string_view event, const Args& args = {}) {
  Guarded(event, [&] { Events().DispatchEventImmediately(event, args); });
}
void SlideIn(AnimKey part) { Start(Ask().home.AnimShow(part, /*isShow=*/true, /*isImmediately=*/false)); }
void SlideOut(AnimKey part) { Start(Ask().home.AnimShow(part, /*isShow=*/false, /*isImmediately=*/false)); }
Task<> ShowResBar(float delay) {
  co_await Seconds(delay);
  co_await Ask().home.AnimShow(AnimKey::Main_ResBar, /*isShow=*/true, /*isImmediately=*/false);
}
// The board is closed only after its animation, which still needs it.
Task<> LeaveBoard() {
  co_await Ask().board.PlayAnimation(false);
  Ask().board.Close();
}

}  // namespace

// Splits the target from its arguments: {Home, -1} gives the type Home and the arguments {-1}.
// Adding !given.empty() skips one element if there is one and keeps an empty list within bounds.
Destination::Destination(const Args& given)
    : type(given.Get<StatusType>(0)), args(given.begin() + !given.empty(), given.end()) {}

// --- Loading ---

void SceneFsmLoading::Enter(const Args& args) {
  if (!args.empty()) next_ = Destination(args);
  Tell(EventEnum::LOADING_START);
  // Registered before StartLoading, so that a loading that ends at once is heard too.
  Events().AddEventListener(EventEnum::LOADING_FINISH, {this, &SceneFsmLoading::Finish});
  LoadingController::ShowLoading().StartLoading();
}

void SceneFsmLoading::Finish() { SceneFsm::Instance().ChangeState(next_.type, next_.args); }

void SceneFsmLoading::Exit() {
  Events().RemoveEventListener(EventEnum::LOADING_FINISH, {this, &SceneFsmLoading::Finish});
}

// --- Login ---

void SceneFsmLogin::Enter(const Args&) {
  Ask().login.Begin();
  Tell(EventEnum::BackLogin);
}

void SceneFsmLogin::Exit() { Tweens::KillAll(true); }

// --- Into the home world ---

void SceneFsmLoadRoom::Enter(const Args& args) {
  waiting_ = true;
  if (args.empty()) return;
  next_ = Destination(args);
  // Nothing is loaded twice: if the loading has been done since the start or the last return to
  // login, the world is handed over at once. Otherwise it runs here and LoadingFinished goes on.
  loaded_ = SceneFsm::Instance().ClientInited;
  if (loaded_) return HandOver();
  Events().AddEventListener(EventEnum::LOADING_FINISH, {this, &SceneFsmLoadRoom::LoadingFinished});
  UIManager::Instance().CloseWindow(UINameConst::UILogin, true);
  LoadingController::ShowLoading().StartLoading();
}

void SceneFsmLoadRoom::LoadingFinished() {
  // Lets a second LOADING_FINISH pass without another handover.
  if (!loaded_) {
    loaded_ = true;
    HandOver();
  }
}

// For Home this only prepares the world; Update asks for the change once the world is ready. Other
// targets are asked for right here.
void SceneFsmLoadRoom::HandOver() {
  if (next_.type != StatusType::Home) return SceneFsm::Instance().ChangeState(next_.type, next_.args);
  // EnterGame sends {Home, -1}; Destination has taken off Home, and this takes off the -1, so Home
  // is entered without arguments.
  if (!next_.args.empty()) next_.args.erase(next_.args.begin());
  if (Flags().gameMode == MiniAndMerge) Flags().currentGameMode = Deco;
  Ask().world.SetActive(true);
  Tell(EventEnum::SHOW_BUILD_BUBBLE, {false});
}

void SceneFsmLoadRoom::Update(float seconds) {
  if (!waiting_ || !loaded_ || next_.type != StatusType::Home || !Ask().world.IsWorldReady()) return;
  // Only frames with a ready world add up.
  readyTime_ += seconds;
  if (readyTime_ < 0.3f) return;
  waiting_ = false;
  SceneFsm::Instance().ChangeState(StatusType::Home, next_.args);
}

void SceneFsmLoadRoom::Exit() {
  Tweens::KillAll(true);
  LoadingController::HideLoading();
  UIManager::Instance().CloseWindow(UINameConst::UILogin, true);
  Events().RemoveEventListener(EventEnum::LOADING_FINISH, {this, &SceneFsmLoadRoom::LoadingFinished});
  // Exit runs before Home's Enter, so the Arrive task that Enter starts isn't stopped by this.
  CoroutineManager::Instance().StopAllCoroutines();
}

// --- Home ---

namespace {

// Plays what is due on arrival, one thing after another, and the popups last. A player in the
// middle of a chapter skips the movies and the missed story; a player who was just welcomed skips
// only the arrival movies.
Task<> Arrive(bool isReturning) {
  const bool hasChapters = Flags().gameMode == MiniAndMerge;
  const bool inChapter = hasChapters && Flags().currentGameMode == MiniGame;
  if (hasChapters && !inChapter) co_await Ask().plot.PlayStarCg();
  AudioManager::Instance().PlayMusic(kHomeMusic, true);
  // Asked at every start, wherever it leads: the first finds a new player without purchases, and settles the matter.
  const bool wasWelcomed = co_await Ask().story.WelcomeBack();
  if (!inChapter && !wasWelcomed) {
    if (isReturning) Tutorial().Trigger(GuideTriggerPosition::StoryEnd, "10100100000");
    // Who has closed the game in the middle of the first movie sees it again.
    if (hasChapters)
      co_await Ask().plot.PlayArrival();
    else if (!isReturning || !Tutorial().isFinished(GuideSubSystem::kFirstStep))
      co_await PlayMovie(StoryMovieTrigger::FirstEnterGame);
  }
  if (!inChapter) co_await Ask().story.TellMissed();
  co_await Ask().popups.EnterHome();
}

// How the player signs in, for the analytics.
const char* KindOf(const StorageCommon& account) {
  // Apple goes before Facebook: an account with both ids is reported as "3", one with neither as
  // "1".
  if (!account.appleAccountId().empty()) return "3";
  return account.facebookId().empty() ? "1" : "2";
}

}  // namespace

void SceneFsmHome::Enter(const Args& args) {
  auto& account = StorageManager::Instance().GetStorage<StorageCommon>();
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventFtueLobby, KindOf(account));
  auto& cooling = CoolingTimeManager::Instance();
  // The cooling time is set before the event is sent, so that coming home again meanwhile doesn't
  // send it twice.
  if (const std::string once = "GAME_EVENT_ENTER_MAIN_UI"; !cooling.IsCooling(CoolingTimeManager::OtherDay, once)) {
    cooling.UpdateCoolTime(CoolingTimeManager::OtherDay, once, Clock::UtcMs());
    GameBIManager::Instance().SendGameEvent(GameEventType::GameEventEnterMainUi);
  }
  SceneFsm::Instance().ClientLogin = true;
  UIManager::Instance().CloseWindow(UINameConst::UISaveProgress);
  Guarded("user group", [] { UserGroupManager::Instance().UpdateSubUserGroup(); });
  Ask().home.ShowUI(HomeMove::Whole);
  Tell(EventEnum::EnterHome, args);
  Ask().onArriveHome();
  // Read before it is set: the first arrival gets false and later ones true.
  const bool isReturning = Flags().isFirstLogin;  // despite its name
  Flags().isFirstLogin = true;
  // Runs beside the rest of Enter, which doesn't wait for movies or popups.
  Start(Arrive(isReturning));
  Input::SetMultiTouch(true);
  Events().DispatchEvent(EventEnum::LOGIN_SUCCESS);
}

void SceneFsmHome::Update(float seconds) { Ask().world.Update(seconds); }
void SceneFsmHome::Exit() { Input::SetMultiTouch(false); }

// --- Between home and the board ---

void SceneFsmTransition::Enter(const Args& args) {
  AudioManager::Instance().PlaySound("sfx_ui_transition");
  if (args.empty()) return;
  next_ = Destination(args);
  Ask().onTransition();
  Guarded("user group", [] { UserGroupManager::Instance().UpdateSubUserGroup(); });
  // Both tasks of an earlier way end first, or two scripts would move the same parts of the
  // screen.
  way_.Stop();
  aside_.Stop();
  if (next_.type == StatusType::Game)
    way_ = Start(ToBoard());
  else if (next_.type == StatusType::BackHome)
    way_ = Start(ToHome());
}

Task<> SceneFsmTransition::ToBoard() {
  // Lives in the task, so touches come back when the task ends, also by the early return or when
  // it is stopped.
  const InputBlock block;
  auto& home = Ask().home;
  if (!Ask().plot.InPlotScene()) Tell(EventEnum::MINIGAME_SETSHOWSTATUS, {false, true});
  Tell(EventEnum::HIDE_NODE_BUY, {-1, true});

  // Asked before HideUI, which changes what is shown.
  const bool isChoosing = home.IsShow(AnimKey::Der_Select), hasMenu = home.IsShow(AnimKey::Main_Bottom);
  home.HideUI(isChoosing ? HomeMove::Jump : HomeMove::Slide);
  Ask().world.HideControls();
  if (isChoosing || !hasMenu) {
    SlideOut(AnimKey::Der_BuyNode);
    SlideOut(AnimKey::Der_Select);
    Start(home.AnimShow(AnimKey::Main_ResBar, /*isShow=*/false, /*isImmediately=*/true));
  } else {
    for (auto part : {AnimKey::Main_ResBar, AnimKey::Main_Group, AnimKey::Main_Bottom}) SlideOut(part);
  }
  home.UpdateShowType(false);

  auto& board = Ask().board;
  Ask().orders.AutoTryCreateOrder();
  // An unset hook counts as an open board. The change has to be forced, because Transition is
  // already the current state and ChangeState would ignore the request.
  if (board.Open && !board.Open()) {  // back to where the player came from
    SceneFsm::Instance().ChangeStateForce(StatusType::Transition, {StatusType::BackHome});
    co_return;
  }
  board.RefreshGridsStatus();
  Events().DispatchEvent(EventEnum::UserDataUpdate);
  // The currency bar comes back after 0.5 s while the board is still appearing. The handle is kept
  // so that the next way can stop it.
  aside_ = Start(ShowResBar(0.5));
  co_await board.PlayAnimation(true);
  // The world stays active until the board's animation is over.
  Ask().world.SetActive(false);
  Input::SetMultiTouch(false);
  SceneFsm::Instance().ChangeState(next_.type, next_.args);
  // The arguments are now {board, orderType}, so index 1 is the type of the order.
  if (next_.args.size() >= 2) Ask().orders.LocationOrder(next_.args.Get<int>(1));
  Tutorial().CheckBoard();
}

Task<> SceneFsmTransition::ToHome() {
  const InputBlock block;
  auto& home = Ask().home;
  Guarded("closing the shop", [] { UIManager::Instance().CloseWindow(UINameConst::UIStore); });
  Ask().board.CloseAllMergeInfo();
  Ask().world.SetActive(true);
  home.HideUI(HomeMove::Jump);
  home.UpdateShowType(true);
  Input::SetMultiTouch(true);
  Events().DispatchEvent(EventEnum::UserDataUpdate);
  SlideOut(AnimKey::Main_ResBar);
  // The board leaves on its own while this script waits its 0.5 s, so the home screen doesn't
  // depend on the length of that animation.
  aside_ = Start(LeaveBoard());
  co_await Seconds(0.5);

  // BackHome({Buy, 101099}) leaves two arguments here and BackHome() none. In MiniGame a pending
  // decoration doesn't count.
  const bool hasDecoration = Flags().currentGameMode != MiniGame && !next_.args.empty();
  if (!hasDecoration) home.ShowUI(HomeMove::Whole);
  if (hasDecoration || !Ask().plot.InPlotScene()) SlideIn(AnimKey::Main_ResBar);
  if (!hasDecoration && !Ask().plot.InPlotScene()) {
    SlideIn(AnimKey::Main_Group);
    // The group and the bottom menu slide in together; only the bottom is waited for before the
    // change.
    co_await home.AnimShow(AnimKey::Main_Bottom, /*isShow=*/true, /*isImmediately=*/false);
  }
  SceneFsm::Instance().ChangeState(next_.type, next_.args);
  Tell(EventEnum::SHOW_BUILD_BUBBLE, {!hasDecoration});
}

// --- The board ---

void SceneFsmGame::Enter(const Args&) {
  AudioManager::Instance().PlayMusic(kBoardMusic, true);
  Start(Ask().popups.EnterGame());
}

void SceneFsmGame::Exit() { Tweens::KillAll(true); }

// --- Home again ---

void SceneFsmBackHome::Enter(const Args& args) {
  AudioManager::Instance().PlayMusic(kHomeMusic, true);
  Input::SetMultiTouch(true);
  Ask().home.ShowUI(HomeMove::Whole);
  auto& control = BackHomeControl::Instance();
  control.opType = args.Get<DecoOperationType>(0);
  // Takes what follows the operation type: {Buy, 101099} gives opType Buy and doit {101099}. It is
  // filled before the popups start.
  control.doit.assign(args.begin() + !args.empty(), args.end());
  Ask().onArriveHome();
  Start(Ask().popups.BackHome());
}

void SceneFsmBackHome::Update(float seconds) { Ask().world.Update(seconds); }

// --- Back to login ---

void SceneFsmBackLogin::Enter(const Args&) {
  SceneFsm::Instance().ClientInited = false;  // only now: a loading may have ended in this frame
  SceneFsm::Instance().ClientLogin = false;
  // Ends arrivals and ways in the middle, which also gives back the touches that a Transition task
  // was holding.
  CoroutineManager::Instance().StopAllCoroutines();
  AudioMusicLogic::Instance().StopMusic();
  ShieldButtonManager::Instance().Destroy();
  Tweens::KillAll(true);
  UIManager::Instance().ClearAllWindows();
  UIManager::Instance().SetCanvasGroupAlpha(/*isShow=*/true, /*anim=*/false);
  ResourcesManager::Instance().Clear();
  DownloadManager::Instance().AbortAllDownloadTask();
  Ask().onBackLogin();
  LoadingController::HideLoading();
  // Has to come after ClearAllWindows, which would otherwise take the login window away too.
  Ask().login.ShowWindow();
  Events().DispatchEvent(EventEnum::BackLogin);
}

void SceneFsmBackLogin::Exit() { Tweens::KillAll(true); }
