#include "home/UIHomeMainController.h"

#include "app/SceneFsm.h"
#include "app/SettingManager.h"
#include "app/audio/AudioManager.h"
#include "decoration/DecoManager.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/level/FunctionUnlock.h"
#include "framework/helpers/CommonUtils.h"
#include "home/HomeBars.h"
#include "home/HomeHooks.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageGlobal.h"
#include "ui/AnimControlManager.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr Vec2 kParked{10000, 10000};
constexpr int kMiniAndMerge = 2;  // the game mode that has chapters
constexpr auto kMiniGameKey = "Click_MiniGame";

auto& Groups() { return AnimControlManager::Instance(); }

// Until the way to the board, which begins at the end of the frame, blocks them itself.
Task<> BlockTouchesForAFrame() {
  const InputBlock block;
  co_await NextFrame();
}

}  // namespace

UIHomeMainController* UIHomeMainController::Instance() {
  return dynamic_cast<UIHomeMainController*>(UIManager::Instance().GetWindowByPath(UINameConst::UIMainHome));
}

// --- Showing and hiding ---

void UIHomeMainController::ShowUI(HomeMove move, Callback<void()> endCall) {
  if (!UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIMainHome)) {
    UIManager::Instance().OpenWindow(UINameConst::UIMainHome);
    UpdateAuixControllers();
  }
  if (auto* home = Instance()) {
    home->GetNode()->SetAnchoredPosition({});
    home->UpdateUI();
  }
  if (SceneHooks::Instance().plot.InPlotScene()) return endCall();
  if (move != HomeMove::Whole) return AnimShowMainUI(true, move == HomeMove::Jump, std::move(endCall));
  Groups().AnimShow(AnimKey::Main_ResBar, /*isShow=*/true, /*isImmediately=*/true, std::move(endCall));
}

void UIHomeMainController::HideUI(HomeMove move, Callback<void()> endCall) {
  auto* home = Instance();
  if (!home) return endCall();
  if (move != HomeMove::Whole) return AnimShowMainUI(false, move == HomeMove::Jump, std::move(endCall));
  home->GetNode()->SetAnchoredPosition(kParked);
  Groups().AnimShow(AnimKey::Main_ResBar, /*isShow=*/false, /*isImmediately=*/true, std::move(endCall));
}

void UIHomeMainController::AnimShowMainUI(bool isShow, bool isImmediately, Callback<void()> endCall) {
  Groups().AnimShow(AnimKey::Main_Group, isShow, isImmediately);
  Groups().AnimShow(AnimKey::Main_ResBar, isShow, isImmediately);
  Groups().AnimShow(AnimKey::Main_Bottom, isShow, isImmediately, std::move(endCall));
}

bool UIHomeMainController::IsMainUIShow() {
  return Groups().IsShow(AnimKey::Main_Group) && Groups().IsShow(AnimKey::Main_ResBar) &&
         Groups().IsShow(AnimKey::Main_Bottom);
}

void UIHomeMainController::UpdateAuixControllers() {
  if (auto* home = Instance())
    for (auto* bar : home->mainGroup->AllBelow<SuperMainController>()) bar->Show();
}

void UIHomeMainController::PlayUnLockRoomEffect(float delay) {
  if (auto* home = Instance()) home->Run(home->ShowUnlockEffect(delay));
}

// --- Coming to life ---

void UIHomeMainController::PrivateAwake() {
  isPlayDefaultAudio = false;
  CommonUtils::NotchAdapte(root);
  CurrencyGroupManager::Instance().Show();
  Groups().InitAnimControl(AnimKey::Main_Group, mainGroup, true);
  Groups().InitAnimControl(AnimKey::Main_Bottom, bottomGroup);
  RegisterGuideTargets();

  Bind(play, &UIHomeMainController::OnButtonPlay);
  Bind(decorate, [this] { OpenTasks(guideKey_, {false}); });
  Bind(miniGame, [this] { OpenTasks(kMiniGameKey, {true}); });
  EventDispatcher::Instance().AddEventListener(EventEnum::MINIGAME_SETSHOWSTATUS,
                                               {this, &UIHomeMainController::RefreshMiniGameStatus});
  Every(1, &UIHomeMainController::UpdateUI);
}

void UIHomeMainController::OnEnable() {
  UIWindowController::OnEnable();
  UpdateUI();
}

void UIHomeMainController::RegisterGuideTargets() {
  guideKey_ = Format("Click_Task_{0}", {FunctionUnlock::GetUnlockValue(FuncUnlockType::MiniGame_Deo)});
  Tutorial().RegisterTarget(GuideTargetType::PlayButton, play->GetNode(), {.topLayers = {play->GetNode()}});
  Tutorial().RegisterTarget(GuideTargetType::MiniGame_Button, decorate->GetNode(), {.param = guideKey_});
  Tutorial().RegisterTarget(GuideTargetType::MiniGame_Button, miniGame->GetNode(), {.param = kMiniGameKey});
}

// --- As things are now ---

void UIHomeMainController::UpdateUI() {
  decoratePoint->SetActive(DecoManager::Instance().CanBuyOrGet_Deco());  // the theatre has a point of its own
  UpdateMiniGame();
}

void UIHomeMainController::UpdateMiniGame() {
  const bool hasChapters = StorageManager::Instance().GetStorage<StorageGlobal>().gameMode == kMiniAndMerge;
  const auto chapter = hasChapters ? HomeHooks::Instance().playableChapter() : std::nullopt;
  miniGame->GetNode()->SetActive(chapter.has_value());
  if (!chapter) return;
  miniGamePoint->SetActive(chapter->canBuyOrGet);
  miniGameFill->amount = static_cast<float>(chapter->done) / static_cast<float>(std::max(chapter->total, 1));
  miniGameProgress->SetText(Format("{0}/{1}", {chapter->done, chapter->total}));
  LoadMiniGameIcon(chapter->id);
}

void UIHomeMainController::LoadMiniGameIcon(int chapterId) {
  if (chapterId_ == chapterId) return;
  chapterId_ = chapterId;
  miniGameIcon->DestroyChildren();
  const auto icon = Format("MiniGame/UIEntry/Prefab/IconAsmr{0}", {chapterId});  // a chapter may bring its own
  if (HasAsset<NodeTemplate>(icon)) LoadAsset<NodeTemplate>(icon)->Create(miniGameIcon.get());
}

void UIHomeMainController::RefreshMiniGameStatus(const BaseEvent& event) {
  const bool hide = event.datas.Get<bool>(0), isImmediately = event.datas.Get<bool>(1);
  AnimShowMainUI(!hide, isImmediately);
  UpdateMiniGame();
}

// --- Taps ---

void UIHomeMainController::OnButtonPlay() {
  if (!Tutorial().CanEnterGame()) return;
  Run(BlockTouchesForAFrame());
  ShakeManager::Instance().ShakeSelection();
  AudioManager::Instance().PlaySound("sfx_button_m");
  SceneFsm::Instance().TransitionGame();
}

void UIHomeMainController::OpenTasks(const std::string& guideKey, const Args& args) {
  Tutorial().FinishCurrent(GuideTargetType::MiniGame_Button, guideKey);
  UIManager::Instance().OpenWindow(UINameConst::UIPopupTask, args);
}

Task<> UIHomeMainController::ShowUnlockEffect(float delay) {
  co_await Seconds(delay);
  const auto prefab = LoadAsset<NodeTemplate>("Effects/vfx_Unlock_001");
  if (!prefab) co_return;
  const Ref<Node> effect = prefab->Create(root.get());
  effect->SetFirst();
  co_await Seconds(5);
  effect->Destroy();
}
