#include "decoration/map/AreaScenery.h"

#include "assets/ResourcesManager.h"
#include "decoration/map/MapAssets.h"
#include "engine/SpriteRenderer.h"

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
  loading_.Stop();
  if (scenery_) scenery_->Destroy();
}

void AreaScenery::Wake(float part, bool anim) {
  constexpr double kSeconds = 1.5;
  waking_.Kill();
  if (anim && scenery_)
    waking_ = TweenFloat(this, awake_, part, kSeconds, {this, &AreaScenery::ShowColors});
  else
    ShowColors(part);
}

Task<> AreaScenery::LoadWhenPrepared() {
  co_await MapAssets::Prepare(atlas);
  Load();
}

void AreaScenery::ShowColors(float awake) {
  constexpr Color kNeglected{0.863f, 0.831f, 0.706f};
  awake_ = awake;
  if (!scenery_) return;
  for (auto* sprite : scenery_->AllBelow<SpriteRenderer>()) sprite->shade = Lerp(kNeglected, Color(), awake);
}
