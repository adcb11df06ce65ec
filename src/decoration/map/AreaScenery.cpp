/*
 * Loads and unloads an area's scenery below its node and shades its sprites by how far the area
 * has woken. awake_ holds that part even while nothing is loaded, so Load can end by painting the
 * fresh sprites with it. Load works at once, LoadSoon waits for the atlas first, and both leave a
 * loaded scenery as it is.
 */
#include "decoration/map/AreaScenery.h"

#include "assets/PrepareAtlas.h"
#include "assets/ResourcesManager.h"
#include "decoration/DecoArea.h"
#include "decoration/map/MapAssets.h"

Ref<AreaScenery> AreaScenery::Of(const DecoArea* area) {
  auto* node = area ? area->GetGraphic().GetNode() : nullptr;
  return node ? node->Get<AreaScenery>() : nullptr;
}

void AreaScenery::Load() {
  if (scenery_) return;
  if (const auto prefab = ResourcesManager::Instance().LoadResource<NodeTemplate>(path, false))
    scenery_ = prefab->Create(GetNode());
  MapAssets::LetGo(atlas);
  ShowColors(awake_);
}

void AreaScenery::LoadSoon() {
  if (!scenery_ && !loading_.Running() && GetNode()->ActiveInScene()) loading_ = Run(LoadWhenPrepared());
}

void AreaScenery::Unload() {
  // Stopped first, or a load still waiting for its atlas would bring the scenery back.
  loading_.Stop();
  if (scenery_) scenery_->Destroy();
}

void AreaScenery::Wake(float part, bool anim) {
  constexpr double kSeconds = 1.5;
  // A tween still running would overwrite the new value.
  waking_.Kill();
  if (anim && scenery_)
    waking_ = TweenFloat(this, awake_, part, kSeconds, {this, &AreaScenery::ShowColors});
  else
    ShowColors(part);
}

Color AreaScenery::Shade() const {
  constexpr Color kNeglected{0.863f, 0.831f, 0.706f};
  return Lerp(kNeglected, Color(), awake_);
}

Task<> AreaScenery::LoadWhenPrepared() {
  co_await PrepareAtlas(atlas);
  Load();
}

void AreaScenery::ShowColors(float awake) {
  awake_ = awake;
  if (!scenery_) return;
  for (auto* sprite : scenery_->AllBelow<SpriteRenderer>()) sprite->shade = Shade();
}

void AreaGround::Draw(Painter& painter) {
  constexpr int kStrips = 32;     // so many that no eye tells them apart
  constexpr float kStrip = 0.1f;  // units
  const auto area = GetNode()->GetInParents<AreaScenery>();
  const auto beside = area && area->leftNeighbour ? area->leftNeighbour->Shade() : shade;
  if (beside == shade) return SpriteRenderer::Draw(painter);
  const auto clip = painter.clip, whole = Bounds();
  // Runs 33 times: strip 0 has the neighbour's shade, strip 16 lies half way, and strip 32 begins
  // 3.2 units from the left and covers the rest in the area's own shade.
  for (float strip = 0; strip <= kStrips; ++strip) {
    const float right = strip < kStrips ? whole.x + (strip + 1) * kStrip : whole.Max().x;
    painter.clip = clip;
    painter.clip = painter.Narrowed(GetNode()->World(),
                                    Rect::Between({whole.x + strip * kStrip, whole.y}, {right, whole.Max().y}));
    painter.tint = Lerp(beside, shade, strip / kStrips);
    SpriteRenderer::Draw(painter);
  }
}
