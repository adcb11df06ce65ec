/*
 * Keeps one item of a building point on the map, in step with the model or with preview_ while a
 * design is tried. Building, replacing and animated previews run through Change, which lets the
 * old item leave and then calls ShowOnly; that loads one item and drops the others. A change also
 * switches other points on or off: the follower, the HideNodes and those that wait in
 * ViewDependNodes.
 */
#include "decoration/world/DecoNodeGraphic.h"

#include "decoration/DecoWorld.h"
#include "decoration/DecorationHooks.h"
#include "decoration/map/DecoItemGraphic.h"
#include "decoration/map/RuntimeAnimatorManager.h"
#include "engine/animation/Animator.h"
#include "ui/guide/StoryHooks.h"

Node* DecoNodeGraphic::IconTipTransform() const {
  auto* tip = Anchor("Tip");
  return tip ? tip : GetNode();
}

Node* DecoNodeGraphic::CameraTipTransform() const {
  // Without a CameraTip on the item or the point, the search goes on with Tip on both, then the
  // node itself.
  auto* tip = Anchor("CameraTip");
  return tip ? tip : IconTipTransform();
}

void DecoNodeGraphic::Show(bool playNormalAnim) {
  if (auto* item = host_.CurrentItem()) item->GetGraphic().Show(playNormalAnim);
  SetActive(true);
  // Comes after SetActive, as it may switch off again a point that still waits for others.
  ViewDependenceTest();
  HideNodeNeeded(false);
}

// What the camera is far from stays unloaded.
void DecoNodeGraphic::ShowCurrentItem() {
  const auto isLoaded = [](auto& item) { return item->GetGraphic().GetNode() != nullptr; };
  // Any loaded item counts: after a change the old one may be loaded and the new one not yet.
  if (std::ranges::any_of(host_.Items(), isLoaded)) ShowOnly(host_.CurrentItem(), true);
}

Task<> DecoNodeGraphic::BuildFirstItem(DecoItem* before) {
  HideNodeNeeded(false);
  if (preview_) {  // what stood here has gone already
    constexpr double kUntilItIsThick = 0.1;
    preview_->GetGraphic().PuffSmoke();
    co_await Seconds(kUntilItIsThick);
    // With nothing to lead out, Change swaps the items at once, behind the smoke.
    before = nullptr;
  }
  co_await Change(before, host_.CurrentItem(), /*playShowAnim=*/true, /*isFirst=*/true);
  preview_ = nullptr;
  SetNodeDependsActive(true);
  DecorationHooks::Instance().onNodeBuilt(host_);
  for (auto& [id, node] : host_.Library().NodeLib)
    if (node == &host_ || node->Config().ViewDependNodes.Has(host_.Id())) node->GetGraphic().ViewDependenceTest();
}

Task<> DecoNodeGraphic::ReplaceItem(bool playShowAnim) {
  HideNodeNeeded(false);
  co_await Change(nullptr, host_.CurrentItem(), playShowAnim);
  preview_ = nullptr;
  SetNodeDependsActive(true);
  if (auto* follower = host_.Follower()) follower->GetGraphic().ShowCurrentItem();
}

// --- Trying a design ---

void DecoNodeGraphic::PreviewItem(int itemId, bool showSelectEffect) {
  // Worked out before preview_ is set below, since IsPreview() reads it; the second design tried
  // makes no smoke here.
  const bool isFirstOfAll = !IsPreview() && !host_.IsFinish();
  if (isFirstOfAll && host_.CurrentItem()) host_.CurrentItem()->GetGraphic().PuffSmoke();
  preview_ = host_.FindItem(itemId);
  ShowOnly(preview_, true);
  if (preview_) {
    // Has to follow ShowOnly, which turns the mark off on all items.
    preview_->GetGraphic().ShowSelectStatus(showSelectEffect);
    SetActive(true);
  }
  SetNodeDependsActive(false);
  HideNodeNeeded(true);
}

Task<> DecoNodeGraphic::PreviewItem(int itemId, bool playShowAnim, bool playHideAnim) {
  preview_ = host_.FindItem(itemId);
  co_await Change(playHideAnim ? host_.CurrentItem() : nullptr, preview_, playShowAnim);
}

void DecoNodeGraphic::EndPreview(bool playAnim) {
  // Cleared before the animation, so IsPreview() is false while the tried design is still leaving.
  auto* tried = std::exchange(preview_, nullptr);
  if (playAnim && tried != host_.CurrentItem())
    Tasks::Start(this, Change(tried, host_.CurrentItem(), /*playShowAnim=*/false));
  else
    ShowOnly(host_.CurrentItem(), true);
  SetNodeDependsActive(true);
  // An owned point keeps its HideNodes hidden; only one that was merely tried gives them back.
  if (host_.IsOwned()) return;
  for (int nodeId : host_.Config().HideNodes)
    if (auto* hidden = host_.Library().NodeLib.Find(nodeId)) hidden->GetGraphic().SetActive(true);
}

