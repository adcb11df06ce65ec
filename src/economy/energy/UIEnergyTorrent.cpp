/*
 * Runs the three windows on top of EnergyTorrentModel, which holds the state that outlasts them.
 * Dismissing the introduction records it as seen and triggers the guide. The switch window flips
 * the model at each press, but the tip waits until that window closes and appears only if the
 * state has changed. RegisterFrenzyWindows() makes the windows known and hands the introduction to
 * the automatic pop-ups.
 */
#include "economy/energy/UIEnergyTorrent.h"

#include "app/localisation/LocalizationManager.h"
#include "economy/Windows.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"
#include "ui/guide/Guide.h"
#include "ui/popups/AutoPopUIManager.h"

namespace {
auto& Frenzy() { return EnergyTorrentModel::Instance(); }
}  // namespace

// --- The introduction ---

void UIPopupEnergyTorrentStartController::PrivateAwake() {
  Bind(close, &UIPopupEnergyTorrentStartController::Dismiss);
  Bind(ok, &UIPopupEnergyTorrentStartController::Dismiss);
}

void UIPopupEnergyTorrentStartController::ClickUIMask() {
  if (canClickMask) {
    // Cleared first, so a second tap during the closing animation doesn't dismiss twice.
    canClickMask = false;
    Dismiss();
  }
}

// Only the player's own tap counts as having read it.
void UIPopupEnergyTorrentStartController::Dismiss() {
  // Both steps wait for the window to have closed, so the guide doesn't start beneath it.
  AnimCloseWindow([] {
    Frenzy().RecordShowStart();
    Tutorial().Trigger(GuideTriggerPosition::EnergyTorrent1);
  });
}

// --- The switch ---

void UIPopupEnergyTorrentMainController::PrivateAwake() {
  BindClose(close);
  Bind(toggle, &UIPopupEnergyTorrentMainController::OnSwitch);
  Tutorial().RegisterTarget(GuideTargetType::EnergyTorrent2, toggle->GetNode(), {.topLayers = {toggle->GetNode()}});
  Tutorial().RegisterTarget(GuideTargetType::EnergyTorrent3, toggle->GetNode());
}

void UIPopupEnergyTorrentMainController::OnOpenWindow(const Args&) {
  Show(1);
  // Compares with the state at opening: switched on and off again, no tip comes.
  WhenClosed([wasOpen = Frenzy().IsOpen()] {
    if (Frenzy().IsOpen() != wasOpen) UIEnergyTorrentTipsController::Tell();
  });
  Tutorial().Trigger(GuideTriggerPosition::EnergyTorrent2);
}

void UIPopupEnergyTorrentMainController::OnSwitch() {
  Frenzy().SetOpenState();
  // The model has to be flipped first, as Show() reads it.
  Show(0);
  Tutorial().FinishCurrent(GuideTargetType::EnergyTorrent2);
}

void UIPopupEnergyTorrentMainController::Show(float from) {
  offMark->SetActive(!Frenzy().IsOpen());
  animator->Play(Frenzy().IsOpen() ? "on" : "off", from);
}

// --- The tip ---

void UIEnergyTorrentTipsController::Tell() {
  auto* tip = UIManager::Instance().OpenWindow<UIEnergyTorrentTipsController>(UINameConst::UIEnergyTorrentTips);
  if (!tip) return;
  const auto key = Frenzy().IsOpen() ? "ui_energy_frenzy_open_tips" : "ui_energy_frenzy_close_tips";
  // The closing second begins only when the appearing animation has ended.
  tip->PlayAnim(Format(LocalizationManager::Instance().GetLocalizedString(key), {Frenzy().GetMultiply()}),
                {tip, [tip] { tip->Run(tip->CloseSoon()); }});
}

void UIEnergyTorrentTipsController::PlayAnim(std::string content, Callback<void()> endCall) {
  // Stops what an earlier Tell() left running here, such as a CloseSoon() that would shut the
  // window under the new text.
  StopTasks();
  text->SetText(std::move(content));
  Run(CommonUtils::PlayAnimation(Get<Animator>(), std::string(UIAnimationConst::Appear), "", std::move(endCall)));
}

Task<> UIEnergyTorrentTipsController::CloseSoon() {
  co_await Seconds(1);
  AnimCloseWindow();
}

void RegisterFrenzyWindows() {
  UIWindows::Register<UIPopupEnergyTorrentStartController>();
  UIWindows::Register<UIPopupEnergyTorrentMainController>();
  UIWindows::Register<UIEnergyTorrentTipsController>();
  WindowSamples::Instance().Add(UINameConst::UIEnergyTorrentTips, &UIEnergyTorrentTipsController::Tell);
  // CanShowUI() opens the window itself; the answer tells whether it did.
  AutoPopUIManager::Instance().Add("EnergyTorrentModel.CanShowUI", [] { return Frenzy().CanShowUI(); },
                                   {UINameConst::UIPopupEnergyTorrentMain, UINameConst::UIPopupEnergyTorrentStart,
                                    UINameConst::UIStore, UINameConst::UIPopupReward});
}
