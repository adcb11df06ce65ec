/*
 * Ties a world's loaded map to its areas, its camera and its touches. Loading finds the content
 * node, gives it a PinchMapComponent and hands each area its own place; Show and Hide then switch
 * the whole on and off, and unloading takes the areas down again. The coming soon sign hangs under
 * the UI root and not under the map, so it is switched and destroyed separately.
 */
#include "decoration/world/DecoWorldGraphic.h"

#include "decoration/DecoWorld.h"
#include "decoration/DecorationHooks.h"
#include "decoration/world/NodeBubbles.h"
#include "decoration/world/PinchMapComponent.h"
#include "ui/UIRoot.h"

// Null until OnLoad has found the content node; the callers here and in the camera check for it.
PinchMapComponent* DecoWorldGraphic::PinchMap() const {
  return content_ ? content_->Get<PinchMapComponent>().get() : nullptr;
}

// An area without the anchor gives the zero position, which can't be told from an anchor that
// stands there.
Vec3 DecoWorldGraphic::FindAreaBaseAnchor(int areaId) const {
  const auto anchor = content_ ? content_->Find(Format("Areas/{0}/BaseAnchor", {areaId})) : nullptr;
  return anchor ? anchor->Position() : Vec3();
}

void DecoWorldGraphic::Show(bool fromLogin, bool focusToSuggestNode) {
  SetActive(true);
  for (auto& area : world_.AreaList()) area->GetGraphic().Show(fromLogin);
  if (world_.IsFinish()) ShowComingSoon();
  // Either way the camera is placed at once: on the suggested point, or at the start view that
  // Reset gives.
  if (focusToSuggestNode)
    camera_.LookAtSuggestNode(0);
  else if (auto* map = PinchMap())
    map->Reset();
}

void DecoWorldGraphic::Hide() {
  // Ends a flight that is still under way, so whoever awaits it goes on, and puts the shared
  // camera back to its start view.
  if (auto* map = PinchMap()) map->Reset();
  SetActive(false);
  if (comingSoon_) comingSoon_->SetActive(false);
}

// The node stays active, so its components aren't switched off as they are by Hide. ShowByPosition
// brings it back to zero.
void DecoWorldGraphic::HideByPosition() { Park({10000, 10000}, true); }
void DecoWorldGraphic::ShowByPosition() { Park({}, false); }

void DecoWorldGraphic::RefreshAreaStatus() {
  for (auto& area : world_.AreaList()) area->GetGraphic().RefreshMask(false);
}

void DecoWorldGraphic::ShowComingSoon() {
  const auto anchor = content_ ? content_->Find("ComingSoonTip") : nullptr;
  if (!anchor) return;
  // The sign is made once, at the first call that finds the anchor, and later only switched on
  // again.
  if (comingSoon_) return comingSoon_->SetActive(true);
  const auto sign = LoadAsset<NodeTemplate>("Home/UIWorldComingSoonButton");
  if (!sign) return;
  comingSoon_ = sign->Create(UIRoot::Instance().WorldUI());
  comingSoon_->Add<ComingSoonTipComponent>()->FollowTarget(anchor);
}

void DecoWorldGraphic::Update() {
  if (node_ && node_->Active()) touch_.Update();
}

std::string DecoWorldGraphic::TemplatePath() const {
  return Format("Decoration/Worlds/World{0}/Prefabs/Map/WorldMap", {world_.Id()});
}

void DecoWorldGraphic::OnLoad() {
  content_ = node_ ? node_->Find("MapLayer/Viewport/Content") : nullptr;
  if (!content_) return;
  // A loaded map waits switched off until Show.
  SetActive(false);
  content_->GetOrAdd<PinchMapComponent>();
  // The hook runs before the areas load, so it can't count on their graphics being there.
  DecorationHooks::Instance().onWorldLoaded(world_);
  for (auto& area : world_.AreaList())
    if (auto place = content_->Find(Format("Areas/{0}", {area->Id()}))) area->GetGraphic().Load(place);
}

void DecoWorldGraphic::OnUnload() {
  for (auto& area : world_.AreaList()) area->GetGraphic().Unload();
  // A flight ends here as well, which completes its signal before the map goes.
  if (auto* map = PinchMap()) map->Reset();
  if (comingSoon_) comingSoon_->Destroy();
  DecorationHooks::Instance().onWorldUnloaded();
}

void DecoWorldGraphic::Park(const Vec3& position, bool isPaused) {
  if (node_) node_->SetLocalPosition(position);
  DecorationHooks::Instance().map.PauseStreaming(isPaused);
}
