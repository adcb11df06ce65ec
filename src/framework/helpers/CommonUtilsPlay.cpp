/*
 * Coroutines that run an action after a delay or follow an animation to its end. The animator is
 * held by a Ref and tested again after a wait, since it may be destroyed meanwhile.
 */
#include "engine/animation/Animator.h"
#include "engine/scene/Engine.h"
#include "framework/AppServices.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/scene/MonoCustomDataProxy.h"

namespace CommonUtils {

// --- Waits ---

Task<> DelayWork(float seconds, Callback<void()> action) {
  if (!action) co_return;
  co_await Seconds(seconds);
  action();
}

Task<> DelayWorkFrame(int frames, Callback<void()> action) {
  if (!action) co_return;
  // With 0 frames or fewer the action runs as soon as the task is started.
  for (; frames > 0; --frames) co_await EndOfFrame();
  action();
}

// --- Animations ---

bool HasAnim(Ref<Animator> animator, std::string_view clip) { return animator && animator->Has(clip); }

Task<> PlayAnimation(Ref<Animator> animator, std::string playAnimName, std::string endAnimName, Callback<void()> onEnd,
                     bool isPlaySound) {
  if (animator) {
    if (isPlaySound && playAnimName == "disappear") AppServices::Instance().playSound("sfx_ui_inferface_open_close", 1);
    animator->Play(playAnimName);
    co_await Seconds(animator->Length(playAnimName));
    if (animator && !endAnimName.empty()) animator->Play(endAnimName);
  }
  // Called even without an animator, and then at once, so callers can rely on it to go on.
  onEnd();
}

Task<bool> PlayToEnd(Ref<Animator> animator, std::string stateName) {
  // A state that can't be played counts as played, so the caller isn't held up.
  if (!HasAnim(animator, stateName) || !animator->GetNode()->ActiveInScene()) co_return true;
  constexpr std::string_view kLastState = "LastPlayAnimationStateName";
  auto data = animator->GetNode()->GetOrAdd<MonoCustomDataProxy>();
  // Kept on the node, where a later call for another state overwrites it. The earlier call then
  // finds a foreign name after its wait and answers false.
  data->SetCustomData(kLastState, stateName);
  animator->speed = 1;
  animator->Play(stateName);
  co_await NextFrame();
  if (!animator) co_return false;
  co_await Seconds(animator->Length(animator->Current()));
  co_return data && data->GetCustomData<std::string>(kLastState) == stateName;
}

Task<> PlayAnimationAsync(Ref<Animator> animator, std::string stateName) { co_await PlayToEnd(animator, stateName); }

}  // namespace CommonUtils
