/*
 * Draws the fog over locked areas and lifts it again: Cover gives the blocks their sprites, and
 * Lift starts Rise and keeps its task, so that a later caller waits for the same one.
 */
#include "decoration/map/FogMap.h"

#include "assets/ResourcesManager.h"
#include "engine/animation/Tween.h"
#include "engine/draw/SpriteRenderer.h"

bool FogMap::IsShow(int areaId) const { return covered_.contains(areaId); }

void FogMap::Cover(int areaId) {
  const auto layer = GetAreaParent(areaId);
  // An area without a layer isn't noted as covered, so Lift gets no null layer from it.
  if (!layer || !covered_.insert(areaId).second) return;
  for (auto* chunk : layer->Children())
    for (auto* block : chunk->Children())
      block->GetOrAdd<SpriteRenderer>()->sprite =
          ResourcesManager::Instance().GetSpriteVariant(AtlasName, block->Name());
}

Task<> FogMap::Lift(int areaId, double hideTime) {
  if (IsShow(areaId)) {
    covered_.erase(areaId);
    const auto layer = GetAreaParent(areaId);
    if (GetNode()->ActiveInScene())
      lifting_[areaId] = Run(Rise(layer, hideTime));
    else
      layer->SetActive(false);
  }
  const auto rising = lifting_[areaId];
  co_await rising;
}

Task<> FogMap::Rise(Ref<Node> layer, double hideTime) {
  constexpr float kHeight = 2;
  for (auto* sprite : layer->AllBelow<SpriteRenderer>()) {
    // The rise takes twice as long as the fade and goes on after this task has ended.
    MoveTo(sprite->GetNode(), sprite->GetNode()->LocalPosition() + Vec3(0, kHeight), 2 * hideTime);
    TweenFloat(sprite, 1, 0, hideTime, [sprite](float alpha) { sprite->SetAlpha(alpha); });
  }
  co_await Seconds(hideTime);
}
