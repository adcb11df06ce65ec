/*
 * Keeps one group of nodes per key and moves it between a shown and a hidden state, by a tween or
 * an animator. InitAnimControl has to register a key before AnimShow can move it. AnimShow records
 * the wanted state, starts the new move and only then stops the old one.
 */
#include "ui/AnimControlManager.h"

#include "framework/helpers/CommonUtils.h"
#include "ui/UIWindow.h"

namespace {

constexpr float kBarHidden = -440, kPanelHidden = -265;

std::string_view StateOf(const AnimStruct& group) {
  return group.isShow ? UIAnimationConst::Appear : UIAnimationConst::DisAppear;
}
Vec2 PlaceOf(const AnimStruct& group) { return group.isShow ? group.initPositon : group.endPosition; }

}  // namespace

AnimStruct* AnimControlManager::InitAnimControl(AnimKey key, Ref<Node> node, bool isAnimator, float moveTime) {
  if (!node) return nullptr;
  auto& group = groups_[key];
  if (group.animGameObj) return &group;
  // Both positions start as the present one, so a sliding group whose key isn't named below stays
  // in place. With an inset of 34, a bar ends at -440 - 34 = -474.
  group = {{node, moveTime, node->AnchoredPosition(), node->AnchoredPosition(), true, isAnimator}};
  const float inset = CommonUtils::LowerInset();  // which they cross on their way out
  if (key == AnimKey::Main_Bottom || key == AnimKey::Der_Select) group.endPosition.y = kBarHidden - inset;
  if (key == AnimKey::Der_BuyNode || key == AnimKey::Der_Lockode) group.endPosition.y = kPanelHidden - inset;
  return &group;
}

void AnimControlManager::AnimShow(AnimKey key, bool isShow, bool isImmediately, Callback<void()> endCall) {
  const auto found = groups_.find(key);
  if (found == groups_.end() || !found->second.animGameObj || found->second.isShow == isShow) return endCall();
  auto& group = found->second;
  // Set before the move starts, so IsShow tells the state that is wanted, not whether the move is
  // over.
  group.isShow = isShow;
  auto replaced = std::exchange(group.move, {});
  Tweens::Kill(group.animGameObj.get());
  if (isImmediately)
    Jump(group);
  else
    group.move = Run(Move(group));
  // Copied because a continuation run by Stop may move or remove this very group. After Stop,
  // `group` must not be used.
  const auto move = group.move;
  replaced.Stop();  // whoever waited for it may ask for yet another move
  Run(CallAfter(move, std::move(endCall)));
}

Task<> AnimControlManager::AnimShowAsync(AnimKey key, bool isShow, bool isImmediately) {
  const Signal done;
  AnimShow(key, isShow, isImmediately, [done] { done.Complete(); });
  co_await done;
}

bool AnimControlManager::IsShow(AnimKey key) const {
  const auto found = groups_.find(key);
  return found != groups_.end() && found->second.animGameObj && found->second.isShow;
}

void AnimControlManager::RemoveAnim(AnimKey key) { groups_.erase(key); }
void AnimControlManager::Destory() { groups_.clear(); }

// Takes a copy, so the coroutine can go on when the key is removed from the map.
Task<> AnimControlManager::Move(AnimStruct group) {
  const auto node = group.animGameObj;
  if (group.isAnimator) {
    co_await CommonUtils::PlayAnimation(node->Get<Animator>(), std::string(StateOf(group)), "", {}, true);
    co_return;
  }
  const auto slide = MoveToAnchored(node.get(), PlaceOf(group), group.moveTime).SetEase(Ease::Linear);
  co_await slide.Wait();
}

void AnimControlManager::Jump(const AnimStruct& group) {
  if (!group.isAnimator) return group.animGameObj->SetAnchoredPosition(PlaceOf(group));
  if (const auto animator = group.animGameObj->Get<Animator>()) animator->Play(StateOf(group), 1);
}

Task<> AnimControlManager::CallAfter(TaskHandle move, Callback<void()> endCall) {
  co_await move;
  endCall();
}
