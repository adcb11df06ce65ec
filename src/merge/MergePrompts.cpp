/*
 * Puts brief messages on the board: a text window that closes itself when its animation ends, a
 * prompt window that HidePrompt takes away, pooled effects, and the frame of a cell. Windows come
 * from UIManager by name and may fail to open, so their handle is tested before use. An effect
 * goes back to its pool through a timed coroutine instead of a call by its user.
 */
#include "merge/MergePrompts.h"

#include "app/SettingManager.h"
#include "app/localisation/LocalizationManager.h"
#include "engine/draw/Screen.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/time/CoroutineManager.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"

namespace {

// Hidden and shown again, a window begins from its start.
void PlaceWindow(UIWindow& window, const Vec3& position, float scale) {
  // The node is moved and scaled while inactive, so it isn't seen at its former place.
  auto* node = window.GetNode();
  node->SetActive(false);
  node->SetPosition(position);
  node->SetLocalScale(scale);
  node->SetActive(true);
}

// The name and the handle are taken by value because the coroutine outlives the call that started
// it.
Task<> GiveBack(std::string pool, Ref<Node> effect, double seconds) {
  co_await Seconds(seconds);
  if (effect) GamePool::ObjectPoolManager::Instance().DeSpawn(pool, effect);
}

}  // namespace

void MergeBoardFullController::PlayAnim(const std::string& content, Callback<void()> endCall) {
  text->SetText(content);
  constexpr float kEdge = 16;
  // The scale enlarges the margin-free width too, so it is divided out: a layout 750 wide leaves
  // 718 at scale 1 and 359 at scale 2.
  const float widest = (Screen::LayoutSize().x - 2 * kEdge) / GetNode()->LocalScale().x;
  GetNode()->SetSize({std::min(text->PreferredSize().x + 1, widest), 0});
  GetNode()->SetSize({GetNode()->Size().x, text->PreferredSize().y});  // with the lines that this width needs
  UIRoot::Instance().FitUIPos(GetNode(), {.left = kEdge, .right = kEdge});
  Run(CommonUtils::PlayAnimation(animator, "appear", {}, std::move(endCall)));
}

void MergePromptManager::ShowTextPrompt(std::string_view key, const Vec3& position, float scale) {
  ShakeManager::Instance().ShakeLight();
  auto& windows = UIManager::Instance();
  auto* prompt = windows.OpenWindow<MergeBoardFullController>(UINameConst::MergeBoardFull);
  if (!prompt) return;
  // This has to come before PlayAnim, which reads the node's scale to find the widest text.
  PlaceWindow(*prompt, position, scale);
  prompt->PlayAnim(LocalizationManager::Instance().GetLocalizedString(key),
                   [] { UIManager::Instance().CloseWindow(UINameConst::MergeBoardFull); });
}

MergeResourceController* MergePromptManager::ShowPrompt(const Vec3& position, float scale, Node* parent) {
  ShakeManager::Instance().ShakeLight();
  auto* prompt = UIManager::Instance().OpenWindow<MergeResourceController>(UINameConst::MergeResource);
  if (!prompt) return nullptr;
  PlaceWindow(*prompt, position, scale);
  if (parent) prompt->GetNode()->SetParent(parent, Node::KeepWorld);
  return prompt;
}

void MergePromptManager::HidePrompt() {
  auto& windows = UIManager::Instance();
  if (auto* prompt = windows.GetOpenedWindowByPath(UINameConst::MergeResource)) {
    // ShowPrompt may have hung the window under a caller's node, so it goes back under the window
    // parent, with position and scale reset, before it is closed.
    prompt->GetNode()->SetParent(UIRoot::Instance().WindowParent());
    PlaceWindow(*prompt, {}, 1);
  }
  windows.CloseWindow(UINameConst::MergeResource);
}

Ref<Node> MergeEffectManager::Play(std::string_view pool, Ref<Node> parent, const Vec3& localPosition, double seconds) {
  auto& pools = GamePool::ObjectPoolManager::Instance();
  pools.CreatePool(pool, 1);
  auto effect = pools.Spawn(pool);
  if (!effect || !parent) return nullptr;
  effect->SetActive(false);
  effect->SetParent(parent.get(), Node::Reset);
  effect->SetLocalPosition(localPosition);
  effect->SetLast();
  effect->SetActive(true);
  // The effect goes back after the given seconds, so a caller shouldn't count on the returned node
  // for longer than that.
  CoroutineManager::Instance().StartCoroutine(GiveBack(std::string(pool), effect, seconds));
  return effect;
}

void FocusLogic::Focus(const Vec3& localPosition, bool isMax) {
  GetNode()->SetLocalPosition(localPosition);
  GetNode()->SetActive(true);
  animator->Play("appear");
  styleNormal->SetActive(!isMax);
  styleGray->SetActive(isMax);
}