// --- Points that hide or wait for others ---

void DecoNodeGraphic::SetNodeDependsActive(bool active) {
  auto* follower = host_.Follower();
  if (!follower) return;
  follower->GetGraphic().SetActive(active);
  if (active) follower->GetGraphic().ViewDependenceTest();
}

void DecoNodeGraphic::ViewDependenceTest() {
  auto& awaited = host_.Config().ViewDependNodes;
  if (awaited.empty()) return;
  // An id that the library lacks doesn't hold the point back: waiting for 12 and 15 with no 15
  // there, it shows once 12 is finished.
  SetActive(std::ranges::all_of(awaited, [&](int nodeId) {
    auto* node = host_.Library().NodeLib.Find(nodeId);
    return !node || node->IsFinish();
  }));
}

// --- Touch ---

DecoItemTouchResult DecoNodeGraphic::TouchTest(Vec2 screen) const {
  auto* item = host_.CurrentItem();
  // The empty result has result false, so InFrontOf never prefers it.
  return item && node_ && node_->ActiveInScene() ? item->GetGraphic().TouchTest(screen) : DecoItemTouchResult();
}

void DecoNodeGraphic::OnTap() {
  if (!node_ || !host_.Config().TouchAnim || !host_.Area().IsUnlock()) return;
  auto animator = node_->GetOrAdd<Animator>();
  if (!animator->clips) animator->clips = RuntimeAnimatorManager::Instance().GetCommonClick();
  animator->Play("click");
}

void DecoNodeGraphic::PlayAction(DecoNodeAction action) {
  if (auto* item = host_.CurrentItem(); item && action == DecoNodeAction::OpenDoor)
    item->GetGraphic().PlayAnimation("OpenDoor");
}

// The node itself is a part of its area's template, and goes with that.
void DecoNodeGraphic::OnUnload() {
  // Stopped first, or a Change begun by EndPreview could go on with items that are unloaded below.
  Tasks::StopAll(this);
  for (auto& item : host_.Items()) item->GetGraphic().Unload();
  node_ = nullptr;
  preview_ = nullptr;
}

Node* DecoNodeGraphic::Anchor(std::string_view name) const {
  auto* item = host_.CurrentItem();
  for (auto* owner : {item ? item->GetGraphic().GetNode() : nullptr, GetNode()})
    if (auto anchor = owner ? owner->Find(name) : nullptr) return anchor.get();
  return nullptr;
}

// Behind a design on trial the installed one stays loaded, or the map would bring it back.
void DecoNodeGraphic::ShowOnly(DecoItem* item, bool playNormalAnim) {
  for (auto& other : host_.Items()) {
    auto& graphic = other->GetGraphic();
    graphic.ShowSelectStatus(false);
    // With 1 installed, 2 tried before and 3 tried now, 3 is shown, 1 is switched off and 2 is
    // unloaded.
    if (other.get() == item) continue;
    if (other.get() == host_.CurrentItem())
      graphic.SetActive(false);
    else
      graphic.Unload();
  }
  if (!item || !node_) return;
  item->GetGraphic().Load(node_);
  item->GetGraphic().Show(playNormalAnim);
}

Task<> DecoNodeGraphic::Change(DecoItem* leaving, DecoItem* coming, bool playShowAnim, bool isFirst) {
  if (!node_) co_return;
  if (leaving && leaving != coming) {
    // Loaded before the loop, so that it is switched off with the rest and ready when Hide ends.
    if (coming) coming->GetGraphic().Load(node_);
    for (auto& item : host_.Items()) item->GetGraphic().SetActive(false);
    leaving->GetGraphic().Load(node_);
    co_await leaving->GetGraphic().Hide(true);
  }
  // Also frees the leaving item, unless it is still the installed one, as in a preview.
  ShowOnly(coming, !playShowAnim);
  if (!coming) co_return;
  if (isFirst) TriggerMovie(StoryMovieTrigger::StartNode, std::to_string(host_.Id()));
  if (playShowAnim) co_await coming->GetGraphic().PlayShowAnimation();
}

void DecoNodeGraphic::HideNodeNeeded(bool isPreview) {
  // A point that is neither tried nor owned hides nobody.
  if (!isPreview && !host_.IsOwned()) return;
  for (int nodeId : host_.Config().HideNodes)
    if (auto* hidden = host_.Library().NodeLib.Find(nodeId)) hidden->GetGraphic().SetActive(false);
}
